#include "core/Logger.h"
#include "engine/base/Files.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/Toggle.h"
#include "feedback/BaseNotification.h"
#include "model/app/LevelChanges.h"
#include "model/app/Settings.h"
#include "model/economy/BalanceRules.h"
#include "model/triggers/UnlockRules.h"
#include "support/Visitor.h"
#include "ui/Navigator.h"

#include <gtest/gtest.h>

#include <deque>
#include <filesystem>
#include <regex>
#include <set>

namespace start {
namespace {

using engine::Control;

// These begin a match or end the club. Tests of their own press them.
const std::regex kLeftAlone("MainWindow/Matches/Training|LeagueWindow/.*/Play|MatchSelectionWindow/Body/.*"
                            "|SettingsWindow/.*/Delete/Button");

// Finds every screen that presses lead to from the main screen, and presses each button and switch on it.
class Explorer {
public:
    explicit Explorer(std::function<void(model::Club&)> arrange)
    {
        _visitor.Game.Arrange([arrange](model::Club& club) {
            club.User->Settings->UsernameValidated = true;
            arrange(club);
        });
    }

    void Explore()
    {
        std::deque<Way> ways{{}};
        for (Seen.insert("MainWindow"); !ways.empty(); ways.pop_front()) {
            if (!Follow(ways.front()))
                continue;
            const std::string screen = Screen();
            for (const std::string& path : Paths()) {
                if (Screen() != screen && !Follow(ways.front()))
                    break;
                if (!Press(path) || !Seen.insert(Screen()).second)
                    continue;
                ways.push_back(ways.front());
                ways.back().push_back(path);
            }
        }
        _visitor.Game.ExpectSameOnServer();
    }

    std::set<std::string> Seen; // windows by their class, and popups by class and title
    int Presses = 0;

private:
    using Way = std::vector<std::string>; // what is pressed, from the main screen on

    std::string Screen() const
    {
        const feedback::BaseNotification* const popup = _visitor.Popup();
        return popup ? popup->PopupType() + " " + popup->GetData()->Title : _visitor.Window();
    }

    std::vector<Control*> Controls() const
    {
        std::vector<Control*> controls = engine::Runtime::Current().Root().GetAllBelow<Control>();
        std::erase_if(controls, [](Control* control) {
            return !control->IsUsable() || !dynamic_cast<engine::ISubmit*>(control)
                || !engine::Pointers::Current().CanBeHit(control->GetObject());
        });
        return controls;
    }

    // The rows of a list share one path, so only the first of them is pressed.
    std::set<std::string> Paths() const
    {
        std::set<std::string> paths;
        for (const Control* const control : Controls()) {
            if (!std::regex_search(control->GetObject().Path(), kLeftAlone))
                paths.insert(control->GetObject().Path());
        }
        return paths;
    }

    // The place that waits for the sponsors' tasks is left out.
    std::string AllThatIsSeen() const
    {
        std::string seen = Screen();
        for (const engine::Label* const label : engine::Runtime::Current().Root().GetAllBelow<engine::Label>())
            seen += label->GetObject().Path().find("/Tasks/") == std::string::npos ? label->Text() + "\n" : "";
        return seen;
    }

    void Settle()
    {
        _visitor.Game.Frames(4, 0.2);
        _visitor.Game.Save();
    }

    // Returns false when an earlier press has taken the control away.
    bool Press(const std::string& path)
    {
        for (Control* const control : Controls()) {
            if (control->GetObject().Path() != path)
                continue;
            SCOPED_TRACE(path);
            const auto* const button = dynamic_cast<engine::Button*>(control);
            const bool isBound = !button || !button->OnClick.Calls.empty();
            const std::string before = AllThatIsSeen();
            dynamic_cast<engine::ISubmit&>(*control).OnSubmit();
            ++Presses;
            Settle();
            EXPECT_TRUE(isBound || AllThatIsSeen() != before) << "nobody hears this button";
            EXPECT_EQ(_visitor.Game.Log.TakeErrors(), std::vector<std::string>());
            EXPECT_FALSE(std::regex_search(AllThatIsSeen(), _unfinished)) << AllThatIsSeen();
            return true;
        }
        return false;
    }

    bool Follow(const Way& way)
    {
        const auto bus = _visitor.Game.Get<core::IMessageBus>();
        bus->Publish(ui::HideAllWindowsMessage{this});
        bus->Publish(feedback::CloseCurrentPopupMessage{this, true});
        bus->Publish(ui::ClearNavigatorHistoryMessage{this});
        bus->Publish(ui::Navigate{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode});
        _visitor.Game.Frames(3, 0.2);
        return std::ranges::all_of(way, [this](const std::string& path) { return Press(path); });
    }

    const std::regex _unfinished{R"(Opening soon|[a-z]_[a-z]|\[[a-z_]+\])"}; // also keys and unfilled tokens
    engine::Subscription _log = core::WriteLogToConsole();
    test::Visitor _visitor;
};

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
    for (const char* const window : {"TeamWindow", "ManagementWindow", "LeagueWindow", "ShopWindow",
             "MatchSelectionWindow", "SettingsWindow", "SystemlogWindow", "CreditsWindow", "EmblemEditorWindow"})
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
            triggers::Unlock(club, feature);
        app::GrantXp(club, 100);
    });
    explorer.Explore();
    for (const char* const window : {"BoosterGameWindow", "WarehouseWindow", "ProductPartsWindow", "BankWindow"})
        EXPECT_TRUE(explorer.Seen.contains(window)) << window;
    for (auto& s : explorer.Seen) std::printf("SEEN %s\n", s.c_str());
    std::printf("PRESSES %d\n", explorer.Presses);
}

TEST(EveryPopup, HasThePrefabOfItsClassAndComesToLifeWithoutAnError)
{
    test::Visitor visitor;
    const std::string folder = "Prefabs/UI/Notifications/";
    for (const std::string& name : PrefabsIn(folder)) {
        engine::Object& popup = engine::Instantiate(
            *engine::Prefab::Load(folder + name), *visitor.Game.Runtime.FindObject("Popups"), engine::Start::Hidden);
        EXPECT_EQ(engine::Handle(popup.Get<feedback::BaseNotification>())->PopupType(), name);
        EXPECT_EQ(visitor.Game.Log.TakeErrors(), std::vector<std::string>()) << name;
    }
}

}
}
