#include "Listener.h"

#include "core/Localization.h"
#include "guidance/cutscenes/CutsceneManager.h"
#include "match_flow/GameManager.h"
#include "match_flow/Pupil.h"
#include "model/app/LevelChanges.h"
#include "model/club/VOUserLeagueInfo.h"
#include "model/match_flow/VOGameTemplate.h"
#include "net/Changes.h"
#include "support/Clubs.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace guidance {
namespace {

using Strings = std::vector<std::string>;

// Plays a club that is really new. In each frame he notes what has come before him by itself, and fails the
// test when two things are there at once, or one above a match or its result.
class NewManager : public test::Listener {
public:
    NewManager()
        : Listener(test::LocalGame::Run::Normal, server::Beginning::New)
    {
        Hear<CutsceneStartedMessage>([this](auto& message) { _met.push_back(message.CutsceneId); });
        _watching = Game.Runtime.OnPhase(engine::Phase::Draw, [this] { Watch(); });
    }

    // Answers everything with Return until nothing has come for a second. Returns what he has met since he
    // was last asked.
    Strings GoThroughAll()
    {
        int quiet = 0;
        WaitUntil([&] {
            Wait(0.2);
            const bool isBusy = !Game.Get<ui::IUIManager>()->IsIdle() || IsInCutscene();
            if (Popup() || Line() != "" || IsInCutscene())
                Hand.Press(engine::Key::Return);
            quiet = isBusy ? 0 : quiet + 1;
            return quiet > 3;
        });
        return std::exchange(_met, {});
    }

    // He declines a second lesson when the first match is lost.
    void PlayLessonAndFirstMatch()
    {
        test::Pupil pupil(*this);
        pupil.WaitForLesson();
        pupil.TakeLesson();
        PlayMatch();
        WaitUntil([this] { return Popup() || Find("Continue"); });
        Wait(0.5);
        if (Popup())
            Click("Body/Panel/Buttons/#1");
        ClickWhenShown("Continue");
        WaitFor("MainWindow");
    }

    Strings PlayDuel()
    {
        const auto games = Game.Get<match_flow::IGameManager>();
        const auto duel = games->FirstTemplate(match_flow::GameType::QuickMatch);
        games->ShowMatchMakingWindow(duel, match_flow::Opposition::Offline);
        games->SearchMatch(duel, match_flow::Opposition::Offline);
        PlayMatch();
        ClickWhenShown("Continue");
        WaitFor("MainWindow");
        Strings met = GoThroughAll();
        std::erase(met, "AchievementUnlockedNotification"); // Cups depend on how the match went.
        return met;
    }

    // Gives the club the XP of that level, less those that are to be missing.
    void Approach(int level, int missing)
    {
        Game.Arrange([=](model::Club& club) {
            const int64_t needed = app::GetLevelTemplateByLevel(club, level)->NeededXp;
            app::GrantXp(club, static_cast<int>(needed - club.User->CurrentXp) - missing);
        });
    }

private:
    bool IsInCutscene() const { return Game.Get<ICutsceneManager>()->IsCutscenePlaying(); }

    void Watch()
    {
        if (Popup() && Popup()->GetData()->Title == core::Loca::Get("tutorial_retry_popup_title"))
            return; // This question belongs to the result.
        const std::string line = Line(), popup = PopupType();
        const bool isAdvisors = !line.empty() || IsInCutscene();
        const bool isMatch =
            Game.Get<match_flow::IGameManager>()->GetCurrentGame() || Window() == "GameRewardWindow";
        EXPECT_FALSE(isAdvisors && !popup.empty()) << popup;
        EXPECT_FALSE((isAdvisors || !popup.empty()) && isMatch) << line << popup;

        // A lock comes first, because what follows it begins in the frame in which it has fallen.
        const engine::Object* const main = InScene("UI/Windows").FindChild("MainWindow");
        for (auto& [tile, hadLock] : _hasLock) {
            const bool hasLock = main && main->FindChild("Club/" + tile + "/Lock")->IsActiveSelf();
            if (std::exchange(hadLock, hasLock) && !hasLock)
                _met.push_back("lock of " + tile);
        }

        const std::string shown = !line.empty() ? line.substr(0, line.find("_1_text")) : popup;
        const bool isNew = std::exchange(_shown, shown) != shown;
        if (isNew && !popup.empty())
            _met.push_back(popup);
        else if (isNew && !line.empty() && std::exchange(_player, Dialogues()->DialoguePlayer()) != _player)
            _met.push_back(shown);
    }

