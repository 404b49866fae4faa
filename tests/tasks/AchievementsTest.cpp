/*
 * Checks that a club's statistics turn into achievement cups, in the game and on its server alike,
 * and that a games platform is told of the progress. The tests set up a club with Arrange, change
 * its statistics by playing or by SetGoals, and count the finished levels with Cups. LifeOf stops
 * the achievement manager where statistics must grow without cups. Games made one after another
 * within a test continue the same stored club, which is how restarts and kills are played through.
 * The platform tests use either the local platform, read by OnPlatform, or DoubtfulPlatform, which
 * records its calls and can fail at one of them.
 */
#include "core/Initializer.h"
#include "engine/base/Files.h"
#include "engine/canvas/Label.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/sound/Sounds.h"
#include "feedback/tooltips/ToolTipManager.h"
#include "match_flow/MatchManager.h"
#include "model/app/AccountChanges.h"
#include "model/app/LevelChanges.h"
#include "model/app/StatisticRules.h"
#include "model/boosters/BoosterChanges.h"
#include "model/boosters/VOBooster.h"
#include "model/club/LeagueRules.h"
#include "model/club/PlayerRules.h"
#include "model/club/SquadChanges.h"
#include "model/match_flow/VOElo.h"
#include "model/tasks/AchievementRules.h"
#include "model/tasks/TaskChanges.h"
#include "net/Changes.h"
#include "net/ZeJsonCall.h"
#include "support/Clubs.h"
#include "support/Tasks.h"
#include "tasks/achievements/AchievementManager.h"
#include "tasks/achievements/GamesPlatform.h"
#include "tasks/achievements/MobilePlatformManager.h"

#include <algorithm>
#include <csignal>

