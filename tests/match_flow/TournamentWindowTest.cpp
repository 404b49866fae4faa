#include "support/Visitor.h"

#include <gtest/gtest.h>

namespace match_flow {
namespace {

TEST(TournamentWindow, LeadsBackToTheMainWindow)
{
    test::Visitor visitor;
    visitor.At("Club").SendUpwards("OnTournamentClicked");
    visitor.Wait(0.6);
    visitor.Look("tournament");
    ASSERT_EQ(visitor.Window(), "TournamentWindow");
    visitor.Click("Header/Back");
    EXPECT_EQ(visitor.Window(), "MainWindow");
}

}
}
