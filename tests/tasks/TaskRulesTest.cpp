#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "model/app/StatisticRules.h"
#include "model/feedback/Entry.h"
#include "model/tasks/AchievementRules.h"
#include "model/tasks/TaskChanges.h"
#include "model/tasks/VOUserAchievement.h"
#include "model/tasks/VOUserAchievementProgress.h"
#include "model/triggers/RewardActions.h"
#include "model/triggers/TaskActions.h"
#include "model/triggers/TriggerRules.h"
#include "server/DailyTasks.h"
#include "server/GameData.h"
#include "support/Clubs.h"
#include "support/RestlessManager.h"
#include "support/Tasks.h"

#include <algorithm>
#include <set>

namespace tasks {
namespace {

using economy::Currency;
using Names = std::vector<std::string>;

constexpr int kHour = 3600;

// Sets a statistic as a change would.
void Count(model::Club& club, const char* statistic, float value)
{
    app::SetStat(club, statistic, value);
    model::Conclude(club);
}

void Win(model::Club& club, int matches)
{
    for (int i = 0; i < matches; ++i) {
        const auto report = test::Make(club, test::ReportOf(club, "duell_0", 2, 0));
        test::Make(club, match_flow::GrantMatchRewardsRequest{{.ResultId = report.Outcome.GameId}});
    }
}

Names Ids(const model::Club& club)
{
    Names ids;
    for (const auto& task : club.User->Tasks)
        ids.push_back(task->Id.Value());
    return ids;
}

int ProgressOf(const model::Club& club, const std::string& json)
{
    return engine::FromJson<engine::Ref<triggers::VOCondition>>(json)->CalcProgress(club);
}

TEST(TaskRules, ATaskCountsFromItsAcceptanceAlsoAfterItWasStoredAndPaysOnce)
{
    model::Club club = test::NewClub();
    test::OfferDaily(club, "score_m");
    Count(club, "goals_scored", 20);
    test::ExpectRefused(club, RedeemTaskCommand{"score_m"});
    test::Make(club, AcceptTaskCommand{"score_m"});
    *club.User = engine::FromJson<app::GetUserResponse>(engine::ToJson(*club.User));
    Count(club, "goals_scored", 25);
    test::ExpectRefused(club, RedeemTaskCommand{"score_m"});
    Count(club, "goals_scored", 26);
    Count(club, "goals_scored", 0); // What was finishable stays so.

    const int64_t coins = BalanceOf(club, Currency::Default);
    EXPECT_EQ(test::Make(club, RedeemTaskCommand{"score_m"}).ConditionParams.size(), 1u);
    EXPECT_EQ(BalanceOf(club, Currency::Default), coins + 200);
    EXPECT_EQ(app::GetStatValue(club, "tolvane_tasks_finished"), 1);
    EXPECT_EQ(Ids(club), Names());
    test::ExpectRefused(club, RedeemTaskCommand{"score_m"});
    EXPECT_EQ(core::FindById(club.Templates->Tasks->Daily, "score_m")->Conditions[0]->StartCount, -1);
}

TEST(TaskRules, OnlyAnActionStartsATaskWithoutAFreeSlot)
{
    model::Club club = test::NewClub();
    for (const char* id : {"play_s", "win_m", "score_l", "pack"})
        test::OfferDaily(club, id);
    for (const char* id : {"play_s", "win_m", "score_l"})
        test::Make(club, AcceptTaskCommand{id});
    test::ExpectRefused(club, AcceptTaskCommand{"pack"});

    test::StartTask(club, "career_1_2");
    Count(club, "booster_opened", 1);
    test::Make(club, RedeemTaskCommand{"career_1_2"});
    EXPECT_TRUE(FindTaskByTemplate(club, "career_1_3")->IsStarted());
    EXPECT_EQ(CountStartedTasks(club), 4);
    EXPECT_EQ(ProgressOf(club, R"({"type": "TaskFinishedCondition", "task_template_id": "career_1_2"})"), 1);
    EXPECT_EQ(ProgressOf(club, R"({"type": "TaskFinishedCondition", "task_template_id": "career_1_3"})"), 0);
    EXPECT_THROW(AddNewTask(club, "pack", {}), engine::ArgumentError) << "only the server makes daily tasks";
}

TEST(TaskRules, AChallengeCountsOnlyWhileItsTimeRuns)
{
    const struct {
        int extensions;
        int64_t wonAfter; // seconds
        bool isInTime;
    } cases[] = {
        {0, 72 * kHour - 1, true}, {0, 72 * kHour, false}, {2, 88 * kHour - 1, true}, {2, 88 * kHour, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.wonAfter);
        model::Club club = test::NewClub();
        const core::MongoId id = test::StartTask(club, "challenge_01")->Id;
        for (int i = 0; i < c.extensions; ++i)
            test::Make(club, ExtendTimeRequest{.TaskId = id});
        EXPECT_EQ(BalanceOf(club, Currency::Premium), 10 - 3 * c.extensions);
        test::ExpectRefused(club, TaskFailedCommand{id});
        test::Wait(club, c.wonAfter);
        Win(club, 3);
        test::ExpectRefused(club, ExtendTimeRequest{.TaskId = id});
        test::Wait(club, 24 * kHour);
        if (c.isInTime) {
            test::ExpectRefused(club, TaskFailedCommand{id});
            test::Make(club, RedeemTaskCommand{id});
        } else {
            test::ExpectRefused(club, RedeemTaskCommand{id});
            test::Make(club, TaskFailedCommand{id});
        }
        EXPECT_EQ(Ids(club).size(), c.isInTime ? 1u : 0u);
    }
}

TEST(TaskRules, AChallengeWithoutExpiryNeverFailsAndAnOfferWithoutConditionsPaysNothing)
{
    model::Club club = test::NewClub();
    test::StartTask(club, "challenge_01")->ChallengeExpirationTime = {};
    test::OfferDaily(club, "pack")->Conditions.clear();
    test::Wait(club, 1000 * kHour);
    model::Conclude(club);
    test::ExpectRefused(club, TaskFailedCommand{"challenge_01"});
    test::ExpectRefused(club, ExtendTimeRequest{.TaskId = "challenge_01"});
    test::ExpectRefused(club, RedeemTaskCommand{"pack"});
    test::Make(club, AcceptTaskCommand{"pack"});
    test::Make(club, RedeemTaskCommand{"pack"});
}

TEST(TaskRules, NewOffersPushOutTheOldestOnesAlikeOnBothSides)
{
    const struct {
        Names arriving, expected;
    } cases[] = {
        {{"kit", "emblem"}, {"play_s", "career_2_1", "win_s", "score_s", "kit", "emblem"}},
        {{"kit", "emblem", "pack", "lineup"}, {"career_2_1", "score_s", "kit", "emblem", "pack", "lineup"}},
        {{"kit", "emblem", "pack", "lineup", "duel_s", "duel_m"},
            {"career_2_1", "kit", "emblem", "pack", "lineup", "duel_s", "duel_m"}},
    };
    for (const auto& c : cases) {
        model::Club server = test::NewClub();
        test::OfferDaily(server, "play_s");
        test::StartTask(server, "career_2_1");
        test::OfferDaily(server, "win_s");
        test::OfferDaily(server, "score_s");
        model::Club game = test::CopyOf(server), scratch = test::NewClub();
        const TaskRecords before = server.User->Tasks;
        TaskRecords arriving;
        for (const std::string& id : c.arriving)
            arriving.push_back(test::OfferDaily(scratch, id));
        AddOffers(server, arriving);
        EXPECT_EQ(Ids(server), c.expected);

        // The game starts a task while the answer is under way.
        const NewOffers answer = OffersSince(server, before);
        test::StartTask(game, "career_3_1");
        test::StartTask(server, "career_3_1");
        AdoptOffers(game, answer);
        EXPECT_EQ(Ids(game), Ids(server));
    }
}

TEST(TaskRules, ADayBringsThreeSizesOfThreeKindsWithCoinsForTheLevel)
{
    model::Club club = test::NewClub();
    club.User->CurrentLevel = 7;
    const int seed = club.User->RandomSeed;
    std::set<core::MongoId> seen;
    for (int day = 0; day < 400; ++day) {
        club.User->Tasks.clear();
        server::OfferDailyTasks(club);
        ASSERT_EQ(club.User->Tasks.size(), 3u);
        std::set<std::string_view> kinds;
        int size = 0;
        for (const auto& offer : club.User->Tasks) {
            seen.insert(offer->DailyTaskTemplateId);
            kinds.insert(engine::Split(offer->DailyTaskTemplateId.Value(), '_')[0]);
            EXPECT_TRUE(offer->IsOffer() && offer->IsGenerated());
            EXPECT_EQ(engine::RefCast<triggers::GrantBalanceAction>(offer->RedeemInfo.Actions[1])->Amount,
                135 * ++size);
        }
        ASSERT_EQ(kinds.size(), 3u);
    }
    EXPECT_EQ(seen.size(), club.Templates->Tasks->Daily.size());
    EXPECT_EQ(club.User->RandomSeed, seed);
}

TEST(TaskRules, TheDiaryKeepsItsNewestEntries)
{
    model::Club club = test::NewClub();
    for (int i = 0; i < 205; ++i)
        feedback::AddEntry(club, "task", std::to_string(i));
    ASSERT_EQ(club.User->Systemlog.size(), 200u);
    EXPECT_EQ(club.User->Systemlog.front()->JsonData.Text, "5");
}

TEST(AchievementRules, TheTwoConditionsFollowTheRecord)
{
    model::Club club = test::NewClub();
    const std::string
        completed =
            R"({"type": "AchievementLevelCompletedCondition", "achievement_id": "achievement_goals"})",
        near = R"({"type": "AchievementNearCompletionCondition", "percent_done": 80})";
    const struct {
        float goals;
        int storedLevel, completed, near;
    } cases[] = {
        {11, -1, -1, 0}, {12, -1, -1, 1}, {47, 0, 0, 0}, {200, 1, 1, 1}, {9000, 4, 4, 0}, {9000, 77, 4, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.goals);
        app::SetStat(club, "goals_scored", c.goals);
        club.User->AchievementProgress = {engine::MakeRef<VOUserAchievementProgress>(
            VOUserAchievementProgress{"achievement_goals", c.storedLevel})};
        EXPECT_EQ(ProgressOf(club, completed), c.completed);
        EXPECT_EQ(ProgressOf(club, near), c.near);
    }
    test::ExpectRefused(club, AchievementFinishedCommand{.AchievementId = "achievement_goals", .Level = 5});
}

TEST(AchievementRules, ALevelNeedsAllItsConditionsAtOneMoment)
{
    model::Club club = test::NewClub();
    const auto templates = engine::MakeRef<model::Templates>(*club.Templates);
    club.Templates = templates;
    templates->Achievements = engine::FromJson<engine::Ref<GetAchievementsResponse>>(R"({"Achievements": [
        {"_id": "bare"},
        {"_id": "both", "achievement_levels": [{"conditions": [
            {"type": "GoalsScoredCondition", "target": 2, "calc_start_count": false},
            {"type": "MatchesWonInStreakCondition", "target": 2, "calc_start_count": false}]}, {}]}]})");
    Count(club, "matches_won_streak", 2);
    Count(club, "matches_won_streak", 0);
    Count(club, "goals_scored", 2);
    test::ExpectRefused(club, AchievementFinishedCommand{"both"});
    Count(club, "matches_won_streak", 2);
    test::Make(club, AchievementFinishedCommand{"both"});
    test::ExpectRefused(club, AchievementFinishedCommand{.AchievementId = "both", .Level = 1});
    test::ExpectRefused(club, AchievementFinishedCommand{"bare"});
}

