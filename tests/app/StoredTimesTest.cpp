#include "model/app/StoredTimes.h"

#include "engine/base/Table.h"
#include "model/app/VORewardCalendarData.h"
#include "model/club/VOPlayer.h"
#include "model/park/EmployeeRules.h"
#include "model/park/IncomeRules.h"
#include "model/park/VOEmployee.h"
#include "net/Changes.h"
#include "support/Game.h"

#include <map>

namespace app {
namespace {

constexpr int64_t kHour = 3600, kDay = 24 * kHour;

using Paths = std::map<const void*, std::string>;

// Puts one item into every list and one record behind every Ref, and notes where the times lie.
void Fill(const engine::ValueType& type, void* value, const std::string& path, Paths& times)
{
    const engine::Table* const table = type.Class;
    if (*type.Type == typeid(core::EpochTime)) {
        *static_cast<core::EpochTime*>(value) = core::EpochTime(1);
        times[value] = path;
    } else if (type.Items) {
        type.Items->Clear(value);
        Fill(*type.Item, type.Items->Add(value, nullptr, [](void*, void*) {}), path, times);
    } else if (table && table->Traits.MakeShared && path.size() < 200) {
        if (type.Kind == engine::ValueType::Ref)
            value = (*static_cast<std::shared_ptr<void>*>(value) = table->Traits.MakeShared()).get();
        for (const engine::Field& field : table->AllFields())
            Fill(*field.Type, static_cast<char*>(value) + field.Offset, path + "." + std::string(field.Key),
                times);
    }
}

TEST(StoredTimes, ListsEveryTimeOfTheRecord)
{
    GetUserResponse user;
    Paths times;
    Fill(*engine::ValueTypeOf<GetUserResponse>(), &user, "user", times);
    EXPECT_GT(times.size(), 8u);
    ForEachStoredTime(user, [&](core::EpochTime& time, Tense) { times.erase(&time); });
    for (const auto& [place, path] : times)
        ADD_FAILURE() << path << " is missing in model/app/StoredTimes.cpp";
}

void Collect(test::LocalGame& game)
{
    game.Get<net::IChanges>()->Make(park::CollectIncomeCommand());
    game.ExpectSameOnServer();
}

// Plays for a moment by a clock that is so far ahead, and corrects it.
void PlayAhead(int64_t seconds)
{
    test::LocalGame().Clock.Advance(static_cast<double>(seconds));
    test::LocalGame game;
    Collect(game);
    game.Arrange([](model::Club& club) {
        club.User->Players[0]->LastStaminaRefill = club.Now;
        club.User->Employees.push_back(engine::MakeRef<park::VOEmployee>(
            park::VOEmployee{"trainer", club.Templates->Employees[0]->Id, club.Now}));
    });
    game.Clock.SetUnixSeconds(game.Club().Now.ToLong() - seconds);
}

TEST(StoredTimes, AClubThatWasPlayedAYearAheadLivesInThePresentAgain)
{
    PlayAhead(400 * kDay);
    {
        test::LocalGame game;
        const model::Club& club = game.Club();
        EXPECT_EQ(club.Now, core::EpochTime::NOW());
        EXPECT_LE(club.User->Players[0]->LastStaminaRefill, club.Now);
        EXPECT_GT(club.User->Employees.at(0)->ExpirationTime - club.Now, 399 * kDay);
        game.Frames(1, kHour);
        EXPECT_GT(park::GetCurrentMoney(game.Club()), 0);
        Collect(game);
        game.Arrange([](model::Club& club) { club.User->RewardCalendar->RewardCollectible = false; });
    }
    {
        test::LocalGame game;
        EXPECT_FALSE(game.Club().User->RewardCalendar->RewardCollectible) << "today has begun already";
        game.Clock.Advance(kDay);
    }
    EXPECT_TRUE(test::LocalGame().Club().User->RewardCalendar->RewardCollectible);
}

TEST(StoredTimes, GameAndServerDateAChangeAlikeAfterTheClockWasTwoHoursAhead)
{
    PlayAhead(2 * kHour);
    test::LocalGame game;
    EXPECT_GE(game.Club().Now - core::EpochTime::NOW(), 2 * kHour);
    game.Arrange([](model::Club& club) { club.User->Players[1]->LastStaminaRefill = club.Now; });
    game.ExpectSameOnServer();
}

}
}
