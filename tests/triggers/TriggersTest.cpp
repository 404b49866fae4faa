/*
 * Checks conditions, the texts shown for them, and the triggers that run actions once their
 * conditions hold. Much of it drives a whole local game: a change to the club's record moves the
 * conditions, the trigger manager fires what is fulfilled, and the server has to arrive at the
 * same record or refuse. Some tests end one game and start a second, which shows what the server
 * remembers between sessions. Others walk through the engine's tables or the template data, so a
 * new kind of condition or action is covered without being listed here.
 */
#include "triggers/TriggerManager.h"

#include "core/Initializer.h"
#include "engine/base/Files.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"
#include "feedback/popups/BaseNotification.h"
#include "match_flow/result/GameRewardManager.h"
#include "model/app/LevelChanges.h"
#include "model/app/StatisticRules.h"
#include "model/economy/BalanceRules.h"
#include "model/match_flow/GameType.h"
#include "model/match_flow/ResultChanges.h"
#include "model/products/VOProductTemplate.h"
#include "model/tasks/TaskProvider.h"
#include "model/triggers/Generatable.h"
#include "model/triggers/RewardActions.h"
#include "model/triggers/UnlockRules.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "support/Clubs.h"
#include "support/Visitor.h"
#include "triggers/ActionDisplay.h"
#include "triggers/ConditionDisplay.h"
#include "triggers/ConditionViewModel.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

