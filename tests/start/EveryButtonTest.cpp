/*
 * Walks through the user interface as a pointer could and checks that presses have an effect, that
 * texts are finished, that words fit their labels, and that popups load. Explorer does the
 * walking: Explore keeps a queue of ways, Follow brings the game back to the main screen and
 * repeats a way, and Press submits one control and judges the result. Names made by Controls tie
 * these together, since control pointers are looked up anew for each press. Later tests open
 * windows and popups directly, some with the help of IsCut and PrefabsIn.
 */
#include "core/Logger.h"
#include "engine/base/Files.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/Toggle.h"
#include "feedback/popups/BaseNotification.h"
#include "model/app/LevelChanges.h"
#include "model/app/Settings.h"
#include "model/club/VOPlayerLevelTemplate.h"
#include "model/economy/BalanceRules.h"
#include "model/triggers/UnlockRules.h"
#include "support/Visitor.h"
#include "support/WithFriends.h"
#include "tasks/TaskManager.h"
#include "ui/Navigator.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <filesystem>
#include <map>
#include <regex>
#include <set>

namespace start {
namespace {

using engine::Control;

// These begin a match or end the club. Tests of their own press them.
const std::regex kLeftAlone("MainWindow/Matches/Training|LeagueWindow/.*/Play|MatchSelectionWindow/Body/.*"
                            "|SettingsWindow/.*/Delete/Button");

// It also finds a key without a text, and a token that nobody has filled.
const std::regex kUnfinished(R"((^|\| )[a-z]+_[a-z]|\[[a-zA-Z_]+\])");
// Rows of a list share one path. With five usable rows, numbers 0 to 3 get a name and the fifth is
// left out, which keeps long lists from multiplying the ways.
constexpr int kMostRows = 4;

// Finds every screen that presses lead to from the main screen, and presses each button and switch on it.
class Explorer {
public:
    // With `only`, it presses no other controls than those whose path has that pattern.
    explicit Explorer(std::function<void(model::Club&)> arrange, const char* only = "")
        : _only(only)
    {
        _visitor.Game.Arrange([arrange](model::Club& club) {
            club.User->Settings->UsernameValidated = true;
            arrange(club);
        });
    }

    void Explore()
    {
        // Goes breadth first from one empty way, the main screen itself. The loop ends because
        // NewControls gives out each name just once, so a way is added at most once for each name.
        for (std::deque<Way> ways{{}}; !ways.empty(); ways.pop_front()) {
            if (!Follow(ways.front()))
                continue;
            const std::vector<std::string> names = NewControls();
            for (const std::string& name : names) {
                // The way is followed again before each press, because the press before it has
                // left the screen elsewhere.
                if (!Follow(ways.front()) || !Press(name))
                    continue;
                ways.push_back(ways.front());
                ways.back().push_back(name);
            }
        }
        _visitor.Game.ExpectSameOnServer();
    }

    std::set<std::string> Seen; // the classes of windows and popups

private:
    using Way = std::vector<std::string>; // what is pressed, from the main screen on

    std::string Screen() const
    {
        return _visitor.Popup() ? _visitor.Popup()->PopupType() : _visitor.Window();
    }

    // Returns what a pointer could press now. The rows of a list are told apart by their place.
    std::map<std::string, Control*> Controls() const
    {
        // The title becomes part of the name, so the same button under another popup title counts
        // as a new control and is pressed again.
        const std::string popup = _visitor.Popup() ? _visitor.Popup()->GetData()->Title : "";
        std::map<std::string, Control*> controls;
        std::map<std::string, int> rows;
        for (Control* const control : engine::Runtime::Current().Root().GetAllBelow<Control>()) {
            if (!control->IsUsable() || !dynamic_cast<engine::ISubmit*>(control)
                || !engine::Pointers::Current().CanBeHit(control->GetObject()))
                continue;
            const std::string path = control->GetObject().Path();
            // The number counts just the rows that passed the checks above, so it can change when
            // a row becomes unusable.
            if (const int row = rows[path]++; row < kMostRows && !std::regex_search(path, kLeftAlone))
                controls[path + " #" + std::to_string(row) + " " + popup] = control;
        }
        return controls;
    }

    std::vector<std::string> NewControls()
    {
        std::vector<std::string> names;
        for (const auto& [name, control] : Controls()) {
            // A name is known from the moment it is found, even if its control has gone by the
            // time of the press. The pattern is tried first, so names it rejects stay unknown.
            if (std::regex_search(name, _only) && _known.insert(name).second)
                names.push_back(name);
        }
        return names;
    }

