/*
 * Plays a small scene in which text alone connects the components. Being enabled starts a
 * countdown, whose end fires a binding written in the text; that calls an operation on the same
 * component, which sends the decision up through the parents to the referee.
 */
#include "engine/base/Table.h"
#include "engine/scene/Operations.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// The board at the side of the pitch: shows the minutes that are added, then calls for the final whistle.
class AddedTime : public Component {
public:
    void Enabled() override { StartRoutine(Count()); }

    Routine Count()
    {
        // Minutes must be set from the text before the component is enabled; at 0 the loop is
        // skipped and OnOver fires at once.
        while (Minutes > 0) {
            co_await Seconds(1);
            --Minutes;
        }
        OnOver();
    }

    void Call(const std::string& decision) { GetObject().SendUpwards("Decide", decision); }

    int Minutes = 0;
    Binding OnOver;
    static const Table kTable;
};

// The text finds components, fields and operations by the names given here, not by those of the
// C++ classes.
const Table AddedTime::kTable = Describe<AddedTime, Component>("TestAddedTime",
    {{"Minutes", &AddedTime::Minutes}, {"OnOver", &AddedTime::OnOver}}, {{"Call", &AddedTime::Call}});

class Referee : public Component {
public:
    void Decide(const std::string& decision) { Decision = decision; }

    std::string Decision;
    static const Table kTable;
};

const Table Referee::kTable = Describe<Referee, Component>("TestReferee", {}, {{"Decide", &Referee::Decide}});

}

TEST(Demonstration, ASceneOfNothingButTextPlaysItsEnd)
{
    test::Program program;
    Object& match = program.Add(R"text(
Match + TestReferee
    Side
        Board + TestAddedTime Minutes=3 OnOver=".:TestAddedTime.Call(final whistle)"
)text");
    const Referee& referee = *match.Get<Referee>();
    // Three waits of a second are still running after 149 frames and must be over by 154. The
    // small margin allows for waits that end on whole frames.
    program.Frames(149);
    EXPECT_EQ(referee.Decision, "");
    program.Frames(5);
    EXPECT_EQ(referee.Decision, "final whistle");
}

}