namespace triggers {
namespace {

using Names = std::vector<std::string>;

// Registers at once, so what the condition counts from is the state of the game at this moment.
// Call it before the change that should be seen.
engine::Ref<Condition> Follow(const std::string& json)
{
    const auto condition = engine::MakeRef<Condition>(engine::FromJson<engine::Ref<VOCondition>>(json));
    condition->Register();
    return condition;
}

// Changes the game's record alone.
void Score(test::LocalGame& game, float goals)
{
    // Adopt sets the value without a command. The figure is the new total and not an addition,
    // which lets the tests lower it again.
    game.Get<net::IChanges>()->Adopt([=](model::Club& club) { app::SetStat(club, "goals_scored", goals); });
}

Names Fired(test::LocalGame& game)
{
    Names names;
    for (const auto& trigger : game.Get<ITriggerManager>()->SessionTriggers())
        names.push_back(trigger->Id.Value());
    return names;
}

// The first case starts at 5 goals and wants 3 more. At 8 the progress is 3 and it is told; at 9
// it still holds and stays silent; at 4 it drops to -1, and the return to 8 is told again. A given
// start_count replaces the 5, calc_start_count false counts from zero, and not_condition holds
// while the target is not reached.
TEST(Condition, CountsFromItsStartAndTellsEachRise)
{
    const struct {
        const char* fields;
        const char* expected; // at 5, 8, 9, 4 and 8 goals: the progress, + while fulfilled, ! when it is told
    } cases[] = {
        {R"("target":3)", "0 !3+ 4+ -1 !3+ "},
        {R"("target":3,"start_count":2)", "!3+ 6+ 7+ 2 !6+ "},
        {R"("target":9,"calc_start_count":false)", "5 8 !9+ 4 8 "},
        {R"("not_condition":true)", "!0+ 3 4 !-1+ 3 "},
    };
    test::LocalGame game;
    for (const auto& c : cases) {
        // The five goals must be there before the condition is registered, since they become its
        // start. This also resets what the case before left behind.
        Score(game, 5);
        Condition condition(engine::FromJson<engine::Ref<VOCondition>>(
            R"({"type":"GoalsScoredCondition",)" + std::string(c.fields) + "}"));
        std::string seen;
        // Subscribed before Register, so that a condition which holds from the beginning is heard
        // too, as in the second and fourth case.
        const auto told = condition.OnFullfilled.Subscribe([&] { seen += "!"; });
        condition.Register();
        for (const float goals : {5, 8, 9, 4, 8}) {
            Score(game, goals);
            seen += std::to_string(condition.Progress()) + (condition.Fulfilled() ? "+ " : " ");
        }
        EXPECT_EQ(seen, c.expected) << c.fields;
    }
}

TEST(Condition, AJumpOverSeveralLevelsIsNotMissed)
{
    test::LocalGame game;
    // Starting at 3 in steps of 4, this one waits for levels 3, 7, 11 and so on. The club goes
    // from 1 to 5 and never needs to be seen on level 3 for the condition to hold.
    const auto step =
        Follow(R"({"type":"RepeatingLevelReachedCondition","start_level":3,"level_repeat_steps":4})");
    const auto later = Follow(R"({"type":"RepeatingLevelReachedCondition","start_level":6})");
    const auto half = Follow(R"({"type":"LevelPercentReachedCondition","level":2,"percent":50})");
    EXPECT_FALSE(step->Fulfilled() || half->Fulfilled());
    game.Arrange([](model::Club& club) {
        app::GrantXp(club, static_cast<int>(app::GetLevelTemplateByLevel(club, 5)->NeededXp));
    });
    // Only experience was granted above. The game raises the level by itself in a later frame, so
    // the test waits for it.
    game.RunUntil([&] { return game.Club().User->CurrentLevel == 5; });
    EXPECT_TRUE(step->Fulfilled());
    EXPECT_TRUE(half->Fulfilled());
    EXPECT_FALSE(later->Fulfilled());
    EXPECT_TRUE(Follow(R"({"type":"PlayerOnLevelCondition","target":3})")->Fulfilled());
}

TEST(Condition, OnlyTheKindsThatExistAreRead)
{
    for (const char* type :
        {"VOCondition", "CountedCondition", "StatisticChangedCondition", "VOPlayer", "Luck"})
        EXPECT_THROW(engine::FromJson<engine::Ref<VOCondition>>(R"({"type":")" + std::string(type) + "\"}"),
            engine::Error)
            << type;
    // For generatable records the class is named by "_id", and the nonsense in "type" does no
    // harm. GenerateType is the name without its "Generated" ending.
    const auto generated = engine::FromJson<engine::Ref<VOGeneratableCondition>>(
        R"({"_id":"MatchesWonConditionGenerated","type":"x"})");
    EXPECT_STREQ(generated->GenerateType(), "MatchesWonCondition");
}

// Writes a record of each kind that was made in code, and reads it as its base.
template <class Base>
void ExpectEachKindIsReadBack(const char* keyOfClass)
{
    int kinds = 0;
    for (const engine::Table* table : engine::Table::All()) {
        // Tables that cannot make an object are bases, which never appear in data by themselves.
        if (!table->DerivesFrom(Base::kTable) || !table->Traits.MakeShared)
            continue;
        ++kinds;
        const std::shared_ptr<void> made = table->Traits.MakeShared();
        // The record is written through the type of its base, so the writer has to find the real
        // class on its own and put its name under the key.
        const std::string written =
            engine::JsonWriter().Value(*engine::ValueTypeOf<engine::Ref<Base>>(), &made).Take();
        EXPECT_EQ(engine::JsonDocument(written).Root()[keyOfClass].AsText(), table->Name);
        EXPECT_EQ(engine::ToJson(engine::FromJson<engine::Ref<Base>>(written)), written);
    }
    // Guards against a loop that matched nothing and so checked nothing.
    EXPECT_GT(kinds, 5);
}

TEST(Triggers, WhatIsWrittenIsReadBack)
{
    ExpectEachKindIsReadBack<VOAction>("type");
    ExpectEachKindIsReadBack<VOCondition>("type");
    ExpectEachKindIsReadBack<VOGeneratableAction>("_id");
    ExpectEachKindIsReadBack<VOGeneratableCondition>("_id");
    // A generatable record carries two names: "_id" for its own class and "type" for what it
    // generates. Here GrantXpRangeAction stands for a GrantXpAction.
    const std::string range =
        engine::ToJson(engine::FromJson<engine::Ref<VOGeneratableAction>>(R"({"_id":"GrantXpRangeAction"})"));
    EXPECT_EQ(engine::JsonDocument(range).Root()["type"].AsText(), "GrantXpAction");

    const model::Club club = test::NewClub();
    for (const auto& trigger : club.Templates->Triggers) {
        const auto read = engine::FromJson<VOTrigger>(engine::ToJson(*trigger));
        EXPECT_TRUE(engine::EqualFields(VOTrigger::kTable, &read, trigger.Get())) << trigger->Id.Value();
    }
}

// Collects one of each type of condition below the value, and reads each action.
void Collect(const engine::JsonValue& value, std::map<std::string, std::string>& conditions)
{
    const std::string type(value["type"].AsText());
    // Later records of a type overwrite earlier ones, so one sample of each remains. Conditions
    // are only kept here and read afterwards by the caller.
    if (type.ends_with("Condition"))
        conditions[type] = value.ToText();
    // The result is dropped: an action that cannot be read throws and so fails the test.
    if (type.ends_with("Action"))
        engine::FromJson<engine::Ref<VOAction>>(value.ToText());
    value.ForEachMember([&](std::string_view, engine::JsonValue member) { Collect(member, conditions); });
    value.ForEachItem([&](engine::JsonValue item) { Collect(item, conditions); });
}

TEST(ConditionRow, ShowsEveryKindThatTheDataNames)
{
    std::map<std::string, std::string> conditions;
    for (const auto& file :
        std::filesystem::directory_iterator(engine::content::Folder().parent_path() / "data/templates")) {
        const engine::JsonDocument document(*engine::ReadFile(file.path()));
        Collect(document.Root(), conditions);
    }
    // Without this, a wrong folder or a changed key would leave the map empty and the loop below
    // would pass without a single row.
    ASSERT_TRUE(conditions.contains("GoalsScoredCondition"));

    test::LocalGame game;
    engine::Object& object = game.Add("Row < styles/ConditionRow");
    auto& row = *object.Get<ConditionViewModel>();
    for (const auto& [type, json] : conditions) {
        row.SetData(Follow(json));
        // These characters would be left over from a raw text key or from a placeholder that was
        // not filled in.
        EXPECT_EQ(row.ToolTipText().find_first_of("_$["), std::string::npos)
            << type << ": " << row.ToolTipText();
    }

    const auto goals = Follow(R"({"type":"GoalsScoredCondition","target":4})");
    row.SetData(goals);
    // The row already has its data, so the bar and the text must follow the condition without
    // another SetData.
    Score(game, 3);
    EXPECT_EQ(object.GetBelow<ui::ProgressBar>()->CurrentAmount(), 3);
    EXPECT_EQ(row.ToolTipText(), "Score 4 goals 3/4\nGoals in duels and league matches count.");
    row.SetData(Follow(R"({"type":"MatchesWonCondition"})"));
    EXPECT_EQ(row.ToolTipText(), "Win a match 0/1") << "its hint is the task again";
}

template <class E>
std::string NameOfNth(int number)
{
    // The number wraps around, so enums of different lengths can be stepped through by one
    // counter. With three values, 4 gives the second.
    const std::vector<E> all = engine::AllOf<E>();
    return engine::NameOf(all[number % all.size()]);
}

// A host's own content can name kinds, sponsors and categories that ours does not.
TEST(TriggerTexts, ThereIsOneForWhateverCanBeNamed)
{
    const test::LocalGame game;
    const auto expectWords = [](const std::string& text, const std::string& json) {
        EXPECT_EQ(text.find_first_of("_$["), std::string::npos) << json << ": " << text;
    };
    for (const engine::Table* kind : engine::Table::All()) {
        if (!kind->DerivesFrom(VOCondition::kTable) || !kind->Traits.MakeShared)
            continue;
        // The sponsors set the number of rounds, and the other enums move along with the same
        // counter.
        for (int i = 0; i < std::ssize(engine::AllOf<tasks::TaskProvider>()); ++i) {
            const std::string sponsor = NameOfNth<tasks::TaskProvider>(i);
            const std::string type = NameOfNth<match_flow::GameType>(i);
            // Holds the fields for all kinds at once, and each kind picks out its own. Doubled
            // braces are how fmt writes a single one.
            const std::string json = fmt::format(R"({{"type": "{}", "target": 2, "league_to_reach": 3,
                "booster_template": "booster_gold", "match_template_id": "duell_0",
                "achievement_id": "achievement_goals", "product_id": "product_star_01",
                "object_id": "product_star_01", "item_id": "product_star_01", "provider": "{}",
                "provider_id": "{}", "game_type": "{}", "match_type": "{}", "currency": "{}",
                "quality": "{}"}})",
                kind->Name, sponsor, engine::ToLower(sponsor), type, type, NameOfNth<economy::Currency>(i),
                NameOfNth<club::PlayerQuality>(i));
            const auto display = DisplayOf(*engine::FromJson<engine::Ref<VOCondition>>(json));
            expectWords(display.TaskText + display.Tooltip, json);
        }
    }
    for (const auto category : engine::AllOf<products::ProductCategory>()) {
        AddRandomProductOfCategoryAction action;
        action.Category = category;
        const ActionDisplay display = DisplayOf(action);
        expectWords(display.Name + display.ToolTipText, engine::NameOf(category));
    }
}