namespace tasks {
namespace {

using economy::Currency;
using Names = std::vector<std::string>;

const std::string kRows = "Body/List/Window/Content/";

// Counts the finished levels. The name comes without its "achievement_" prefix and must be a known
// one, since the result of the lookup is dereferenced at once.
int Cups(const test::LocalGame& game, const std::string& name)
{
    return FinishedLevels(game.Club(), *FindAchievement(game.Club(), "achievement_" + name));
}

// Sets the total and does not add to it, so a later call with a smaller number lowers the
// statistic again. Cups won before stay.
void SetGoals(test::LocalGame& game, float goals)
{
    game.Arrange([goals](model::Club& club) { app::SetStat(club, "goals_scored", goals); });
}

// A manager that is de-initialised finishes no level, however far the club comes.
core::IInitializable& LifeOf(test::LocalGame& game)
{
    return dynamic_cast<core::IInitializable&>(*game.Get<IAchievementManager>());
}

// Gives the club that level without its rewards, and no cups.
void SetLevel(model::Club& club, int level)
{
    test::ForgetCups(club);
    club.User->CurrentLevel = level;
    club.User->CurrentXp = app::GetLevelTemplateByLevel(club, level)->NeededXp;
}

// The temporary game ends with this statement, and the next game made in the same test starts from
// the club it leaves behind.
void StoreClubOfLevel(int level)
{
    test::LocalGame().Arrange([level](model::Club& club) { SetLevel(club, level); });
}

TEST(Achievements, TheThirdDuelWonBringsACupThatTheKeysFind)
{
    test::Visitor player;
    player.Game.Arrange(test::ForgetCups);
    // Two wins with a defeat between them: two duels are won, one short of the cup, and the run of
    // wins starts afresh. After the fourth match there are three wins in all but only two in a
    // row, so just one cup is due and the other row stands at 2/3.
    for (const int goals : {2, 0, 2})
        test::CollectMatch(player.Game, goals, 1);
    test::ClosePopups(player);
    EXPECT_FALSE(player.At("Top/Achievements/New").IsActive());
    const int64_t gems = BalanceOf(player.Game.Club(), Currency::Premium);
    test::CollectMatch(player.Game, 2);
    player.Wait(0.1);
    EXPECT_TRUE(test::IsHeard(player.Game, feedback::Sounds::ACHIEVEMENT_UNLOCKED));
    EXPECT_GE(BalanceOf(player.Game.Club(), Currency::Premium), gems + 1);
    // The condition also acts: a level-up popup may stand before the expected one, and each check
    // closes it so that the next can open.
    player.WaitUntil([&] {
        if (player.PopupType() == "LevelUpNotification")
            player.Popup()->Close();
        return player.PopupType() == "AchievementUnlockedNotification";
    });
    player.Wait(1);
    player.Look("achievement_unlocked");
    EXPECT_EQ(player.TextAt("Body/Title"), "Duellist: Wood");
    EXPECT_EQ(std::ranges::count(test::ClosePopups(player), "AchievementUnlockedNotification"), 1);
    EXPECT_EQ(player.TextAt("Top/Achievements/New/Count"), "1");

    // Works by keyboard alone, so a control that cannot be reached with the tab key fails the test
    // here.
    const auto use = [&](const std::string& path) {
        player.Hand.TabTo(player.At(path));
        player.Hand.Press(engine::Key::Return);
        player.Wait(1);
    };
    use("Top/Achievements");
    EXPECT_EQ(player.TextAt(kRows + "#0/Words/Title"), "Unstoppable: Wood");
    EXPECT_EQ(player.TextAt(kRows + "#0/Words/Progress/Count"), "2/3");
    use("Header/Platform");
    player.Look("platform_empty");
    // This club is still below level 5, where the platform begins to follow it, so the page shows
    // only the hint.
    EXPECT_NE(player.TextAt("Body/Nothing/Text").find("level 5"), std::string::npos);
    use("Header/Back");
    // Indices start at 0, so this is the fourth cup of the second row, the golden one.
    use(kRows + "#1/Cups/#3");
    player.Look("achievements");
    const auto tip = feedback::ToolTipManager::Instance().Current();
    EXPECT_EQ(tip->GetObject().GetBelow<engine::Label>()->Text(), "Winner: Gold");
    player.Hand.Press(engine::Key::Back);
    player.Wait(1);
    EXPECT_FALSE(player.At("Top/Achievements/New").IsActive());
    player.Game.ExpectSameOnServer();
}

TEST(Achievements, ACupAndAFinishedTaskWaitForTheEndOfTheResultWindow)
{
    test::Visitor player;
    player.Game.Get<net::IChanges>()->Make(app::SetLoginPasswordCommand{.Login = "Jim"});
    player.Game.Arrange([](model::Club& club) {
        test::ForgetCups(club);
        club.User->MatchStatistics["duell_100"] = engine::MakeRef<match_flow::VOElo>();
        // One match short of the first cup: the match played below is the tenth.
        club.User->MatchStatistics["duell_100"]->MatchesTotal = 9;
        test::StartTask(club, "career_2_1")->Conditions[0]->StartCount = 0;
        test::StartTask(club, "career_3_1");
    });
    const auto matches = player.Game.Get<match_flow::IMatchManager>();
    matches->SearchMatch(matches->Templates().at(0));
    player.PlayMatch();
    player.WaitUntil([&] { return Cups(player.Game, "matches") == 1; });
    // Waits for whichever comes first, the button or a popup. The cup already counts in the club
    // by now, so a popup that did not wait for the result window would be caught by the next line.
    player.WaitUntil([&] { return player.Find("Continue") || player.Popup(); });
    EXPECT_EQ(player.PopupType(), "");
    player.ClickWhenShown("Continue");
    player.WaitFor("MainWindow");
    const Names popups = test::ClosePopups(player);
    EXPECT_EQ(std::ranges::count(popups, "AchievementUnlockedNotification"), 1);
    EXPECT_EQ(std::ranges::count(popups, "RedeemTaskNotification"), 1);
    player.Open("SystemlogWindow");
    player.Look("diary");
    player.Game.ExpectSameOnServer();
}

TEST(Achievements, ACompleteOneStandsLastWithAFullBarAndEachOfItsCupsHasAPopup)
{
    // The second pass starts the club of the first again. Its cups must still be there, but their
    // popups must not return.
    for (const bool isAfterRestart : {false, true}) {
        test::Visitor player;
        if (!isAfterRestart) {
            player.Game.Arrange([](model::Club& club) {
                std::erase_if(club.User->AchievementProgress, [](auto& progress) {
                    return progress->Id == "achievement_matches" || progress->Id == "achievement_goals";
                });
            });
            player.Game.Arrange([](model::Club& club) {
                club.User->MatchStatistics["duell_0"] = engine::MakeRef<match_flow::VOElo>();
                // 3000 matches lie beyond the last goal of 2560, so all five levels finish at once
                // and five popups are due.
                club.User->MatchStatistics["duell_0"]->MatchesTotal = 3000;
            });
        }
        EXPECT_EQ(std::ranges::count(test::ClosePopups(player), "AchievementUnlockedNotification"),
            isAfterRestart ? 0 : 5);
        player.Click("Top/Achievements");
        player.Look("achievements_complete");
        EXPECT_EQ(player.TextAt(kRows + "#0/Words/Title"), "Goal machine: Wood");
        EXPECT_EQ(player.TextAt(kRows + "#1/Words/Progress/Count"), "2560/2560");
        EXPECT_TRUE(player.At(kRows + "#1/Cups/#4/Lit").IsActive());
        player.Game.ExpectSameOnServer();
    }
}

// Takes a pack through its whole life. The order matters: the purchase returns the id that the
// other changes need, and the cards can be looked up only once the pack is open. A pack with fewer
// than three cards would throw at at().
void OpenAPack(test::LocalGame& game)
{
    const auto changes = game.Get<net::IChanges>();
    const core::MongoId pack =
        changes->Make(boosters::BuyBoosterRequest{.TemplateId = "booster_bronze"}).BoosterInstanceId;
    changes->Make(boosters::OpenBoosterCommand{pack});
    for (size_t card = 0; card < 3; ++card)
        changes->Make(
            boosters::RevealItemCommand{pack, boosters::FindOpenBooster(game.Club())->Items.at(card)->Id});
    changes->Make(boosters::RedeemItemsCommand{pack});
}

void PlayInTheLeague(test::LocalGame& game)
{
    test::CollectMatch(game, 3, 0, test::MatchKind::League);
    // One match need not decide the league, and it is ended only once it is decided. The caller
    // therefore repeats this deed.
    if (club::DecideLeague(*club::GetUserLeagueTemplate(game.Club()), *game.Club().User->LeagueInfo))
        game.Get<net::IChanges>()->Make(club::EndLeagueCommand());
}

void SleepADay(test::LocalGame& game)
{
    test::Pass(game, 24 * 3600);
    test::Tick(game);
    game.Save();
}

// Makes the daily task "win_s" belong to the given sponsor and carries it through. The win has to
// fall between accepting and redeeming, since only a finished task can be redeemed.
void WorkFor(test::LocalGame& game, TaskProvider sponsor)
{
    game.Arrange([sponsor](model::Club& club) { test::OfferDaily(club, "win_s")->Provider = sponsor; });
    game.Get<net::IChanges>()->Make(AcceptTaskCommand{"win_s"});
    test::CollectMatch(game, 2);
    game.Get<net::IChanges>()->Make(RedeemTaskCommand{"win_s"});
}

TEST(Achievements, RealChangesTakeEachOverItsFirstCup)
{
    using Deed = std::function<void(test::LocalGame&)>;
    const Deed win = [](auto& game) { test::CollectMatch(game, 2); };
    std::vector<std::pair<std::string, Deed>> rows{{"duels", win}, {"streak", win}, {"wins", win},
        {"goals", win}, {"matches", win}, {"points", PlayInTheLeague}, {"leagues", PlayInTheLeague},
        {"packs", OpenAPack}, {"days", SleepADay},
        {"levelups", [](test::LocalGame& game) {
             game.Get<net::IChanges>()->Make(club::GrantTeamXpDebugCommand{200});
         }}};
    for (const TaskProvider sponsor : engine::AllOf<TaskProvider>())
        rows.emplace_back("sponsor_" + std::to_string(static_cast<int>(sponsor)),
            [sponsor](auto& game) { WorkFor(game, sponsor); });

    test::LocalGame game(test::MakePatientTransport, test::LocalGame::Run::Development);
    game.Arrange([](model::Club& club) {
        test::ForgetCups(club);
        ChangeBalance(club, Currency::Default, 50'000);
        ChangeBalance(club, Currency::Booster_point, 500);
    });
    const auto manager = game.Get<IAchievementManager>();
    EXPECT_EQ(manager->GetFinishedAchievements().size(), 0u);
    EXPECT_EQ(manager->GetActiveAchievements(AchievementCategory::Quest).size(), 10u);
    EXPECT_THROW(manager->GetAchievement("nothing"), std::exception);
    for (const auto& [name, deed] : rows) {
        // What earlier rows did counts too: if their matches have already brought this cup, the
        // deed is not run at all. Otherwise it is repeated up to 12 times.
        for (int tries = 0; tries < 12 && Cups(game, name) == 0; ++tries)
            deed(game);
        // Levels count from 0, so 0 means that the first cup is won.
        EXPECT_GE(manager->GetUserAchievementProgress("achievement_" + name).Level, 0) << name;
        game.ExpectSameOnServer();
    }
    // Ties the table to the templates: an achievement that none of these deeds brings to its first
    // cup makes the two numbers differ.
    EXPECT_EQ(manager->GetFinishedAchievements().size(), manager->AchievementTemplates().size());
}

TEST(Achievements, AnOlderClubGetsItsCupsAtTheNextStartOnceAndWithoutPopups)
{
    {
        test::LocalGame game;
        game.Save();
        // With the manager stopped, the statistics below are stored without any cups, as in a club
        // that played before there were achievements.
        LifeOf(game).DeInitialize();
        game.Arrange([](model::Club& club) {
            test::ForgetCups(club);
            club.User->MatchStatistics["duell_0"] = engine::MakeRef<match_flow::VOElo>();
            club.User->MatchStatistics["duell_0"]->MatchesTotal = 200;
            app::SetStat(club, "goals_scored", 70);
        });
    }
    std::optional<int64_t> gems;
    // 200 matches are worth three cups and 70 goals two, so the first start reports five new ones.
    // The second start finds them all granted and reports none.
    for (const int news : {5, 0}) {
        test::Visitor player;
        EXPECT_EQ(std::ranges::count(test::ClosePopups(player), "AchievementUnlockedNotification"), 0);
        EXPECT_EQ(player.TextAt("Top/Achievements/New/Count"), std::to_string(news));
        EXPECT_EQ(Cups(player.Game, "matches"), 3);
        EXPECT_EQ(Cups(player.Game, "goals"), 2);
        const int64_t now = BalanceOf(player.Game.Club(), Currency::Premium);
        // In the first pass gems is empty, so the balance is compared with itself and merely
        // remembered. In the second pass it is compared with that of the first, which shows that
        // no cup was paid again.
        EXPECT_EQ(std::exchange(gems, now).value_or(now), now);
        player.Game.ExpectSameOnServer();
    }
}

TEST(Achievements, AKillRightAfterACupNeitherLosesItNorPaysTwice)
{
    StoreClubOfLevel(20);
    int cups = 0;
    for (const bool isSent : {false, true}) {
        const auto dieAfterACup = [isSent] {
            test::LocalGame game;
            if (isSent) {
                SetGoals(game, 60);
            } else {
                // The server has the goals, and never hears of the cup.
                LifeOf(game).DeInitialize();
                SetGoals(game, 15);
                game.Get<net::IChanges>()->Make(AchievementFinishedCommand{"achievement_goals"});
            }
            // SIGKILL cannot be caught, so no destructor runs and nothing more is saved or sent.
            raise(SIGKILL);
        };
        // GoogleTest runs the call in a child process, so only what the child stored or sent
        // before its death is left for the game made below. That game must be made after the child
        // has died, because both use the same stored club.
        EXPECT_EXIT(dieAfterACup(), testing::KilledBySignal(SIGKILL), "");
        test::LocalGame game;
        // The passes build on each other: 15 goals give one cup and 11 gems, then 60 goals give
        // the second cup and 12 gems. A lost cup or a double payment would shift one of the two
        // numbers.
        EXPECT_EQ(Cups(game, "goals"), ++cups);
        EXPECT_EQ(BalanceOf(game.Club(), Currency::Premium), 10 + cups);
        game.ExpectSameOnServer();
    }
}

TEST(Achievements, TheServerGrantsOnlyTheNextLevelAndOnlyWhenItIsEarned)
{
    test::LocalGame game;
    game.Arrange(test::ForgetCups);
    SetGoals(game, 15);
    // Writes the command as raw text, which allows levels and names that the game itself would not
    // ask for.
    const auto finish = [](const char* name, int level) {
        return std::string(R"({"command_name": "finishUserAchievement", "achievement_id": "achievement_)")
            + name + R"(", "level": )" + std::to_string(level) + "}";
    };
    // At 15 goals level 0 is already granted and level 1 not yet earned. No duel is won, and the
    // last name does not exist.
    for (const std::string& entry :
        {finish("goals", 0), finish("goals", 1), finish("wins", 0), finish("nothing", 0)})
        test::ExpectRefusedByServer(game, entry);
    LifeOf(game).DeInitialize();
    // With the manager stopped, the club stays at level 0 despite 300 goals. Level 2 must be
    // refused because level 1 has to come first.
    SetGoals(game, 300);
    test::ExpectRefusedByServer(game, finish("goals", 2));
}

// Returns the steps of an achievement on the local platform, with a "!" once it is unlocked.
std::string OnPlatform(test::LocalGame& game, const std::string& name)
{
    game.Frames(2);
    const auto known = game.Get<IGamesPlatform>()->GetAchievement("touchline_" + name);
    // Gives "70" for 70 steps, "3840!" for a complete achievement, and "unknown" for one that the
    // platform has no record of.
    return known ? std::to_string(known->CurrentSteps) + (known->IsUnlocked ? "!" : "") : "unknown";
}

TEST(Platform, FollowsTheClubFromLevelFiveAndUnlocksOnlyWhatIsComplete)
{
    const std::filesystem::path file = engine::DataFolder() / "platform_achievements.json";
    StoreClubOfLevel(4);
    {
        test::LocalGame game;
        game.Get<IMobilePlatformManager>()->ForceAuthenticate();
        EXPECT_EQ(OnPlatform(game, "goals"), "unknown");
    }
    StoreClubOfLevel(5);
    {
        test::Visitor player;
        test::LocalGame& game = player.Game;
        SetGoals(game, 70);
        EXPECT_EQ(OnPlatform(game, "goals"), "70");
        // Unlike goals, the streak shows no steps on the way: at 13 the platform still has 0, and
        // at 14 it is unlocked outright.
        game.Arrange([](model::Club& club) { app::SetStat(club, "matches_won_streak", 13); });
        EXPECT_EQ(OnPlatform(game, "streak"), "0");
        game.Arrange([](model::Club& club) { app::SetStat(club, "matches_won_streak", 14); });
        EXPECT_EQ(OnPlatform(game, "streak"), "0!");
        SetGoals(game, 75);
        test::ClosePopups(player);
        player.Click("Top/Achievements");
        player.Click("Header/Platform");
        player.Look("platform");
        EXPECT_EQ(player.TextAt(kRows + "#2/State"), "75/3840");
    }
    // The platform's own file is first missing and then cut off in the middle of its JSON. Both
    // times the next start has to restore the progress from the club.
    for (const bool isDamaged : {false, true}) {
        std::filesystem::remove(file);
        if (isDamaged)
            engine::WriteFile(file, R"({"touchline_goals": )");
        test::LocalGame game;
        EXPECT_EQ(OnPlatform(game, "goals"), "75");
        EXPECT_EQ(OnPlatform(game, "streak"), "0!");
    }
    test::LocalGame game;
    // Goals beyond the last level are not passed on: 5000 are reported as 3840, and the
    // achievement is unlocked.
    SetGoals(game, 5000);
    EXPECT_EQ(OnPlatform(game, "goals"), "3840!");
    game.ExpectSameOnServer();
}

// Notes what it is asked, and throws at one operation.
struct DoubtfulPlatform final : IGamesPlatform {
    void Note(const std::string& call) const
    {
        // Throws before the call is noted, so the failed operation is missing from Calls.
        if (call == ThrowsAt)
            throw std::runtime_error("out of order");
        Calls.push_back(call);
    }
    void Initialize() override { Note("Initialize"); }
    void SetDebugLogging(bool) override { }
    void Activate() override { }
    void SignIn(std::function<void(bool)> answered) override
    {
        Note("SignIn");
        // Kept instead of called, so that the test chooses when and how often the sign-in is
        // answered. It stays empty if SignIn throws.
        Answer = std::move(answered);
    }
    std::optional<PlatformUser> LocalUser() const override { return {}; }
    void SetPopupPosition(PopupPosition) override { }
    std::optional<PlatformAchievement> GetAchievement(const std::string& id) const override
    {
        if (id != "touchline_goals")
            return std::nullopt;
        // The answer is 14 steps however many are added, so each increment is the difference from
        // 14: "+1" for 15 goals, "+6" for 20 and "+46" for 60.
        return PlatformAchievement{.Id = id, .CurrentSteps = 14, .TotalSteps = 3840};
    }
    void IncrementAchievement(const std::string&, int steps) override { Note("+" + std::to_string(steps)); }
    void ReportProgress(const std::string&, double) override { Note("Unlock"); }
    void ShowAchievementsUI() override { Note("Show"); }

