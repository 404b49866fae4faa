/*
 * Creates a club and moves it from one day to the next. NewClub fills it from the game data and
 * gives it ids, names and times of its own. BeginDay does once what each new UTC day brings, and
 * ReturnFromFuture repairs a club whose times lie ahead of the clock. They share LastDay, which
 * counts days since 1970 and is 0 until the first day has begun.
 */
#include "server/Club.h"

#include "engine/base/Calendar.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "model/app/StoredTimes.h"
#include "model/app/VORewardCalendarData.h"
#include "model/boosters/VOBooster.h"
#include "model/club/PlayerGeneration.h"
#include "model/club/VOPlayer.h"
#include "model/club/VOTeam.h"
#include "model/match_flow/VOGameReward.h"
#include "model/park/ParkChanges.h"
#include "model/park/VOIncome.h"
#include "model/products/VOUserProduct.h"
#include "server/DailyTasks.h"
#include "server/GameData.h"
#include "server/Sponsor.h"

#include <algorithm>
#include <random>

namespace server {
namespace {

constexpr int kDay = 86400; // seconds
constexpr double kFirstIncome = 2 * 3600; // so much waits for a new player

// The generator stands still at one number, which therefore is no seed.
constexpr int kNoSeed = 27467;
constexpr int kSeeds = 32748;

// The remainder runs from 0 to 32747, so the seed lies from 1 to 32748 and is never 0. The one
// forbidden number is replaced by 1.
int DrawSeed()
{
    std::random_device random;
    const int seed = 1 + static_cast<int>(random() % kSeeds);
    return seed == kNoSeed ? 1 : seed;
}

}

// Templates is not among these fields; NewClub sets it from the game data.
const engine::Table Club::kTable = engine::Describe<Club>("Club",
    {
        {"user", &Club::User},
        {"results", &Club::Results},
        {"last_day", &Club::LastDay},
        {"last_change", &Club::LastChange},
        {"last_tick", &Club::LastTick},
        {"days_away", &Club::DaysAway},
        {"fetched_news", &Club::FetchedNews},
    });

Club NewClub(const GameData& data)
{
    Club club;
    club.User = engine::MakeRef<app::GetUserResponse>();
    club.Templates = data.Templates();
    app::GetUserResponse& user = *club.User;
    // Comes before the seed, the ids and the times are set, so that values from the JSON cannot
    // replace them.
    engine::ReadJson(data.NewClub(), user);
    user.RandomSeed = DrawSeed();
    const core::EpochTime now = core::EpochTime::NOW();

    user.Id = core::MongoId::CreateNew();
    // Keeps what follows the first 16 characters, which of an id of 24 digits are the last 8.
    user.SupportId = user.Id.Value().substr(16);
    user.Income->LastCollectedTimestamp = now;
    user.Income->LastCollectedTimestamp.Add(-kFirstIncome);
    for (const auto& product : user.Warehouse) {
        product->Id = core::MongoId::CreateNew();
        product->LastUpdated = now;
    }
    for (const auto& booster : user.Boosters)
        booster->Id = core::MongoId::CreateNew();

    for (const auto& player : user.Players) {
        player->Id = core::MongoId::CreateNew();
        player->Name = club::DrawPlayerName(club);
        player->Avatar = club::GetZeRandomAvatar(club);
        player->CurrentStamina = player->Stats[club::PlayerStat::Stamina];
        player->LastStaminaRefill = now;
    }
    // The first team lists its players by id, so its places are filled in the order of the club's
    // players once those have their new ids. A lineup longer than the list of players throws.
    const auto& lineup = user.Teams.at(0)->Players;
    for (size_t i = 0; i < lineup.size(); ++i)
        lineup[i]->Id = user.Players.at(i)->Id;
    return club;
}

bool ReturnFromFuture(Club& club)
{
    const core::EpochTime present = core::EpochTime::NOW();
    const int64_t now = present.ToLong();
    // Times up to a day ahead are tolerated, so a small correction of the clock changes nothing.
    if (std::max({club.LastChange, club.LastTick, club.LastDay * kDay}) <= now + kDay)
        return false;
    club.LastChange = std::min(club.LastChange, now);
    club.LastTick = std::min(club.LastTick, now);
    if (club.LastDay > now / kDay) {
        // Today then counts as begun, and BeginDay does nothing before tomorrow. The month of the
        // calendar must follow the day.
        club.LastDay = now / kDay;
        club.User->RewardCalendar->Month = engine::ToUtc(now * 1000).Month;
    }
    // Only times that should lie in the past are pulled back to now; the end of something still
    // running may rightly lie ahead.
    app::ForEachStoredTime(*club.User, [&](core::EpochTime& time, app::Tense tense) {
        if (tense == app::Tense::Past && time > present)
            time = present;
    });
    return true;
}

// To be asked before BeginDay, which sets LastDay to today and so brings this to 0. With a last
// day of 20000 and today 20003 it is 3.
int64_t DaysSinceLastVisit(const Club& club)
{
    return club.LastDay == 0 ? 0 : core::EpochTime::NOW().ToLong() / kDay - club.LastDay;
}

// Returns false if today has already begun, so it may be called at every visit. It also does so
// while LastDay lies ahead of the clock.
bool BeginDay(Club& club)
{
    const int64_t today = core::EpochTime::NOW().ToLong() / kDay;
    if (today <= club.LastDay)
        return false;
    const engine::CalendarTime date = engine::ToUtc(today * kDay * 1000);
    // Must be read before LastDay is overwritten, or both dates would be the same.
    const engine::CalendarTime last = engine::ToUtc(club.LastDay * kDay * 1000);
    club.LastDay = today;

    app::VORewardCalendarData& calendar = *club.User->RewardCalendar;
    const bool isSameMonth = date.Year == last.Year && date.Month == last.Month;
    // Counts the days with a visit in this month, and gaps do not reset it: visits on the 3rd and
    // the 7th make 2. Another month, or the same month of another year, starts again at 1, as does
    // the first visit of a new club.
    calendar.LoginDays = isSameMonth ? calendar.LoginDays + 1 : 1;
    calendar.Month = date.Month;
    calendar.RewardCollectible = true;

    park::CountNewDay(club, club.User->Statistics);
    BookSponsorPayment(club);
    OfferDailyTasks(club);
    return true;
}

}
