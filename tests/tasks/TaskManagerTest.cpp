/*
 * Follows tasks from the offer through acceptance to reward, failure or decline, and compares the
 * game with its server, its stored reminders and its diary. Pass and Clock.Advance move the time,
 * and Tick lets a running game act on it. A test that needs a restart ends one game and makes
 * another, which continues the same stored club. Accepting and rerolling are settled only by the
 * server's answer, so several tests look at the state both before and after ExpectSameOnServer.
 */
#include "tasks/TaskManager.h"

#include "app/account/UserMessages.h"
#include "app/reminders/PushNotificationsManager.h"
#include "engine/base/Files.h"
#include "engine/desktop/LocalNotifications.h"
#include "feedback/diary/Systemlog.h"
#include "feedback/popups/BaseNotification.h"
#include "guidance/dialogues/DialogueManager.h"
#include "model/app/StatisticRules.h"
#include "model/tasks/TaskChanges.h"
#include "model/triggers/TaskConditions.h"
#include "model/triggers/UnlockRules.h"
#include "net/Changes.h"
#include "support/Tasks.h"

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <set>

namespace tasks {
namespace {

using app::PushNotificationType;
using economy::Currency;
using Names = std::vector<std::string>;
using test::Pass;
using test::Tick;
using Run = test::LocalGame::Run;

constexpr int kHour = 3600, kDay = 24 * kHour;

// Returns when that reminder is due, or 0.
int64_t DueTime(PushNotificationType type, const core::MongoId& uniqueId = {})
{
    // Opens the data folder anew, so it sees the reminders that were stored and not merely what a
    // running game holds.
    const engine::LocalNotifications stored(engine::DataFolder());
    const auto& waiting = stored.Waiting();
    const auto found =
        std::ranges::find(waiting, app::GetNotificationId(type, uniqueId), &engine::LocalNotification::Id);
    return found == waiting.end() ? 0 : found->Due;
}

std::set<core::MongoId> Offers(test::LocalGame& game)
{
    std::set<core::MongoId> ids;
    // Active means offered but not yet accepted. An accepted task is Started and no longer among
    // these.
    for (const TaskRef& offer : game.Get<ITaskManager>()->GetTasks(TaskState::Active))
        ids.insert(offer->Id());
    return ids;
}

Names Diary(test::LocalGame& game)
{
    Names lines;
    const auto diary = game.Get<feedback::ISystemlog>();
    for (const auto& entry : diary->Entries()) {
        if (entry->Type == "task")
            lines.push_back(diary->GetMessage(*entry));
    }
    return lines;
}

class TaskDays : public testing::TestWithParam<const char*> { };

TEST_P(TaskDays, EachBringsThreeOffersWhetherTheGameRunsOverMidnightOrNot)
{
    // The zone has to be in place before the first game is made, and tzset makes the C library
    // read it.
    setenv("TZ", GetParam(), 1);
    tzset();
    std::set<core::MongoId> seen;
    const auto expectNewOffers = [&](test::LocalGame& game, size_t count) {
        game.Save();
        const std::set<core::MongoId> offers = Offers(game);
        const size_t before = seen.size();
        // The set grows only by ids that were never offered before, so its growth is the number of
        // new offers, even when older ones are still there.
        seen.insert(offers.begin(), offers.end());
        EXPECT_EQ(seen.size() - before, count);
        EXPECT_LE(offers.size(), 5u);
    };
    for (int start = 0; start < 3; ++start) {
        test::LocalGame game;
        if (start == 0) {
            EXPECT_EQ(DueTime(PushNotificationType::NewDailyTask), 0) << "the office is still closed";
            game.Arrange([](model::Club& club) {
                triggers::UnlockFeature(club, triggers::UnlockableFeature::ManagementUI);
            });
        }
        const auto manager = game.Get<ITaskManager>();
        expectNewOffers(game, 3);
        for (int day = 1; day < 10; ++day) {
            const int64_t midnight = NextDailyTasksTime().ToLong();
            // No remainder means midnight in UTC, whatever zone the test has set.
            EXPECT_EQ(midnight % kDay, 0);
            EXPECT_EQ(DueTime(PushNotificationType::NewDailyTask), midnight);
            // Stops ten seconds early, where nothing new may appear yet. The ten seconds after
            // that must bring exactly three offers.
            Pass(game, midnight - game.Club().Now.ToLong() - 10);
            Tick(game);
            expectNewOffers(game, 0);
            Pass(game, 10);
            Tick(game);
            expectNewOffers(game, 3);
            manager->AcceptTask(*manager->GetTasks(TaskState::Active).front());
            if (day % 4 == 0)
                manager->DeclineTask(*manager->GetTasks(TaskState::Started).front());
        }
        game.ExpectSameOnServer();
        // The gaps between the starts are one day and then four, yet each start has to bring three
        // offers and no more.
        game.Clock.Advance((1 + 3 * start) * kDay); // Missed days bring nothing.
    }
}

// POSIX counts these offsets westwards, so "-13" is 13 hours ahead of UTC and "8" is 8 hours
// behind it.
INSTANTIATE_TEST_SUITE_P(InAnyZone, TaskDays, testing::Values("<+13>-13", "<-08>8"),
    [](auto& zone) { return zone.index == 0 ? "East" : "West"; });

TEST(TaskManager, AcceptWaitsForAnAnswerThatMayTakeTheOfferAway)
{
    test::LocalGame game(test::MakePatientTransport, Run::Development);
    const auto manager = game.Get<ITaskManager>();
    game.Save();
    const Tasks first = manager->GetTasks();
    Pass(game, kDay);
    Tick(game);
    manager->AcceptTask(*first[0]);
    manager->AcceptTask(*first[1]);
    // The answer is still outstanding, so neither task has started. The new day adds three offers
    // to the old three, one more than the five allowed, so the oldest disappears and only the
    // second can be accepted.
    EXPECT_EQ(CountStartedTasks(game.Club()), 0);
    game.ExpectSameOnServer();
    EXPECT_EQ(manager->GetTask(first[0]->Id()), nullptr);
    EXPECT_EQ(manager->GetTasks(TaskState::Started), Tasks{first[1]});

    manager->RerollTasks();
    // The reroll asked for just before replaces this offer, so accepting it has no effect and one
    // task stays started. The reroll itself takes the gems from 10 to 8.
    manager->AcceptTask(*first[2]);
    game.ExpectSameOnServer();
    EXPECT_EQ(CountStartedTasks(game.Club()), 1);
    EXPECT_EQ(BalanceOf(game.Club(), Currency::Premium), 8);
    std::string sizes;
    for (const TaskRef& offer : manager->GetTasks(TaskState::Active)) {
        const std::string& id = offer->Record().DailyTaskTemplateId.Value();
        sizes += id.ends_with("_m") ? 'm' : id.ends_with("_l") ? 'l' : 's';
    }
    EXPECT_EQ(sizes, "smlsm");

    const TaskRef oldest = manager->GetTasks(TaskState::Active).front();
    // The unknown name creates nothing. "kit" is added to five offers and pushes out the oldest,
    // the very one accepted next.
    manager->CreateDailyTask("nonsense");
    manager->CreateDailyTask("kit");
    manager->AcceptTask(*oldest);
    game.ExpectSameOnServer();
    EXPECT_EQ(manager->GetTask(oldest->Id()), nullptr);
    EXPECT_EQ(manager->GetTasks().back()->Name(), "A new kit");
}

TEST(TaskManager, TheWaitForARerollEndsWithAFault)
{
    test::LocalGame game;
    game.Arrange([](model::Club& club) { ChangeBalance(club, Currency::Premium, -10); });
    // Adopt gives the 2 gems to the game alone. It can therefore ask for the reroll, while the
    // server has nothing to pay with and refuses.
    game.Get<net::IChanges>()->Adopt([](model::Club& club) { ChangeBalance(club, Currency::Premium, 2); });
    const std::set<core::MongoId> before = Offers(game);
    const auto manager = game.Get<ITaskManager>();
    manager->RerollTasks();
    manager->AcceptTask(*manager->GetTasks().front());
    EXPECT_TRUE(manager->IsRerolling());
    game.ExpectSameOnServer();
    EXPECT_FALSE(manager->IsRerolling());
    // Accepting had to wait for the reroll. Since that failed, the old offers remain, and the
    // accepted one is among them.
    EXPECT_TRUE(before.contains(manager->GetTasks(TaskState::Started).at(0)->Id()));
}

TEST(TaskManager, ChallengesAreWonLostAndCollectedLate)
{
    {
        test::Visitor player;
        test::LocalGame& game = player.Game;
        game.Arrange([](model::Club& club) {
            for (const char* id : {"challenge_01", "challenge_03", "challenge_05"})
                test::StartTask(club, id);
        });
        const int64_t expiry = game.Club().Now.ToLong() + 3 * kDay;
        EXPECT_EQ(DueTime(PushNotificationType::TaskExpired, "challenge_01"), expiry);
        for (int i = 0; i < 3; ++i)
            test::CollectMatch(game, 2);
        EXPECT_EQ(std::ranges::count(test::ClosePopups(player), "RedeemTaskNotification"), 1);
        EXPECT_EQ(DueTime(PushNotificationType::TaskExpired, "challenge_01"), 0);

        // The fourth win comes 30 seconds before the time is over, just soon enough for challenge
        // 3.
        Pass(game, expiry - game.Club().Now.ToLong() - 30);
        test::CollectMatch(game, 2);
        game.Save();
        // The game ends without a tick after this, so the next start has to discover both the
        // uncollected reward and the failed challenge.
        game.Clock.Advance(kDay);
    }
    test::Visitor player;
    triggers::Condition failed(engine::FromJson<engine::Ref<triggers::VOCondition>>(
        R"({"type": "TaskFailedCondition", "task_template_id": "challenge_04"})"));
    // Registered before the task exists, so that it hears of the failure later on.
    failed.Register();
    const int64_t points = BalanceOf(player.Game.Club(), Currency::Booster_point);
    const Names popups = test::ClosePopups(player);
    EXPECT_EQ(std::ranges::count(popups, "RedeemTaskNotification"), 1);
    EXPECT_EQ(std::ranges::count(popups, "FailedTaskNotification"), 1);
    EXPECT_EQ(BalanceOf(player.Game.Club(), Currency::Booster_point), points + 5);
    const Names diary = Diary(player.Game);
    EXPECT_EQ(Names(diary.end() - 3, diary.end()),
        (Names{"Task done: Challenge 1", "Challenge 5 failed", "Task done: Challenge 3"}));

    // An offer whose time is over can be accepted, and then fails.
    player.Game.Arrange([](model::Club& club) { AddNewTask(club, "challenge_04", "late"); });
    Pass(player.Game, 4 * kDay);
    Tick(player.Game);
    EXPECT_FALSE(failed.Fulfilled());
    const auto shown =
        player.Game.Get<core::IMessageBus>()->Subscribe<feedback::ShowPopupMessage>([&](auto& message) {
            // This runs while the popup is being announced. The condition must still be open at
            // that moment and be fulfilled only afterwards, which the check after the wait
            // confirms.
            if (message.Config.Type == "FailedTaskNotification") {
                EXPECT_FALSE(failed.Fulfilled()) << "its popup comes before what the failure triggers";
            }
        });
    player.Game.Get<net::IChanges>()->Make(AcceptTaskCommand{"late"});
    player.Wait(1.1);
    EXPECT_TRUE(failed.Fulfilled());
    player.Game.ExpectSameOnServer();
}

TEST(TaskManager, ADeclinedChallengeLosesItsReminderAndStopsCounting)
{
    test::LocalGame game;
    game.Arrange([](model::Club& club) { test::StartTask(club, "challenge_01"); });
    const auto manager = game.Get<ITaskManager>();
    const TaskRef challenge = manager->GetTaskByTemplateId("challenge_01");
    const int64_t due = DueTime(PushNotificationType::TaskExpired, challenge->Id());
    game.Get<net::IChanges>()->Make(ExtendTimeRequest{.TaskId = challenge->Id()});
    EXPECT_EQ(DueTime(PushNotificationType::TaskExpired, challenge->Id()), due + 8 * kHour);
    manager->DeclineTask(*challenge);
    // Following and playing both come after the decline and must leave the task as it was, with no
    // progress and not followed.
    manager->ToggleFollowTask(*challenge, true);
    test::CollectMatch(game, 2);
    EXPECT_EQ(DueTime(PushNotificationType::TaskExpired, challenge->Id()), 0);
    EXPECT_EQ(challenge->FirstCondition()->Progress(), 0);
    EXPECT_FALSE(challenge->Follow);
    EXPECT_EQ(Diary(game),
        (Names{"New task: Challenge 1", "Task begun: Challenge 1", "Task given up: Challenge 1"}));
    game.ExpectSameOnServer();
}

TEST(TaskManager, TheTasksOfALaterRecordCountAtOnce)
{
    test::LocalGame game;
    game.Arrange([](model::Club& club) { test::StartTask(club, "challenge_01"); });
    // The clone has equal contents but consists of other objects. A task still bound to the old
    // record would miss the match that follows.
    game.Get<core::IMessageBus>()->Publish(
        app::UserDataReceivedMessage{&game, engine::DeepClone(game.Club().User)});
    test::CollectMatch(game, 2);
    const TaskRef challenge = game.Get<ITaskManager>()->GetTask("challenge_01");
    EXPECT_EQ(challenge->FirstCondition()->Progress(), 1);
    EXPECT_TRUE(challenge->Follow);
}

// Leaves a daily task that is finished but not redeemed. The goals are added after the acceptance,
// so they are scored while the task runs.
void FinishADailyTask(model::Club& club)
{
    test::OfferDaily(club, "score_l")->RedeemInfo.DialogueId = "dialogue_career_2";
    AcceptTaskCommand{"score_l"}.Apply(club);
    app::IncrementStat(club, "goals_scored", 10);
}

TEST(TaskManager, AKillWithTheRewardOnTheScreenPaysExactlyOnce)
{
    const auto dieBeforeTheReward = [] {
        test::Visitor player;
        player.Game.Arrange(FinishADailyTask);
        const auto dialogues = player.Game.Get<guidance::IDialogueManager>();
        player.WaitUntil([&] { return dialogues->InDialogue(); });
        player.Wait(1);
        player.Game.Runtime.FindObject("Skip")->Get<engine::Button>()->Click();
        player.WaitUntil([&] { return player.PopupType() == "RedeemTaskNotification"; });
        // Saves while the reward is shown but not yet collected, so that the next start knows the
        // dialogue is over and the payment still open.
        player.Game.Save();
        raise(SIGKILL);
    };
    EXPECT_EXIT(dieBeforeTheReward(), testing::KilledBySignal(SIGKILL), "");
    // The first start shows the reward again, and closing it pays. The second must show nothing
    // and leave the balance at 22.
    for (const char* const expected : {"RedeemTaskNotification", ""}) {
        test::Visitor player;
        EXPECT_EQ(player.PopupType(), expected) << "the dialogue has played already";
        test::ClosePopups(player);
        EXPECT_EQ(BalanceOf(player.Game.Club(), Currency::Booster_point), 22);
        player.Game.ExpectSameOnServer();
    }
}

TEST(TaskServer, RefusesWhatItsRecordDoesNotAllow)
{
    test::LocalGame game;
    game.Arrange([](model::Club& club) {
        // Ample gems, so that no purchase below is refused merely for lack of money.
        ChangeBalance(club, Currency::Premium, 500);
        // The five tasks started below and not ended fill this limit, which is why "kit" cannot be
        // accepted.
        club.User->TaskLimit = 5;
        test::StartTask(club, "challenge_01");
        test::StartTask(club, "challenge_02")->Finishable = true;
        test::StartTask(club, "career_2_1")->Finishable = true;
        test::StartTask(club, "career_3_1");
        test::StartTask(club, "career_4_1");
        EndTask(club, test::StartTask(club, "career_5_1"), TaskState::Redeemed);
        test::OfferDaily(club, "kit");
    });
    // Each command is well formed but does not suit the state of its task: accepting one that has
    // started, declining one already redeemed, or redeeming one that is unfinished or was never
    // accepted.
    const std::pair<std::string, std::string> named[] = {{"acceptTask", "kit"}, {"acceptTask", "career_3_1"},
        {"acceptTask", "nothing"}, {"declineTask", "career_5_1"}, {"declineTask", "nothing"},
        {"redeemTask", "kit"}, {"redeemTask", "challenge_01"}, {"redeemTask", "career_5_1"},
        {"failedTask", "challenge_01"}, {"failedTask", "challenge_02"}, {"failedTask", "career_3_1"},
        {"buyChallengeTime", "challenge_02"}, {"buyChallengeTime", "career_3_1"}, {"increaseTaskLimit", ""},
        {"redeemTask", "career_2_1"}}; // The last one lacks the id of the next step.
    for (const auto& [command, id] : named)
        test::ExpectRefusedByServer(
            game, R"({"command_name": ")" + command + R"(", "task_instance_id": ")" + id + "\"}");
    for (const char* entry :
        {R"({"command_name": "redeemTask", "task_instance_id": "career_2_1", "action_params": [{}, {}, {"instance_id": "kit"}]})",
            R"({"command_name": "createDailyTask", "task_id": "kit"})",
            R"({"command_name": "removeTrigger", "trigger_id": "trigger_level_4"})"})
        test::ExpectRefusedByServer(game, entry);
}

}
}