// Wins duels, and answers each popup as it comes.
struct NewPlayer : test::Visitor {
    void Win()
    {
        // The report is worked off over later frames, so the number of wins is noted first and the
        // game runs until it has risen.
        const int before = match_flow::RatingOf(Game.Club(), "duell_0").MatchesWon;
        Game.Get<match_flow::IGameRewardManager>()->Report(test::ReportOf(Game.Club(), "duell_0", 2, 0));
        Game.RunUntil([&] { return match_flow::RatingOf(Game.Club(), "duell_0").MatchesWon > before; });
    }

    // Returns the popups that came, but for those of footballers, whose levels rise at their own pace.
    Names AnswerPopups()
    {
        Names seen;
        // The frames before each check give the next popup time to appear. The loop ends when none
        // follows, so every popup has to close on the Back key.
        for (Game.Frames(3, 0.2); Popup(); Game.Frames(3, 0.2)) {
            // Popups must queue up and not lie on top of each other.
            const auto shown = Game.Runtime.Root().GetAllBelow<feedback::BaseNotification>();
            EXPECT_EQ(shown.size(), 1U) << PopupType();
            if (PopupType() != "PlayerLevelUpNotification" && PopupType() != "AddSkillPointsNotification")
                seen.push_back(PopupType());
            Hand.Press(engine::Key::Back);
        }
        return seen;
    }

