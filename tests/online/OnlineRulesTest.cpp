#include "devtools/matches/SampleMatch.h"
#include "model/match_flow/VOGame.h"
#include "model/online/RatingRules.h"
#include "model/online/TurnPlans.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace online {
namespace {

TEST(OnlineRating, FollowsGlicko2)
{
    const struct {
        match_flow::VOEloChange own, opponent;
        double score;
        match_flow::VOEloChange change;
    } cases[] = {
        {{1000, 0.06f, 300}, {1000, 0.06f, 300}, 1, {134.982f, -0.00000036f, -45.531f}},
        {{1500, 0.06f, 200}, {1400, 0.06f, 30}, 1, {63.564f, -0.00000134f, -24.597f}},
        {{1500, 0.06f, 200}, {1700, 0.06f, 300}, 0.5, {28.738f, -0.00000109f, -13.017f}},
        {{1900, 0.06f, 50}, {1000, 0.06f, 50}, 0, {-14.735f, 0.00001293f, 1.063f}},
    };
    for (const auto& c : cases) {
        const match_flow::VOEloChange change = RatingChange(c.own, c.opponent, c.score);
        EXPECT_NEAR(change.Rating, c.change.Rating, 0.01);
        EXPECT_NEAR(change.RatingVolatility, c.change.RatingVolatility, 1e-7);
        EXPECT_NEAR(change.RatingDeviation, c.change.RatingDeviation, 0.01);
    }
    const match_flow::VOEloChange odd = RatingChange({1e6, 0, 0}, {0, 0, 0}, 0);
    EXPECT_TRUE(std::isfinite(odd.Rating + odd.RatingVolatility + odd.RatingDeviation));
}

TEST(PlansOfTurns, AreWhatWasExecuted)
{
    // "h1" is the home side's TurnFinished of turn 1, "hX" its plan X, and "h=" its last event once more.
    const std::pair<const char*, const char*> cases[] = {
        {"h1 a1 hA aB a2 h2 aD hC", "AB CD "},
        {"h1 a1 hA aB h2 a2 hC", "AB "},
        {"h1 a1 hA h2 a2 hC aD", "A[] CD "},
        {"hZ h1 h= a1 hA h= hY x1 xZ aB", "AB "},
        {"h1 a1 hA aB h3 a3 hC aD", "AB "},
        {"h2 a2 hA aB", ""},
    };
    for (const auto& [script, expected] : cases) {
        std::vector<RelayEventStruct> events;
        for (std::string_view rest = script; !rest.empty();
             rest.remove_prefix(std::min<size_t>(3, rest.size()))) {
            const std::string what(1, rest[1]);
            const bool isPlan = rest[1] >= 'A';
            events.push_back(what == "="
                    ? events.back()
                    : RelayEventStruct{isPlan ? EventCode::TurnExecute : EventCode::TurnFinished,
                        static_cast<int>(events.size()) + 1, {isPlan ? '"' + what + '"' : what}, 0,
                        rest[0] == 'h'       ? "home"
                            : rest[0] == 'a' ? "away"
                                             : "third"});
        }
        std::string plans;
        for (const TurnPlans& turn : PlansOfTurns(*devtools::SampleRecord({}), events))
            plans += turn.Home + turn.Away + " ";
        EXPECT_EQ(plans, expected) << script;
    }
}

}
}