TEST(TaskRecords, ThoseThatNoCallReturnsCanBeRead)
{
    const auto generatable =
        engine::FromJson<VOGeneratableTaskTemplate>(R"({"_id": "g", "provider_id": "Brasko",
        "priority": 3, "pick_conditions": [{"type": "LevelReachedCondition", "target": 4}],
        "accept_info": {"dialogue_id": "hello"}, "redeem_info": {"actions": [{"_id": "GrantXpRangeAction", "max_amount": 9}]},
        "generated_conditions": [{"_id": "MatchesWonConditionGenerated", "chance": 40}]})");
    EXPECT_EQ(generatable.Provider, TaskProvider::Brasko);
    EXPECT_EQ(generatable.PickConditions.at(0)->Target, 4);
    EXPECT_EQ(generatable.AcceptInfo.DialogueId.Value(), "hello");
    EXPECT_EQ(generatable.RedeemInfo.Actions.at(0)->MaxAmount, 9);
    EXPECT_STREQ(generatable.GeneratableConditions.at(0)->GenerateType(), "MatchesWonCondition");

    const auto all = engine::FromJson<GetUserAchievementsResponse>(R"([{"was_finished": true, "Progress": 0.5,
        "user_achievement": {"_id": "u", "achievement_id": "a", "Finished": 1700000000},
        "achievement_rewards": {"balance_gain": 5, "balance_premium_gain": 2}}, {"user_achievement": {}}])");
    EXPECT_TRUE(all.at(0)->UserAchievement->IsFinished());
    EXPECT_FALSE(all.at(1)->UserAchievement->IsFinished());
    EXPECT_EQ(all.at(0)->Rewards->BalancePremiumGain, 2);
    EXPECT_EQ(engine::FromJson<EvaluateUserAchievementResponse>(R"({"progress": 7})").RealProgress, 7);
}