    std::string AllThatIsSeen() const
    {
        std::string seen;
        for (const engine::Label* const label :
            engine::Runtime::Current().Root().GetAllBelow<engine::Label>())
            seen += label->Text() + " | ";
        return seen;
    }

    void Settle()
    {
        // Lets 0.8 seconds of game time pass and saves, so the errors that Press takes next
        // include those of the save.
        _visitor.Game.Frames(4, 0.2);
        _visitor.Game.Save();
    }

    // Returns false when an earlier press has taken the control away.
    bool Press(const std::string& name)
    {
        Control* const control = Controls()[name];
        if (!control)
            return false;
        const bool isFirstTime = _pressed.insert(name).second;
        const auto* const button = dynamic_cast<engine::Button*>(control);
        // A button without calls may still be heard in another way, so it has to prove itself by
        // changing the visible texts. For bound buttons and for other controls `before` stays
        // empty, and the later comparison asks just for some text on the screen.
        const bool isBound = !button || !button->OnClick.Calls.empty();
        const std::string before = isFirstTime && !isBound ? AllThatIsSeen() : "";
        dynamic_cast<engine::ISubmit&>(*control).OnSubmit();
        Settle();
        Seen.insert(Screen());
        EXPECT_EQ(_visitor.Game.Log.TakeErrors(), std::vector<std::string>()) << name;
        // A repeated press, as part of a longer way, is checked for errors alone.
        if (isFirstTime) {
            const std::string after = AllThatIsSeen();
            EXPECT_NE(after, before) << "nobody hears " << name;
            EXPECT_FALSE(std::regex_search(after, kUnfinished)) << name << " shows " << after;
        }
        return true;
    }

    bool Follow(const Way& way)
    {
        // The club keeps what earlier presses did to it; just the screen is reset. So a way that
        // once worked can fail, and all_of stops at the first control that is gone.
        const auto bus = _visitor.Game.Get<core::IMessageBus>();
        // The reward of a task that a press has finished would come back with the main window.
        const auto taskManager = _visitor.Game.Get<tasks::ITaskManager>();
        for (const tasks::TaskRef& task : taskManager->GetTasks(tasks::TaskState::Started))
            taskManager->RedeemTask(*task);
        bus->Publish(ui::HideAllWindowsMessage{this});
        bus->Publish(feedback::CloseCurrentPopupMessage{this, true});
        bus->Publish(ui::ClearNavigatorHistoryMessage{this});
        bus->Publish(ui::Navigate{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode});
        _visitor.Game.Frames(3, 0.2);
        return std::ranges::all_of(way, [this](const std::string& name) { return Press(name); });
    }

