/*
 * Opens the scene of controls and switches its tab group off and on to see which tab is chosen and
 * whether the title is told. The flags on the group decide between the named tab and the player's
 * choice.
 */
#include "ui/widgets/ToggleGroupExpanded.h"

#include "engine/canvas/Label.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

// The tabs of the scene of all controls, whose title says which of them it has heard of.
struct ExpandedTabs : testing::Test, test::Program {
    // The bases are ready before the members, so the scene can be loaded by an initialiser. Scene,
    // group and title must keep their order, as each is found through the one before.
    ExpandedTabs() { Frames(2); }

    void ShowAgain()
    {
        // Blanked first, so that a text afterwards proves a new report even when the choice is
        // unchanged.
        title.SetText("");
        group.GetObject().SetActive(false);
        group.GetObject().SetActive(true);
        Frames(2);
    }
    void Choose(const char* tab) { group.GetObject().FindChild(tab)->Get<engine::Toggle>()->SetOn(true); }

    engine::Object& scene = Runtime.LoadScene(*engine::Prefab::Load("scenes/controls"));
    ToggleGroupExpanded& group = *scene.GetBelow<ToggleGroupExpanded>();
    engine::Label& title = *group.GetObject().FindChild("../Title")->Get<engine::Label>();
};

TEST_F(ExpandedTabs, EachShowingChoosesTheNamedOneOrTellsOfItAgain)
{
    EXPECT_EQ(title.Text(), "Choices: Passing");
    ShowAgain();
    EXPECT_EQ(title.Text(), "Choices: Passing");
    Choose("Pace");
    ShowAgain();
    EXPECT_EQ(group.Active()->GetObject().Name, "Passing");
    // Passing is already active, so without the refresh nobody tells the title and it stays blank.
    group.RefreshOnActivation = false;
    ShowAgain();
    EXPECT_EQ(title.Text(), "");
}

TEST_F(ExpandedTabs, ThePlayersChoiceMayBeKept)
{
    group.KeepSelectionOnDeactivation = true;
    ShowAgain();
    Choose("Pace");
    ShowAgain();
    EXPECT_EQ(title.Text(), "Choices: Pace");
    group.UnbindChildren();
    EXPECT_EQ(group.Active(), nullptr);
}

}
}