    std::vector<UnlockableFeature> OpenFeatures() const
    {
        using enum UnlockableFeature;
        // The tests compare whole vectors, so their expected lists must keep this order.
        std::vector features{Booster, ManagementUI, SellItems, Bank};
        std::erase_if(features, [&](auto feature) { return !IsFeatureUnlocked(Game.Club(), feature); });
        return features;
    }
};

// The first step is already reached at the start, so it plays nothing. Before each win no popup
// may be waiting, which means that wins without a level-up bring none. The lock is there on level
// 1 alone, as ManagementUI opens on level 2. Level 4 brings a second popup because
// trigger_offer_keys starts an offer.
TEST(Triggers, LeadANewClubThroughItsFirstLevelsOnce)
{
    using enum UnlockableFeature;
    const struct {
        int level;
        std::vector<UnlockableFeature> open;
        Names popups;
    } steps[] = {
        {1, {Booster}, {}},
        {2, {Booster, ManagementUI}, {"LevelUpNotification"}},
        {3, {Booster, ManagementUI, SellItems}, {"LevelUpNotification"}},
        {4, {Booster, ManagementUI, SellItems, Bank}, {"LevelUpNotification", "SpecialOffersNotification"}},
        {5, {Booster, ManagementUI, SellItems, Bank}, {"LevelUpNotification"}},
    };
    {
        NewPlayer player;
        for (const auto& step : steps) {
            SCOPED_TRACE(step.level);
            while (player.Game.Club().User->CurrentLevel < step.level) {
                EXPECT_EQ(player.AnswerPopups(), Names());
                player.Win();
            }
            EXPECT_EQ(player.AnswerPopups(), step.popups);
            EXPECT_EQ(player.OpenFeatures(), step.open);
            EXPECT_EQ(player.Find("Lock") != nullptr, step.level == 1) << "on the tile of the management";
        }
        // The order counts as well: the offer comes last, after the trigger of level 4.
        EXPECT_EQ(Fired(player.Game),
            (Names{"trigger_home", "trigger_level_2", "trigger_level_3", "trigger_level_4",
                "trigger_offer_keys"}));
        player.Game.ExpectSameOnServer();
    }
    // The block above has ended the first game, and this one begins a new session with the same
    // club. The offer is shown again, but no trigger may fire a second time.
    NewPlayer player;
    EXPECT_EQ(player.AnswerPopups(), Names{"SpecialOffersNotification"})
        << "a running offer greets each start";
    EXPECT_EQ(Fired(player.Game), Names());
}

