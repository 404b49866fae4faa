#include "engine/base/Errors.h"

#include <gtest/gtest.h>

namespace engine {

TEST(Errors, TellTypeMessageAndPlaceOfAnyThrow)
{
    try {
        static_cast<void>(std::string().at(3));
    } catch (...) {
        EXPECT_NE(DescribeCurrentException().find("std::out_of_range: "), std::string::npos);
        EXPECT_NE(StackOfCurrentException().find("TellTypeMessageAndPlaceOfAnyThrow"), std::string::npos);
    }
    try {
        ThrowNull("3Boy");
    } catch (...) {
        EXPECT_EQ(DescribeCurrentException(), "engine::NullReference: an empty reference to Boy was used");
    }
}

TEST(Errors, TellThePlaceAlsoWithoutAThrow)
{
    EXPECT_NE(StackHere().find("TellThePlaceAlsoWithoutAThrow"), std::string::npos);
}

}
