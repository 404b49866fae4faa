#include "core/Localization.h"
#include "match/GameXpManager.h"
#include "support/Match.h"

#include <cmath>

// What each stat does for a footballer, and what his deeds earn him.
namespace match {
namespace {

using club::PlayerStat;

// Each text is its key and its values.
struct PlainTexts : core::ILocalization {
    std::string GetString(std::string_view key, const core::LocaTokens& tokens) override
    {
        return std::string(key) + (tokens.empty() ? "" : " " + tokens.front().Value);
    }
    void GetStringLazyInit(std::function<void(const std::string&)>, std::string, core::LocaTokens) override {
    }
    bool HasKey(std::string_view) const override { return true; }
    int CurrentSize() const override { return 0; }
};

class Stats : private PlainTexts, public testing::Test, public test::Match {
protected:
    using test::Match::Run;

    Stats() { Stadium.Services().RegisterInstance<core::ILocalization>(static_cast<PlainTexts&>(*this)); }

    // All stats are 2, but for one of the home side.
    void Begin(int seed = 0)
    {
        const auto record = devtools::SampleRecord({.Seed = seed, .HomeStats = 2, .AwayStats = 2});
        for (const auto& player : record->Teams[0]->Players) {
            if (Raised)
                player->Stats[*Raised] = 10;
        }
        Start(record);
        ClearPitch();
    }

    double ShownPercent(const std::string& key) const
    {
        for (const std::string& text : Texts) {
            if (text.starts_with(key))
                return std::stod(text.substr(key.size()));
        }
        return -1;
    }

    void Tackle(const char* tackler, const char* holder, int seed = 0)
    {
        Begin(seed);
        GiveBall(holder, 42, 40);
        Place(tackler, 46, 40);
        Run(tackler, 42, 40);
        PlayTurn();
    }

    template <class Kind>
    void KickAtKeeper(double beside, double from, double to)
    {
        Begin();
        Place("home0", 42, 21);
        GiveBall("away4", 42 + beside, from);
        Kick<Kind>("away4", 42 + beside, to);
        PlayTurn();
    }

    template <class Kind>
    void MeasureKick(const std::string& name, const char* kicker, std::map<std::string, double>& effects)
    {
        const Kind kick(Player(kicker));
        const Fixed range = kick.MaxDistance();
        effects[name + " range"] = static_cast<double>(range);
        effects[name + " aim"] = -100 * static_cast<double>(kick.GetTargetVariance({}, {0, range}) / range);
    }

    // Returns all that stats could change. More is better for the home side.
    std::map<std::string, double> Measure()
    {
        std::map<std::string, double> effects;
        Begin();
        Place("home2", 50, 30);
        effects["run range"] = static_cast<double>(Run("home2", 50, 60)->Target.Y);
        MeasureKick<PassBallInput>("pass", "home1", effects);
        MeasureKick<ShootBallInput>("shot", "home1", effects);
        MeasureKick<KickoffInput>("long kick", "home0", effects);
        Tackle("home1", "away1");
        effects["tackling"] = ShownPercent("game_percentage_tackle");
        Tackle("away1", "home1");
        effects["being tackled"] = ShownPercent("game_percentage_tackle");
        KickAtKeeper<ShootBallInput>(1.2, 26, 18);
        effects["save"] = ShownPercent("game_precentage_goal_parade");
        KickAtKeeper<PassBallInput>(2, 24, 22);
        effects["keeper's circle"] = Holder() == "home0";
        return effects;
    }

    std::optional<PlayerStat> Raised;
};

TEST_F(Stats, EachImprovesWhatItIsForAndNothingElse)
{
    const std::pair<PlayerStat, const char*> cases[] = {
        {PlayerStat::Pace, "run range, "},
        {PlayerStat::Passing, "pass aim, pass range, shot range, "},
        {PlayerStat::Shooting, "shot aim, "},
        {PlayerStat::Tackling, "being tackled, tackling, "},
        {PlayerStat::Diving, "keeper's circle, save, "},
        {PlayerStat::Catching, "save, "},
        {PlayerStat::Kickout, "long kick range, "},
        {PlayerStat::Stamina, ""},
    };
    const std::map<std::string, double> plain = Measure();
    for (const auto& [stat, expected] : cases) {
        Raised = stat;
        std::string changed;
        for (const auto& [name, value] : Measure()) {
            if (std::abs(value - plain.at(name)) > 0.1)
                changed += (value > plain.at(name) ? "" : "worse ") + name + ", ";
        }
        EXPECT_EQ(changed, expected) << engine::NameOf(stat);
    }
}

TEST_F(Stats, TheHigherThrowWinsATackleAndATieGoesToTheHolder)
{
    int ties = 0;
    for (int seed = 0; seed < 40; ++seed) {
        Raised = seed % 4 == 0 ? std::optional(PlayerStat::Tackling) : std::nullopt;
        Begin(seed);
        engine::FixedRandom random = Game->Pitch().Random;
        random.Range(0, 1); // It chooses the animation.
        const int attack = random.Range(1, 10) * (Raised ? 6 : 2);
        const int defence = random.Range(1, 10) * 2;
        ties += attack == defence;
        Tackle("home1", "away1", seed);
        EXPECT_EQ(Holder(), attack > defence ? "home1" : "away1") << attack << " against " << defence;
    }
    EXPECT_GT(ties, 0);
}

TEST_F(Stats, APassATackleAndASaveEarnExperience)
{
    using match_flow::XpType;
    const auto earners = [&](XpType type) {
        std::string ids;
        for (const auto& [kind, list] : Game->XpManager().GetXpList()) {
            for (const core::MongoId& id : list)
                ids += kind == type ? id.Value() : "?";
        }
        return ids;
    };
    Begin();
    GiveBall("home1", 42, 30);
    Kick<PassBallInput>("home1", 42, 33);
    PlayTurn();
    EXPECT_EQ(earners(XpType::Pass), "home1");

    KickAtKeeper<ShootBallInput>(0, 28, 24);
    EXPECT_EQ(earners(XpType::Save), "home0");

    for (int seed = 0; seed < 20 && Holder() != "home1"; ++seed)
        Tackle("home1", "away1", seed);
    EXPECT_EQ(earners(XpType::Tackle), "home1");
}

}
}