TEST(Triggers, AreActiveUntilTheyFireAndCanBeWrittenDown)
{
    test::LocalGame game;
    const auto manager = game.Get<ITriggerManager>();
    const engine::Ref<VOTrigger> trigger = core::FindById(manager->ActiveTriggers(), "trigger_level_2");
    ASSERT_TRUE(trigger);
    // The text of a trigger is complete JSON, so it can be read back into an equal trigger whose
    // condition works on its own.
    const auto copy = engine::FromJson<VOTrigger>(trigger->ToString());
    EXPECT_EQ(copy.Id, trigger->Id);
    Condition condition(copy.Conditions.at(0));
    condition.Register();
    EXPECT_EQ(condition.ToString(), "LevelReachedCondition:Progress:1/2 open");

    game.Arrange([](model::Club& club) {
        app::GrantXp(club, static_cast<int>(app::GetLevelTemplateByLevel(club, 2)->NeededXp));
    });
    game.Frames(2);
    EXPECT_EQ(condition.ToString(), "LevelReachedCondition:Progress:2/2 fulfilled");
    // A trigger leaves the active ones as soon as it has fired, while the one for the next level
    // stays.
    EXPECT_FALSE(core::FindById(manager->ActiveTriggers(), "trigger_level_2"));
    EXPECT_TRUE(core::FindById(manager->ActiveTriggers(), "trigger_level_3"));
}

TEST(Triggers, FireOnceWhenTheGameIsKilledBeforeTheServerHearsOfThem)
{
    const auto reachLevel4 = [](model::Club& club) {
        app::GrantXp(club, static_cast<int>(app::GetLevelTemplateByLevel(club, 4)->NeededXp));
    };
    {
        test::LocalGame game;
        // The change runs on both sides, and IsRepeating is true only on the server's. The game's
        // own record stays as it was here and gets its experience in the next step.
        game.Arrange([=](model::Club& club) {
            if (club.IsRepeating)
                reachLevel4(club);
        });
        // The server has the experience. What follows from it stays in the game's queue.
        game.Get<net::IChanges>()->Adopt(reachLevel4);
        // Proves that the trigger did fire in the first game. Otherwise the rest would show
        // nothing about firing again.
        ASSERT_EQ(game.Club().User->SpecialOffers.size(), 1U);
    }
    // The second game starts from the server's record, which has level 4's experience but no
    // executed trigger. So the trigger fires anew, and there must still be one offer and one
    // entry, not two.
    test::LocalGame game;
    EXPECT_EQ(std::ranges::count(Fired(game), "trigger_offer_keys"), 1);
    game.ExpectSameOnServer();
    EXPECT_EQ(game.Club().User->SpecialOffers.size(), 1U);
    EXPECT_EQ(std::ranges::count(game.Club().User->ExecutedTriggers, "trigger_offer_keys"), 1);
}