    std::string ThrowsAt;
    mutable Names Calls;
    std::function<void(bool)> Answer;
};

TEST(Platform, ASignInThatAnswersBeforeTheAchievementsAreBuiltMissesNothing)
{
    test::LocalGame game;
    game.Arrange([](model::Club& club) {
        SetLevel(club, 20);
        app::SetStat(club, "goals_scored", 20);
    });
    LifeOf(game).DeInitialize();
    DoubtfulPlatform platform;
    const auto bridge =
        MakePlatformGamesManager(game.Get<net::IChanges>(), game.Get<IAchievementManager>(), platform);
    dynamic_cast<core::IInitializable&>(*bridge).Initialize();
    // The sign-in is answered while the achievement manager is still stopped. The 20 goals must
    // not be dropped for that, but follow as "+6" once everything is initialised.
    platform.Answer(true);
    LifeOf(game).Initialize();
    game.Get<core::IMessageBus>()->Publish(core::AllInitializedMessage{&game});
    SetGoals(game, 60);
    EXPECT_EQ(platform.Calls, (Names{"Initialize", "SignIn", "+6", "+46"}));
}

TEST(Platform, WhateverItDoesTheGameGoesOn)
{
    const struct {
        decltype(&MakePlatformGamesManager) make;
        const char* throwsAt;
        bool signsIn;
        Names calls;
        int reports;
    } cases[] = {
        {MakePlatformGamesManager, "", true, {"Initialize", "SignIn", "+1", "Show"}, 1},
        {MakePlatformGamesManager, "", false, {"Initialize", "SignIn", "SignIn", "Show"}, 0},
        {MakePlatformGamesManager, "Initialize", true, {"Show"}, 0},
        {MakePlatformGamesManager, "SignIn", true, {"Initialize", "Show"}, 0},
        {MakePlatformGamesManager, "+1", true, {"Initialize", "SignIn", "Show"}, 1},
        {MakeIdlePlatformManager, "Show", true, {"SignIn"}, 1},
    };
    test::LocalGame game; // Its own bridge stays idle, because the club starts below level 5.
    int reports = 0;
    const engine::Subscription listening = net::OnCallStep().Subscribe([&](net::CallStep step,
                                                                           auto& message) {
        // One answer can hold the results of several commands, so every occurrence of the name is
        // counted. The search resumes one character after the last hit.
        for (size_t at = 0; step == net::CallStep::Answered
             && (at = message.result.find("progressMobilePlatformAchievement", at + 1)) != std::string::npos;)
            ++reports;
    });
    for (const auto& c : cases) {
        SCOPED_TRACE(c.throwsAt);
        game.Arrange([](model::Club& club) {
            SetLevel(club, 20);
            // All cases share one game, so each starts again without cups. 3 goals are fewer than
            // the platform's 14 steps, so signing in alone adds none.
            app::SetStat(club, "goals_scored", 3);
        });
        DoubtfulPlatform platform;
        platform.ThrowsAt = c.throwsAt;
        const auto bridge = c.make(game.Get<net::IChanges>(), game.Get<IAchievementManager>(), platform);
        dynamic_cast<core::IInitializable&>(*bridge).Initialize();
        // The second answer repeats the first and must not add any calls. Where the sign-in was
        // never reached or threw, there is no callback to run.
        for (int answers = 0; answers < 2 && platform.Answer; ++answers)
            platform.Answer(c.signsIn);
        bridge->ForceAuthenticate();
        reports = 0;
        SetGoals(game, 15);
        // Falling back to 0 must neither reach the platform nor take the cup away, so both the
        // calls and the count stay as 15 goals left them.
        SetGoals(game, 0);
        bridge->ShowAchievementsUI();
        EXPECT_EQ(platform.Calls, c.calls);
        EXPECT_EQ(reports, c.reports);
        EXPECT_EQ(Cups(game, "goals"), 1);
        game.ExpectSameOnServer();
    }
}

}
}
