/*
 * Checks that the game draws the same numbers as the server from the same seed, and that each
 * received user record sets that seed again. The first test uses a generator directly; the second
 * goes through the service, which reads its constants when started, listens on the bus and feeds
 * the global ZeRand.
 */
#include "model/core/RandomRules.h"

#include "app/TotallyRandomNumbers.h"
#include "app/account/UserMessages.h"
#include "core/GameConstants.h"
#include "support/Container.h"
#include "support/Services.h"

#include <gtest/gtest.h>

#include <map>

namespace core {
namespace {

TEST(SynchronisedRandom, DrawsWhatTheServerDraws)
{
    const struct {
        const char* name;
        int32_t seed;
        std::vector<int32_t> draws;
        int32_t state;
    } cases[] = {
        {"zero", 0, {3, 62, 13, 60}, 19860},
        {"any", 12345, {41, 2, 35, 96}, 21196},
        {"too large", 70000, {22}, 32722},
        {"negative", -5, {-96, -87}, -4587},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        SynchronisedRandom random;
        random.Base = c.seed;
        std::vector<int32_t> draws;
        for (size_t i = 0; i < c.draws.size(); ++i)
            draws.push_back(random.GetNextInt(100));
        EXPECT_EQ(draws, c.draws);
        EXPECT_EQ(random.Base, c.state);
    }
    EXPECT_THROW(SynchronisedRandom().GetNextInt(0), engine::ArgumentError);
}

struct Constants : IGameConstants {
    float GetNumber(std::string_view name) const override { return Numbers.at(std::string(name)); }
    // As a float, 2147483647 is rounded to 2147483648, one more than an int32_t can hold.
    std::map<std::string, float> Numbers{{"max_int_value", 2147483647.0F}, {"random_util_multiplier", 32719},
        {"random_util_modulo", 32749}, {"random_util_add", 3}};
};

TEST(TotallyRandomNumbers, AreSeededByEachUserRecord)
{
    test::Container services;
    Constants constants;
    services.RegisterInstance<IGameConstants>(constants);
    services.RegisterSingleton(app::MakeTotallyRandomNumbers);
    test::Start(*services.GetService<TotallyRandomNumbers>());
    const auto user = engine::MakeRef<app::GetUserResponse>();
    // The second round must draw 41 and 2 again, not go on from where the first stopped.
    for (int login = 0; login < 2; ++login) {
        user->RandomSeed = 12345;
        services.GetService<IMessageBus>()->Publish(app::UserDataReceivedMessage{this, user});
        EXPECT_EQ(ZeRand::Get(100), 41);
        EXPECT_EQ(ZeRand::Get(100), 2);
    }

    // A modulo of 0 cannot divide, and 1e19 is too large even for an int64_t.
    const std::pair<const char*, float> refused[] = {{"random_util_modulo", 0}, {"max_int_value", 1e19F}};
    for (const auto& [name, value] : refused) {
        Constants wrong;
        wrong.Numbers[name] = value;
        services.RegisterInstance<IGameConstants>(wrong);
        // Built anew, since GetService would return the singleton that has already been started.
        // The refusal comes from starting, not from building.
        const auto other = services.BuildInstance(app::MakeTotallyRandomNumbers);
        EXPECT_THROW(test::Start(*other), engine::Error) << name;
    }
}

}
}