    const std::regex _only;
    std::set<std::string> _known, _pressed;
    // Declared before the visitor, it outlives it, so what the game logs while it starts and ends
    // is written too.
    engine::Subscription _log = core::WriteLogToConsole();
    test::Visitor _visitor;
};

// The stem drops folder and extension: a file TeamWindow.prefab gives TeamWindow, the name that
// the visitor opens a window by.
std::vector<std::string> PrefabsIn(const std::string& folder)
{
    std::vector<std::string> names;
    for (const std::string& file : engine::content::List(folder, ".prefab"))
        names.push_back(std::filesystem::path(file).stem());
    return names;
}

TEST(EveryButton, LeadsSomewhereFinishedForANewClub)
{
    Explorer explorer([](model::Club&) {});
    explorer.Explore();
    for (const char* const window : {"TeamWindow", "LeagueWindow", "ShopWindow", "MatchSelectionWindow",
             "SettingsWindow", "SystemlogWindow", "CreditsWindow", "AchievementWindow",
             "PlatformAchievementsWindow", "EmblemEditorWindow"})
        EXPECT_TRUE(explorer.Seen.contains(window)) << window;
}

TEST(EveryButton, LeadsSomewhereFinishedForARichClub)
{
    Explorer explorer([](model::Club& club) {
        using enum economy::Currency;
        using enum triggers::UnlockableFeature;
        for (const economy::Currency currency : {Default, Premium, Dust, Booster_point})
            economy::ChangeBalance(club, currency, 50'000);
        for (const auto feature : {Bank, Booster, SellItems, ManagementUI})
            triggers::UnlockFeature(club, feature);
        app::GrantXp(club, 100);
    });
    explorer.Explore();
    for (const char* const window : {"BoosterGameWindow", "WarehouseWindow", "ProductPartsWindow",
             "BankWindow", "TaskWindow", "BuyEmployeeNotification", "BuyItemNotification"})
        EXPECT_TRUE(explorer.Seen.contains(window)) << window;
}

TEST(EveryButton, LeadsSomewhereFinishedWithFriends)
{
    const test::WithFriends switchedOn;
    // The pattern is searched in the whole name, so a popup whose title has one of these words
    // matches too.
    Explorer explorer([](model::Club&) {}, "Friend|Notification|Settings");
    explorer.Explore();
    for (const char* const window : {"FriendsWindow", "FriendInviteNotification", "SettingsWindow"})
        EXPECT_TRUE(explorer.Seen.contains(window)) << window;
}

// Returns whether the label shows "…" in place of something.
bool IsCut(engine::Label& label)
{
    std::vector<engine::ShapedGlyph> mark;
    // The label's font tells which glyph index stands for the mark, and the laid-out glyphs are
    // searched for it. A text that has the mark itself is not counted as cut.
    label.Font()->Shape(U"…", 0, mark);
    return label.Text().find("…") == std::string::npos
        && std::ranges::count(label.Block().Glyphs(), mark.front().Index,
            [](const engine::TextBlock::Glyph& glyph) { return glyph.Shape.Index; });
}

struct EveryWindow : testing::TestWithParam<const char*> { };

TEST_P(EveryWindow, HasRoomForItsWords)
{
    setenv("LC_ALL", GetParam(), 1);
    // Declared before the visitor, it goes out of scope after it, so the locale holds for the
    // visitor's whole life.
    const engine::Subscription tidy([] { setenv("LC_ALL", "C", 1); });
    test::Visitor visitor;
    visitor.Game.Arrange([](model::Club& club) { club.User->Settings->UsernameValidated = true; });
    for (const std::string& name : PrefabsIn("Prefabs/UI/Windows/")) {
        visitor.Open(name);
        visitor.Look(name + "_" + GetParam());
        for (engine::Label* const label : engine::Runtime::Current().Root().GetAllBelow<engine::Label>())
            EXPECT_FALSE(IsCut(*label)) << label->GetObject().Path() << ": " << label->Text();
    }
}

INSTANTIATE_TEST_SUITE_P(
    , EveryWindow, testing::Values("C", "de_DE"), [](auto& locale) { return std::string(locale.param); });

TEST(TheKeepersPlace, HasRoomForItsWordWhileItIsEmpty)
{
    test::Visitor visitor;
    visitor.Open("TeamWindow");
    engine::Object& empty = visitor.At("Body/Lineup/Keeper/Empty");
    // Switched on by hand, so the test needs no lineup without a keeper.
    empty.SetActive(true);
    visitor.Wait(0.1);
    EXPECT_FALSE(IsCut(*empty.GetBelow<engine::Label>()));
}

TEST(FootballersCard, HasRoomForEveryName)
{
    test::Visitor visitor;
    visitor.Open("TeamWindow");
    engine::Label& label = *visitor.At("Body/Squad/Window/Content/#0/Card/Plate/Name").Get<engine::Label>();
    const club::VOPlayerNames& names = *visitor.Game.Club().Templates->PlayerNames;
    // Tries each first name with each last name: 20 and 30 of them would make 600 texts.
    for (const std::string& first : names.FirstNames) {
        for (const std::string& last : names.LastNames) {
            label.SetText(first + " " + last);
            EXPECT_FALSE(IsCut(label)) << label.Text();
        }
    }
}

TEST(EveryPopup, HasThePrefabOfItsClassAndComesToLifeWithoutAnError)
{
    test::Visitor visitor;
    const std::string folder = "Prefabs/UI/Notifications/";
    for (const std::string& name : PrefabsIn(folder)) {
        engine::Object& popup = engine::Instantiate(*engine::Prefab::Load(folder + name),
            *visitor.Game.Runtime.FindObject("Popups"), engine::Start::Hidden);
        // Ties the class to its prefab: the type that the popup reports must equal the file's
        // stem.
        EXPECT_EQ(engine::Handle(popup.Get<feedback::BaseNotification>())->PopupType(), name);
        EXPECT_EQ(visitor.Game.Log.TakeErrors(), std::vector<std::string>()) << name;
    }
}

}
}