bool FollowsTheRecord(const Conditions& conditions)
{
    return std::ranges::all_of(conditions,
        [](auto& condition) { return condition->ProgressSource() == triggers::VOCondition::Source::Record; });
}

bool NeedsNoStartCount(const Conditions& conditions)
{
    return std::ranges::none_of(conditions, [](auto& condition) {
        return condition->CalcStartCount && condition->StartCount == triggers::VOCondition::kNotTaken;
    });
}

// The server has to believe what only the game counts, so nothing of worth may depend on that.
TEST(TaskContent, TheServerCanCheckWhateverPays)
{
    const auto templates = test::NewClub().Templates;
    for (const auto& list : {templates->Tasks->Templates, templates->Tasks->Daily}) {
        for (const auto& task : list)
            EXPECT_TRUE(FollowsTheRecord(task->Conditions)) << task->Id.Value();
    }
    for (const auto& achievement : templates->Achievements->Achievements) {
        for (const auto& level : achievement->AchievementLevels)
            EXPECT_TRUE(FollowsTheRecord(level->Conditions) && NeedsNoStartCount(level->Conditions))
                << level->Id.Value();
    }
    for (const auto& trigger : templates->Triggers) {
        const bool pays = std::ranges::any_of(trigger->Actions, [](auto& action) {
            return engine::RefCast<triggers::IVisualizableAction>(action)
                || engine::RefCast<triggers::CreateTaskAction>(action);
        });
        const bool isChecked =
            FollowsTheRecord(trigger->Conditions) && NeedsNoStartCount(trigger->Conditions);
        EXPECT_TRUE(!pays || (isChecked && !trigger->Repeating)) << trigger->Id.Value();
    }
}

TEST(TaskContent, EveryTaskSponsorAndCupHasItsTexts)
{
    const server::GameData data(engine::content::Folder().parent_path() / "data");
    Names keys;
    const auto add = [&](const std::string& prefix, const VOTaskTemplate& task) {
        for (const char* ending : {"_name", "_description", "_redeem_text"})
            keys.push_back(prefix + task.Id.Value() + ending);
        keys.push_back("task_provider_" + engine::ToLower(engine::NameOf(task.Provider)) + "_name");
        if (task.TaskType == TaskType::Challenge)
            keys.push_back("challenge_" + task.Id.Value() + "_progress_text");
    };
    for (const auto& task : data.Templates()->Tasks->Templates)
        add("task_", *task);
    for (const auto& task : data.Templates()->Tasks->Daily)
        add("daily_task_", *task);
    for (const auto& achievement : data.Templates()->Achievements->Achievements) {
        for (int level = 0; level < achievement->LevelCount(); ++level)
            keys.push_back("achievement_" + achievement->Id.Value() + "_" + std::to_string(level) + "_title");
    }
    for (const std::string& key : keys)
        EXPECT_NE(data.TextsIn("en").Get(key), key);
}

}
}
