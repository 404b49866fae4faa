#include "engine/canvas/Control.h"
#include "engine/canvas/Pointers.h"
#include "engine/draw/Screen.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/sound/Sounds.h"
#include "guidance/dialogues/DialogueManager.h"
#include "model/app/LevelChanges.h"
#include "model/app/StatisticRules.h"
#include "model/economy/OfferChanges.h"
#include "model/tasks/TaskChanges.h"
#include "model/triggers/UnlockRules.h"
#include "net/Changes.h"
#include "support/Clubs.h"
#include "support/Tasks.h"
#include "tasks/TaskManager.h"
#include "tasks/popups/TaskPopups.h"

#include <algorithm>

namespace tasks {
namespace {

using economy::Currency;
using Names = std::vector<std::string>;

const std::string kOffers = "Body/Offers/Room/List/Window/Content/", kSlots = "Body/Own/Slots/";
const std::string kPreview = "Body/Preview/", kNotes = "Tasks/Column/Notes",
                  kChallenges = "Tasks/Column/Challenges";

void OpenOfficeWithThreeOffers(model::Club& club)
{
    triggers::UnlockFeature(club, triggers::UnlockableFeature::ManagementUI);
    club.User->Tasks.clear();
    for (const char* id : {"play_s", "win_m", "score_l"})
        test::OfferDaily(club, id);
}

size_t ShownIn(const engine::Object& parent)
{
    return static_cast<size_t>(
        std::ranges::count_if(parent.Children(), [](auto& child) { return child->IsActive(); }));
}

// The parameter says whether the player uses the keys or the pointer.
class TaskScreensEitherWay : public testing::TestWithParam<bool> {
protected:
    static void Use(test::Visitor& player, const std::string& path)
    {
        if (GetParam()) {
            player.Hand.TabTo(player.At(path));
            player.Hand.Press(engine::Key::Return);
        } else {
            player.Hand.Click(player.At(path));
        }
        player.Wait(1);
    }
};

TEST_P(TaskScreensEitherWay, ADailyTaskIsAcceptedPlayedOverARestartAndCollected)
{
    {
        test::Visitor player;
        player.Game.Arrange(OpenOfficeWithThreeOffers);
        test::ClosePopups(player);
        Use(player, "Club/Management");
        Use(player, "Body/Office/Slots/#0/Free/Choose");
        EXPECT_EQ(player.TextAt(kPreview + "Head/Words/Title"), "Match practice");
        Use(player, kOffers + "#1");
        player.Look("tasks");
        EXPECT_EQ(player.TextAt(kPreview + "Facts/What/Condition"), "Win 2 matches");
        EXPECT_FALSE(player.At(kPreview + "Facts/What/Progress").IsActive());
        Use(player, kPreview + "Facts/Accept");
        test::CollectMatch(player.Game, 2);
        player.Wait(0.2);
        player.Look("task_progress");
        EXPECT_EQ(player.TextAt(kSlots + "#0/Task/Words/Progress"), "1/2");
        player.Game.ExpectSameOnServer();
    }
    test::Visitor player;
    test::ClosePopups(player);
    EXPECT_EQ(player.TextAt(kNotes + "/#0/Count"), "1/2");
    test::CollectMatch(player.Game, 2);
    while (player.PopupType() == "LevelUpNotification")
        Use(player, "Body/Collect");
    player.WaitUntil([&] { return player.PopupType() == "RedeemTaskNotification"; });
    player.Wait(1);
    player.Look("task_done");
    EXPECT_EQ(
        player.TextAt("Body/Scroll/Window/Content/Message"), "Win 2 matches\nYou won, and we are happy.");
    const int64_t points = BalanceOf(player.Game.Club(), Currency::Booster_point);
    Use(player, "Body/Collect");
    EXPECT_EQ(BalanceOf(player.Game.Club(), Currency::Booster_point), points + 1);
    test::ClosePopups(player);
    EXPECT_EQ(ShownIn(player.At(kNotes)), 0u);
    player.Game.ExpectSameOnServer();
}

INSTANTIATE_TEST_SUITE_P(
    , TaskScreensEitherWay, testing::Bool(), [](auto& way) { return way.param ? "Keys" : "Pointer"; });

void ReachCareerWithFirstStepDone(model::Club& club)
{
    app::IncrementStat(club, "team_changed");
    test::RaiseLevel(club);
}

TEST(TaskScreens, LevelTwoStartsTheCareerAndStepsThatWereDoneFollowOneAnother)
{
    {
        test::LocalGame game;
        game.Arrange(test::ForgetCareer);
    }
    test::Visitor player;
    player.Game.Arrange([](model::Club& club) {
        app::IncrementStat(club, "booster_opened");
        ReachCareerWithFirstStepDone(club);
    });
    Names popups = test::ClosePopups(player);
    EXPECT_EQ(popups.at(0), "LevelUpNotification");
    std::erase(popups, "LevelUpNotification");
    EXPECT_EQ(
        popups, (Names{"RedeemTaskNotification", "RedeemTaskNotification", "NewTasksStartedNotification"}))
        << "what is done already is not new";
    EXPECT_EQ(player.Game.Club().User->FinishedDialogues.back(), "dialogue_career_1");
    EXPECT_EQ(player.TextAt(kNotes + "/#0/What/Text"), "Change your kit (Team, Kit)");
    player.Game.ExpectSameOnServer();
}

TEST(TaskScreens, ADialogueThatWaitsForTheMainWindowComesBeforeItsTasks)
{
    {
        test::LocalGame game;
        game.Arrange(test::ForgetCareer);
    }
    test::Visitor player;
    player.Open("TeamWindow");
    player.Game.Arrange(ReachCareerWithFirstStepDone);
    EXPECT_EQ(test::ClosePopups(player), Names{"LevelUpNotification"});
    player.Click("Header/Back");
    player.Wait(1);
    EXPECT_TRUE(player.Game.Get<guidance::IDialogueManager>()->InDialogue());
    EXPECT_EQ(player.Popup(), nullptr);
    EXPECT_EQ(test::ClosePopups(player), (Names{"RedeemTaskNotification", "NewTasksStartedNotification"}));
}

TEST(TaskScreens, NewTasksThatWaitForARewardAreAnnouncedAlsoWhenTheGameEndsBefore)
{
    {
        test::LocalGame game;
        game.Arrange(test::ForgetCareer);
    }
    {
        test::Visitor player;
        player.Game.Arrange(ReachCareerWithFirstStepDone);
        player.Game.ExpectSameOnServer();
    }
    test::Visitor player;
    EXPECT_EQ(test::ClosePopups(player), (Names{"RedeemTaskNotification", "NewTasksStartedNotification"}));
}

TEST(TaskScreens, AChapterThatWasDoneBeforeIsPaidAndAnnouncesNothing)
{
    {
        test::LocalGame game;
        game.Arrange([](model::Club& club) {
            test::ForgetCareer(club);
            club.User->ExecutedTriggers.emplace_back("trigger_career_2"); // The rewards lead to its level.
        });
    }
    test::Visitor player;
    player.Game.Arrange([](model::Club& club) {
        for (const char* const stat : {"team_changed", "booster_opened", "team_avatar_changed"})
            app::IncrementStat(club, stat);
    });
    for (int match = 0; match < 3; ++match)
        test::CollectMatch(player.Game, 2);
    const Names popups = test::ClosePopups(player);
    EXPECT_EQ(std::ranges::count(popups, "RedeemTaskNotification"), 5);
    EXPECT_EQ(std::ranges::count(popups, "NewTasksStartedNotification"), 0);
}

TEST(TaskScreens, SlotsFillAreBoughtAndAreGivenUp)
{
    test::Visitor player;
    player.Game.Arrange([](model::Club& club) {
        OpenOfficeWithThreeOffers(club);
        ChangeBalance(club, Currency::Premium, 10);
        test::StartTask(club, "career_2_4");
        test::StartTask(club, "challenge_01");
    });
    test::ClosePopups(player);
    player.Look("home");
    player.Click("Club/Management");
    player.Look("management");
    EXPECT_EQ(player.TextAt("Body/Office/Tasks/Note"), "2 of 3 running");
    player.Click("Body/Office/Slots/#0/Task");
    EXPECT_EQ(player.TextAt(kPreview + "Facts/What/Condition"), "Collect 8 league points");
    player.Click(kPreview + "Facts/What/Last/Follow/Switch");
    EXPECT_FALSE(player.Game.Get<ITaskManager>()->GetTask("career_2_4")->Follow);

    player.Click(kSlots + "#2/Free");
    EXPECT_EQ(CountStartedTasks(player.Game.Club()), 2) << "the task that was shown runs already";
    EXPECT_EQ(player.TextAt(kPreview + "Facts/What/Condition"), "Play 3 matches");
    player.Click(kSlots + "#2/Free");
    player.Look("tasks_full");
    player.Click(kPreview + "Facts/Accept");
    EXPECT_EQ(player.Popup()->GetData()->Title, "No free place");
    player.Answer(0, 1);
    EXPECT_TRUE(player.At(kSlots + "#4/Locked").IsActive());
    player.Click(kSlots + "#3/Buy/Open");
    player.Answer(0, 1);
    EXPECT_EQ(player.TextAt(kSlots + "#4/Buy/Open/Amount"), "40");
    player.Click(kPreview + "Facts/Accept");
    EXPECT_EQ(CountStartedTasks(player.Game.Club()), 4);

    player.Click(kSlots + "#0/Task/Decline");
    player.Answer(1, 1);
    EXPECT_EQ(CountStartedTasks(player.Game.Club()), 4);
    player.Click(kSlots + "#0/Task/Decline");
    player.Answer(0, 1);
    EXPECT_EQ(CountStartedTasks(player.Game.Club()), 3);

    player.Click("Body/Offers/Reroll");
    player.At("Body/Panel/Buttons/#0").Get<engine::Button>()->Click();
    EXPECT_TRUE(player.Game.Runtime.FindObject("Room")->FindChild("Waiting")->IsActive());
    player.Game.ExpectSameOnServer();
    player.Wait(1);
    player.Look("tasks_rerolled");
    EXPECT_FALSE(player.At("Body/Offers/Room/Waiting").IsActive());
    EXPECT_EQ(player.Game.Get<ITaskManager>()->GetTasks(TaskState::Active).size(), 5u);
    EXPECT_EQ(BalanceOf(player.Game.Club(), Currency::Premium), 3);
}

TEST(TaskScreens, WhoHasMoreTasksThanPlacesIsToldHowManyMustGoBeforeHeCanTakeAnother)
{
    test::Visitor player;
    player.Game.Arrange([](model::Club& club) {
        OpenOfficeWithThreeOffers(club);
        for (const char* const id : {"career_2_4", "career_3_4", "career_4_4", "challenge_01"})
            test::StartTask(club, id);
    });
    test::ClosePopups(player);
    player.Open("TaskWindow");
    player.Click(kPreview + "Facts/Accept");
    EXPECT_NE(player.Game.Popups.back().find("give up 2 of them"), std::string::npos);
    player.Answer(0, 1);
    for (int given = 0; given < 2; ++given) {
        player.Click(kSlots + "#0/Task/Decline");
        player.Answer(0, 1);
    }
    player.Click(kPreview + "Facts/Accept");
    EXPECT_EQ(CountStartedTasks(player.Game.Club()), 3);
}

TEST(TaskScreens, AHastyHandTakesOneTaskBuysNoPlaceAndOpensNothingBehindALevelUp)
{
    test::Visitor player;
    player.Game.Arrange([](model::Club& club) {
        OpenOfficeWithThreeOffers(club);
        ChangeBalance(club, Currency::Premium, 100);
    });
    test::ClosePopups(player);
    player.Game.Arrange(test::RaiseLevel);
    player.WaitUntil([&] { return player.PopupType() == "LevelUpNotification"; });
    player.Wait(1);
    player.Hand.DoubleClick(
        player.Hand.MiddleOf(*player.Hand.Marked()) + glm::vec2(60, 0)); // "Shop" lies there.
    test::ClosePopups(player);
    EXPECT_EQ(player.Window(), "MainWindow");

    player.Click("Club/Management");
    player.Click("Body/Office/Slots/#0/Free/Choose");
    player.Hand.DoubleClick(player.Hand.MiddleOf(player.At(kPreview + "Facts/Accept")));
    player.Wait(1);
    EXPECT_EQ(CountStartedTasks(player.Game.Club()), 1);

    const int64_t gems = BalanceOf(player.Game.Club(), Currency::Premium);
    engine::Pointers::Current().Mark(player.At(kSlots + "#3/Buy/Open"));
    for (int i = 0; i < 2; ++i) {
        player.Hand.Press(engine::Key::Return);
        player.Wait(0.2);
    }
    EXPECT_TRUE(player.Popup());
    player.Wait(1);
    EXPECT_EQ(BalanceOf(player.Game.Club(), Currency::Premium), gems);
}

TEST(TaskScreens, AChallengeTicksIsExtendedAndRunsOut)
{
    test::Visitor player;
    player.Game.Arrange([](model::Club& club) {
        club.User->Tasks.clear();
        test::StartTask(club, "challenge_01");
    });
    test::CollectMatch(player.Game, 2);
    test::ClosePopups(player);
    player.Click(kChallenges + "/#0");
    player.Look("task_challenge");
    EXPECT_EQ(player.TextAt("Body/Panel/More/Challenge/Task/What/Condition"), "1 of 3 matches won");
    EXPECT_EQ(ShownIn(player.At("Body/Panel/More/Challenge/Rewards/Featured")), 2u);
    EXPECT_TRUE(test::IsHeard(player.Game, feedback::Sounds::CLOCK_TICKING));
    player.Hand.Press(engine::Key::Return);
    player.Wait(1);
    EXPECT_FALSE(player.Popup()) << "Return buys no time.";
    EXPECT_FALSE(test::IsHeard(player.Game, feedback::Sounds::CLOCK_TICKING));
    player.Click(kChallenges + "/#0");
    player.Answer(0, 1);
    player.Answer(0, 1);
    EXPECT_EQ(player.TextAt(kChallenges + "/#0/Time"), "3 d 7 h");

    player.Open("TaskWindow");
    EXPECT_FALSE(player.At("Body/Preview").IsActive());
    player.Click(kSlots + "#0/Task");
    player.Look("tasks_running");
    player.Click(kPreview + "Head/Time");
    const int64_t gems = BalanceOf(player.Game.Club(), Currency::Premium);
    test::Pass(player.Game, 80 * 3600);
    player.Answer(0, 1);
    EXPECT_EQ(player.PopupType(), "FailedTaskNotification");
    player.Look("task_failed");
    player.Answer(0, 1);
    test::ClosePopups(player);
    EXPECT_EQ(
        std::ranges::count(player.Game.Popups, "This challenge is already over. You keep your gems."), 1);
    EXPECT_EQ(BalanceOf(player.Game.Club(), Currency::Premium), gems);
    EXPECT_FALSE(test::IsHeard(player.Game, feedback::Sounds::CLOCK_TICKING));
    test::Tick(player.Game);
    player.Game.ExpectSameOnServer();
}

TEST(TaskScreens, ARewardThatWasClosedByForceComesBackWithTheMainWindow)
{
    test::Visitor player;
    player.Click("Club/League");
    player.Game.Arrange([](model::Club& club) {
        test::OfferDaily(club, "score_l");
        AcceptTaskCommand{"score_l"}.Apply(club);
        app::IncrementStat(club, "goals_scored", 10);
    });
    player.Game.Get<core::IMessageBus>()->Publish(feedback::CloseCurrentPopupMessage{&player, true});
    player.Wait(1);
    EXPECT_EQ(player.PopupType(), "");
    player.Open("MainWindow");
    const engine::Object& badge = *player.Game.Runtime.FindObject("Management")->FindChild("Finished");
    EXPECT_TRUE(badge.IsActive());
    player.Click("Body/Collect", 0.05);
    player.Click("Body/Collect", 1);
    EXPECT_EQ(BalanceOf(player.Game.Club(), Currency::Booster_point), 22);
    EXPECT_FALSE(badge.IsActive());
    player.Game.ExpectSameOnServer();
}

TEST(TaskScreens, AnOfferAndAProgressHavePopupsOfTheirOwn)
{
    test::Visitor player;
    player.Game.Arrange(OpenOfficeWithThreeOffers);
    test::ClosePopups(player);
    const auto manager = player.Game.Get<ITaskManager>();
    const auto show = [&](const feedback::NotificationConfig& config) {
        player.Game.Get<core::IMessageBus>()->Publish(feedback::ShowPopupMessage(&player, config));
    };
    const std::vector<feedback::IPopupPreview> previews = manager->GetPreviews();
    ASSERT_EQ(previews.size(), 3u);
    EXPECT_EQ(previews[0].Icon, "char_topscorershoes");
    for (const size_t offer : {0, 0, 1})
        show(previews[offer].Config);
    player.Wait(1);
    player.Look("task_offer");
    player.Answer(0, 1);
    player.Answer(1, 1);
    EXPECT_EQ(player.PopupType(), "");
    EXPECT_TRUE(
        manager->GetTask("play_s")->Record().IsStarted() && manager->GetTask("play_s")->Record().Read);
    EXPECT_EQ(manager->GetTask("win_m"), nullptr);

    test::CollectMatch(player.Game, 0, 2);
    test::ClosePopups(player);
    const auto data = engine::MakeRef<TaskProgressedNotificationData>();
    data->Task = manager->GetTask("play_s");
    show({"TaskProgressedNotification", {}, data});
    player.Wait(1);
    EXPECT_EQ(player.TextAt("Body/Panel/More/Task/What/Progress/Count"), "1/3");
    player.Game.ExpectSameOnServer();
}

TEST(TaskScreens, AnOlderClubGetsAllItsChaptersAndChallengesAndKeepsAUsableMainWindow)
{
    {
        test::LocalGame game;
        game.Arrange([](model::Club& club) {
            test::ForgetCareer(club);
            club.User->CurrentLevel = 30;
            club.User->CurrentXp = app::GetLevelTemplateByLevel(club, 30)->NeededXp;
            club.User->Username = "Wwwwww Wanderers Mmm";
            ChangeBalance(club, Currency::Default, 120'000);
        });
    }
    test::Visitor player;
    engine::Screen::Current().Size = {960, 720};
    player.WaitUntil([&] {
        if (engine::Object* const skip = player.Game.Runtime.FindObject("Skip"); skip && skip->IsActive())
            skip->Get<engine::Button>()->Click();
        return player.PopupType() == "NewTasksStartedNotification";
    });
    player.Wait(1);
    player.Look("task_new");
    player.Click("Body/Panel/Explain");
    player.Look("task_new_help");
    EXPECT_EQ(std::ranges::count(test::ClosePopups(player), "NewTasksStartedNotification"), 1);
    player.Look("home_crowded");
    const Tasks started = player.Game.Get<ITaskManager>()->GetTasks(TaskState::Started);
    EXPECT_EQ(started.size(), 11u);
    EXPECT_TRUE(std::ranges::all_of(started, [](auto& task) { return task->Record().Read && task->Follow; }));
    EXPECT_EQ(ShownIn(player.At(kChallenges)), 5u);
    EXPECT_GE(ShownIn(player.At(kNotes)), 2u);
    const auto edge = [&](const std::string& path, float x, float y) {
        return engine::Rect::Of(player.At(path)).ToScreen({x, y});
    };
    EXPECT_LE(edge(kChallenges, 0, 0).y, edge("Tasks", 0, 0).y);
    EXPECT_LT(edge("Tasks", 1, 0).x, edge("Offers", 0, 0).x);
    EXPECT_LE(edge("Top/Achievements", 1, 0).x, edge("Top", 1, 0).x + 1);
    player.Game.ExpectSameOnServer();
}

}
}
