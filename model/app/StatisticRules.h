#pragma once

#include "model/Club.h"

#include <string>
#include <string_view>

// What the player has done, counted by the changes themselves, so that game and server count the same.
namespace app {

struct StatisticChangedMessage : core::MessageBase {
    std::string Stat;
    float NewValue;
    float OldValue;
};

float GetStatValue(const model::Club& club, const std::string& name); // Returns 0 when nothing was counted.
void IncrementStat(model::Club& club, const std::string& name, float amount = 1);
void SetStat(model::Club& club, const std::string& name, float value);

// Names of counters, and endings for them, which begin with "_".
struct StatisticTypes {
    static constexpr const char* UNKNOWN = "unknown";
    static constexpr const char* TYPE_PLAYER_LEVEL_UP = "player_level_up";
    static constexpr const char* TYPE_GOALS_SCORED = "goals_scored";
    static constexpr const char* TYPE_EMBLEM_CHANGED = "emblem_changed";
    static constexpr const char* TYPE_TEAM_CHANGED = "team_changed";
    static constexpr const char* TYPE_TEAM_AVATAR_CHANGED = "team_avatar_changed";
    static constexpr const char* TYPE_MATCHES_WON = "matches_won";
    static constexpr const char* TYPE_SINGLE_MATCH = "_single_match";
    static constexpr const char* TYPE_STREAK = "_streak";
    static constexpr const char* TYPE_LEAGUE_POINTS_GAINED = "league_points_gained";
    static constexpr const char* TYPE_USED = "_used";
    static constexpr const char* TYPE_GAINED = "_gained";
    static constexpr const char* TYPE_OFFLINE_GAMES = "offline_games";
    static constexpr const char* TYPE_OFFLINE_GAMES_FOR_MM = "offline_games_for_mm";
    static constexpr const char* TYPE_DAILY = "_daily";
    static constexpr const char* TYPE_FRIENDS_HELPED = "friends_helped";
    static constexpr const char* TYPE_BOOSTER_OPENED = "booster_opened";
    static constexpr const char* TYPE_FINISHED = "_finished";
    static constexpr const char* TYPE_DAYS_PLAYED = "days_played";
    static constexpr const char* TYPE_ALL_EMPLOYEES_DAYS_HIRED = "all_employees_days_hired";
    static constexpr const char* TYPE_PRODUCTS_SOLD = "_sold";
    static constexpr const char* TYPE_COLLECT = "_collected";
    static constexpr const char* TYPE_CONVERTED = "_converted";
    static constexpr const char* TYPE_UNLOCKED = "_unlocked";
    static constexpr const char* TYPE_PROVIDER_TASKS_FINISHED = "_tasks_finished";

    static std::string getProductConvertedField(const std::string& productId)
    {
        return productId + TYPE_CONVERTED;
    }
    static std::string getProductCollectedField(const std::string& productId, std::string_view parkType);
    static std::string getCategoryCollectedField(std::string_view category);
};

}