TEST(Triggers, TheServerRefusesWhatIsUsedUpOrNotEarned)
{
    test::Visitor player;
    test::LocalGame& game = player.Game;
    size_t refusals = 0;
    // Among these, trigger_home has already fired at the start, trigger_level_4 asks for a level
    // that the new club has not reached, and "nothing" names no trigger at all.
    const Names forged{
        "trigger_home", "trigger_level_4", "trigger_offer_drinks", "trigger_welcome", "nothing"};
    for (const std::string& id : forged) {
        net::TransferData entry;
        entry.Add("command_name", "setTriggerExecuted");
        entry.Add("trigger_id", id);
        // The entries go straight into the batch, past the trigger manager, which would not send
        // them. The last callback is the one for a refusal.
        game.Get<net::IBatchManager>()->LazyBatch().AddBatchAction({entry, {}, [&](auto&) { ++refusals; }});
    }
    // Has to come before the count, since the entries wait in the lazy batch until they are sent.
    // It also shows that the refused entries changed nothing.
    game.ExpectSameOnServer();
    EXPECT_EQ(refusals, forged.size());

    // With the first step at level 5, a new club cannot have earned it yet.
    const auto everyFifth = engine::FromJson<engine::Ref<VOCondition>>(
        R"({"type":"RepeatingLevelReachedCondition","start_level":5,"level_repeat_steps":5})");
    EXPECT_FALSE(everyFifth->MayBeFulfilled(game.Club()));
}

TEST(Triggers, ChainRemoveAndRepeatWithoutRunningAway)
{
    test::LocalGame game;
    // Counts all goals ever scored, so the condition holds from one goal on, even when that goal
    // came before the triggers were set up.
    const std::string goal = R"("conditions":[{"type":"GoalsScoredCondition","calc_start_count":false}])";
    const std::string dust = R"({"type":"GrantBalanceAction","currency":"Dust","amount":1})";
    // All triggers with this goal become due together. "first" stands before "removed" and takes
    // it away before its turn, "blocked" never fires, and "empty" has no condition that could set
    // it off. "chained" waits until "again" has run twice.
    const_cast<model::Templates&>(*game.Club().Templates)
        .Triggers = engine::FromJson<std::vector<engine::Ref<VOTrigger>>>(R"([{"_id":"first",)" + goal
        + R"(,"actions":[{"type":"RemoveTriggerAction","trigger_id":"removed"}]},)" + R"({"_id":"removed",)"
        + goal + "}," + R"({"_id":"blocked","Blocked":true,)" + goal + "},"
        + R"({"_id":"empty"},{"_id":"again","repeating":true,)" + goal + R"(,"actions":[)" + dust + "]},"
        + R"({"_id":"chained","conditions":[{"type":"TriggerExecutedCondition","trigger_id":"again","target":2}]}])");
    Score(game, 1);
    auto& manager = dynamic_cast<core::IInitializable&>(*game.Get<ITriggerManager>());
    // The manager takes its triggers from the templates when it is initialized, so it must be
    // restarted after they are replaced. The goal scored before is enough to pay the first dust at
    // once.
    manager.DeInitialize();
    manager.Initialize();
    const auto dustOf = [&] { return economy::BalanceOf(game.Club(), economy::Currency::Dust); };
    EXPECT_EQ(dustOf(), 1);
    Score(game, 2);
    EXPECT_EQ(dustOf(), 1) << "its condition has held all the time";
    // A repeating trigger runs again only after its condition has failed in between. Each fall to
    // 0 and rise to 1 pays once, which takes the dust from 1 to 3.
    for (const float goals : {0, 1, 0, 1})
        Score(game, goals);
    EXPECT_EQ(dustOf(), 3);
    Names fired = Fired(game);
    // It fired before the templates were replaced and does not belong to this test. The repeating
    // "again" is not expected in the list although it ran three times.
    std::erase(fired, "trigger_home");
    EXPECT_EQ(fired, (Names{"first", "chained"}));
}

}
}
