/*
 * Checks how the navigator opens, closes and returns to windows, in a small scene built from text
 * with a test container for the services. Do() turns short step words into bus messages or direct
 * calls, Shown() reads which windows are active, and the subscription gathers the closed ones in
 * Closed, in order. The long table runs whole paths of such steps in one scene, while the other
 * tests look at a missing window, music and fading.
 */
#include "ui/Navigator.h"
#include "support/Sounds.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Group.h"
#include "support/Container.h"
#include "support/Program.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

struct TeamWindowAction : BaseWindowAction { };

// The class name also becomes the name in the table, and the scene text and the Navigate messages
// use the same string. Renaming a window means changing all of these.
#define TEST_WINDOW(Name, Base)                                                                              \
    class Name final : public Base {                                                                         \
    public:                                                                                                  \
        static const engine::Table kTable;                                                                   \
    };                                                                                                       \
    const engine::Table Name::kTable = engine::Describe<Name, BaseWindow>(#Name)

TEST_WINDOW(NavigatorTestTeam, WindowFor<TeamWindowAction>);
TEST_WINDOW(NavigatorTestBank, BaseWindow);
TEST_WINDOW(NavigatorTestMatch, BaseWindow);

struct NavigatorTest : testing::Test {
    NavigatorTest()
    {
        // The music is set and registered before the scene is built, so that components can find
        // it from their start.
        Music.Playing = "menu";
        Services.RegisterInstance<feedback::IMusicManager>(Music);
        Bus = Services.GetService<core::IMessageBus>();
        // The orders matter: the overlay at 10 covers Balance and Sidebar at 9 but lies beneath
        // the windows at 20. All windows start inactive, and only the match window refuses a close
        // asked for by message.
        Scene = &Program.Add(R"(
Scene
    UI + Canvas
        Overlay + Canvas Order=10 + Group Alpha=0
        Windows + Canvas Order=20
            + Navigator WindowCanvas=. BalanceCanvas=../Balance SidebarCanvas=../Sidebar ModalOverlay=../Overlay
                AdvisorContainer=../Advisor
            NavigatorTestTeam inactive < styles/Window + NavigatorTestTeam
            NavigatorTestBank inactive < styles/Window + NavigatorTestBank
            NavigatorTestMatch inactive < styles/Window + NavigatorTestMatch MayNotClose=Message
            MainWindow inactive < styles/Window + MainWindow ButtonTraining=. + Button
        Balance + Canvas Order=9
        Sidebar + Canvas Order=9
        Advisor
)");
        Navigator = Scene->GetBelow<INavigator>();
        Closing = Bus->Subscribe<WindowClosedMessage>([this](auto& message) {
            Closed += Closed.empty() ? "" : " ";
            Closed += ShortName(message.WindowType);
        });
    }

    static std::string ShortName(const std::string& type)
    {
        // Cuts the 13 letters of the prefix, so "NavigatorTestBank" becomes "Bank". substr throws
        // for a shorter name, which is why the main window is handled apart.
        return type == "MainWindow" ? "Main" : type.substr(std::string("NavigatorTest").size());
    }

    // "Team" opens it, "Team+" keeps the one before; "-Team" closes it; "back" is the key, and nothing
    // refuses "end".
    void Do(std::string step)
    {
        const auto type = [](const std::string& name) {
            return name == "Main" ? "MainWindow" : "NavigatorTest" + name;
        };
        if (step == "back") {
            Program.Frames(10); // A window can be closed once it is open.
            Navigator->CloseCurrentWindow(CloseRestriction::HardwareButton);
            // Closing fades the window out first, so the next one is there only after some frames.
            Program.Frames(30);
        } else if (step == "end") {
            Navigator->CloseCurrentWindow(CloseRestriction::None);
        } else if (step == "hide") {
            Bus->Publish(HideAllWindowsMessage{this});
        } else if (step == "forget") {
            Bus->Publish(ClearNavigatorHistoryMessage{this});
        } else if (step.starts_with('-')) {
            Bus->Publish(Navigate{this, type(step.substr(1)), NavigateAction::Close});
        } else {
            // The plus sign has to be removed before the name is built, or no window would match
            // it.
            const bool keeps = step.ends_with('+');
            if (keeps)
                step.pop_back();
            Navigate show{this, type(step)};
            show.KeepWindowAction = keeps;
            // Only the main window goes without the overlay, and the expected hasOverlay values
            // follow from this.
            show.Mode = step == "Main" ? kMainWindowMode : WindowMode::ShowOverlay;
            Bus->Publish(show);
        }
    }

    std::string Shown() const
    {
        std::string shown;
        // The names are joined without a gap, so two windows active at once would give something
        // like "TeamBank" and fail.
        for (const auto& child : Scene->FindChild("UI/Windows")->Children())
            shown += child->IsActive() ? ShortName(child->Name) : "";
        const std::optional<Navigate>& current = Navigator->CurrentNavigate();
        // Each call also checks that the navigator's own record agrees with the scene.
        EXPECT_EQ(shown, current ? ShortName(current->ScreenType) : "");
        return shown;
    }
    // Compares with the full value, so let the fade finish before asking.
    bool HasOverlay() const { return Scene->FindChild("UI/Overlay")->Get<engine::Group>()->Alpha() == 1; }
    int OrderOf(const char* canvas) const { return *Scene->FindChild(canvas)->Get<engine::Canvas>()->Order; }

    test::Program Program;
    test::HeardMusic Music;
    test::Container Services;
    core::Service<core::IMessageBus> Bus;
    engine::Object* Scene = nullptr;
    INavigator* Navigator = nullptr;
    std::string Closed;
    // Declared after Closed and so destroyed before it: the handler writes to that string.
    engine::Subscription Closing;
};

TEST_F(NavigatorTest, LeadsFromWindowToWindowAndBack)
{
    // In the second case, opening Team reports Main as closed, and closing Team reports Team and
    // brings Main back from the history, hence "Main Team". In the last one, hiding reports all
    // four windows in scene order, also those that were not shown, before the final step adds
    // Bank.
    const struct {
        const char* name;
        std::vector<std::string> steps;
        std::string shown, closed;
        bool hasOverlay, hasBalance;
    } cases[] = {
        {"the first", {"Main"}, "Main", "", false, true},
        {"to one and back by the history", {"Main", "Team+", "-Team"}, "Main", "Main Team", false, true},
        {"without history the main window comes", {"Main", "Bank", "-Bank"}, "Main", "Main Bank", false,
            true},
        {"through two and back", {"Main", "Team+", "Bank+", "-Bank"}, "Team", "Main Team Bank", true, false},
        {"the history is forgotten", {"Team", "Bank+", "forget", "-Bank"}, "Main", "Team Bank", false, true},
        {"so it does after the key", {"Main", "Bank", "back"}, "Main", "Main Bank", false, true},
        {"the main window returns at once", {"Main", "-Main"}, "Main", "Main", false, true},
        {"one that refuses is hidden silently", {"Match", "Bank"}, "Bank", "", true, false},
        {"one that refuses stays", {"Match", "-Match"}, "Match", "", true, false},
        {"but not for ever", {"Match", "end"}, "", "Match", false, false},
        {"closing a hidden one brings the main window", {"Team", "Bank", "-Team"}, "Main", "Team Team", false,
            true},
        {"itself again", {"Team", "Team+", "-Team"}, "Team", "Team Team", true, false},
        {"all go, the history stays", {"Main", "Team+", "hide", "-Bank"}, "Main",
            "Main Team Bank Match Main Bank", false, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // All cases share one scene. Hiding keeps the history, so that has to be cleared as well,
        // and Closed comes last because hiding reports windows into it.
        Do("hide");
        Do("forget");
        Closed.clear();
        for (const std::string& step : c.steps)
            Do(step);
        Program.Frames(10);
        EXPECT_EQ(Shown(), c.shown);
        EXPECT_EQ(Closed, c.closed);
        // With no window shown, as after "end", the overlay and the balance are not checked.
        if (!c.shown.empty()) {
            EXPECT_EQ(HasOverlay(), c.hasOverlay);
            // 21 lifts the balance above the windows at 20; 9 is the order it was given in the
            // scene.
            EXPECT_EQ(OrderOf("UI/Balance"), c.hasBalance ? 21 : 9);
        }
    }
}

TEST_F(NavigatorTest, WithoutTheWantedWindowTheShownOneStays)
{
    Do("Team");
    Do("Nowhere");
    // The unknown name must cost exactly one logged error and leave the shown window, its overlay
    // and its closing as they were.
    EXPECT_EQ(Program.Log.TakeErrors().size(), 1U);
    EXPECT_EQ(Shown(), "Team");
    Program.Frames(10);
    EXPECT_TRUE(HasOverlay());
    Do("-Team");
    EXPECT_EQ(Shown(), "Main");
}

TEST_F(NavigatorTest, AWindowsMusicEndsWithIt)
{
    Navigate bank{this, "NavigatorTestBank"};
    bank.Music = "bank";
    Bus->Publish(bank);
    EXPECT_EQ(Music.Playing, "bank");
    // This window names no music, so the tune from before the bank has to return.
    Do("Team");
    EXPECT_EQ(Music.Playing, "menu");
}

TEST_F(NavigatorTest, AWindowFadesInAndOut)
{
    Do("Bank");
    BaseWindow& bank = *Navigator->CurrentNavigate()->WindowInstance;
    // Held through closing and opening again, so the last check also relies on the window object
    // being reused.
    const engine::Group& group = *bank.GetObject().Get<engine::Group>();
    EXPECT_EQ(group.Alpha(), 0);
    EXPECT_FALSE(bank.IsOpen());
    Program.Frames(20);
    EXPECT_TRUE(bank.IsOpen());
    EXPECT_EQ(group.Alpha(), 1);

    // Starts the fade only: after 4 frames the window is still the current one, though paler, and
    // 10 frames later the main window has taken its place.
    bank.OnCloseClicked();
    Program.Frames(4);
    EXPECT_EQ(Shown(), "Bank");
    EXPECT_LT(group.Alpha(), 1);
    Program.Frames(10);
    EXPECT_EQ(Shown(), "Main");

    Do("Bank"); // it comes back whole
    // The fade out has lowered the alpha of this same group, so opening must raise it to 1 again.
    Program.Frames(20);
    EXPECT_EQ(group.Alpha(), 1);
}

}
}