    Strings _met;
    std::string _shown;
    engine::Handle<DialoguePlayer> _player;
    std::pair<std::string, bool> _hasLock[2] = {{"Packs", false}, {"Management", false}};
    engine::Subscription _watching;
};

TEST(NewClubJourney, UpToLevelFiveEverythingComesInItsTurnAndNothingAgainAfterARestart)
{
    {
        NewManager manager;
        manager.PlayLessonAndFirstMatch();
        EXPECT_EQ(manager.GoThroughAll(),
            Strings({"lock of Packs", "welcome_cutscene", "dialogue_welcome", "RewardCalendarNotification"}));
        manager.Open("MatchSelectionWindow");
        manager.Type("Jim");
        EXPECT_EQ(manager.GoThroughAll(),
            Strings({"ChangeUserNameNotification", "StandardNotification", "TipNotification"}));
        EXPECT_EQ(manager.PlayDuel(), Strings());
        EXPECT_EQ(manager.Game.Club().User->KnownTips, Strings({"tip_planning"}));

        manager.Approach(2, 1);
        EXPECT_EQ(manager.PlayDuel(),
            Strings({"LevelUpNotification", "lock of Management", "dialogue_career_1",
                "NewTasksStartedNotification"}));
        manager.Approach(5, 1);
        manager.GoThroughAll();
        EXPECT_EQ(manager.PlayDuel(),
            Strings({"LevelUpNotification", "TipNotification", "dialogue_career_2",
                "NewTasksStartedNotification"}));
        EXPECT_EQ(manager.Game.Club().User->KnownTips, Strings({"tip_planning", "tip_stamina"}));
        manager.Game.ExpectSameOnServer();
    }
    NewManager again;
    EXPECT_EQ(
        again.GoThroughAll(), Strings({"SpecialOffersNotification"})); // The offer of level 4 waited for it.
}

TEST(NewClubJourney, ACutsceneThatCouldNotBeginBeforeTheGameEndedComesWithTheNextStart)
{
    {
        NewManager manager;
        manager.Game.Get<match_flow::IGameManager>()->ConcedeGame(); // He leaves the lesson.
        manager.GoThroughAll();
        manager.Open("TeamWindow");
        manager.Game.Arrange([](model::Club& club) { club.User->LeagueInfo->CurrentLeague = "league_14"; });
        manager.Wait(1);
        manager.Game.Save();
    }
    for (const bool isExpected : {true, false}) {
        NewManager manager; // It begins as soon as the loading screen has gone.
        EXPECT_EQ(manager.Game.Get<ICutsceneManager>()->IsCutscenePlaying(), isExpected);
        manager.GoThroughAll();
        manager.Game.Save();
    }
}

TEST(NewClubJourney, TheFirstLeagueMatchAndTheFirstPromotionAreMarkedOnce)
{
    NewManager manager;
    manager.Game.Get<match_flow::IGameManager>()->ConcedeGame(); // He leaves the lesson.
    manager.GoThroughAll();
    const auto changes = manager.Game.Get<net::IChanges>();
    const auto report = changes->Make(test::ReportOf(manager.Game.Club(), "league_15", 0, 1));
    changes->Make(match_flow::GrantLeagueRewardsRequest{{.ResultId = report.Outcome.GameId}});
    manager.GoThroughAll();
    EXPECT_EQ(std::ranges::count(manager.Game.Club().User->KnownTips, "tip_league_run"), 1);
    for (const char* const league : {"league_14", "league_15", "league_14"})
        manager.Game.Arrange([=](model::Club& club) { club.User->LeagueInfo->CurrentLeague = league; });
    const Strings met = manager.GoThroughAll();
    EXPECT_EQ(std::ranges::count(met, "promotion_cutscene"), 1);
    EXPECT_EQ(std::ranges::count(met, "dialogue_promotion"), 1);
    manager.Game.ExpectSameOnServer();
}

}
}
