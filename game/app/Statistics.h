#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace app {

// The counters of a new record are in place.
struct StatisticsReceivedMessage : core::MessageBase { };

struct StatisticChangedMessage : core::MessageBase {
    std::string Stat;
    float NewValue;
    float OldValue;
};

// What the player has done, counted. The server counts the same from the commands and is told nothing.
class IStatistics : public core::IService {
public:
    virtual float GetStatValue(const std::string& name) const = 0; // 0 when there is none
    virtual void IncrementStat(const std::string& name, float amount) = 0;
    virtual void SetStat(const std::string& name, float value) = 0;
    virtual const std::map<std::string, float>& Stats() const = 0;
};

std::unique_ptr<IStatistics> MakeStatistics(core::Service<core::IMessageBus>);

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
    static constexpr const char* TYPE_BUILT = "_built";
    static constexpr const char* TYPE_ENCLOSURE_EXTENSIONS_USED = "enclosure_extensions_used";
    static constexpr const char* TYPE_PARK_EXTENDED = "park_extended";
    static constexpr const char* TYPE_FRIENDS_HELPED = "friends_helped";
    static constexpr const char* TYPE_BOOSTER_OPENED = "booster_opened";
    static constexpr const char* TYPE_ANIMALS_BRED = "_bred";
    static constexpr const char* TYPE_TOTAL_ANIMALS_BRED = "animals_bred";
    static constexpr const char* TYPE_ANIMAL_BREEDING_BONUS = "_breeding_bonus";
    static constexpr const char* TYPE_FINISHED = "_finished";
    static constexpr const char* TYPE_MINIGAME_FINISHED = "_minigame_finished";
    static constexpr const char* TYPE_WASTE_COLLECTED = "waste_collected";
    static constexpr const char* TYPE_PLANTS_WATERED = "plants_watered";
    static constexpr const char* TYPE_DAYS_PLAYED = "days_played";
    static constexpr const char* TYPE_ALL_EMPLOYEES_DAYS_HIRED = "all_employees_days_hired";
    static constexpr const char* TYPE_ANIMALS_FREED = "_freed";
    static constexpr const char* TYPE_ANIMALS_FREED_ADULT = "_freed_adult";
    static constexpr const char* TYPE_ANIMALS_FREED_BABY = "_freed_baby";
    static constexpr const char* TYPE_PRODUCTS_SOLD = "_sold";
    static constexpr const char* TYPE_COLLECT = "_collected";
    static constexpr const char* TYPE_CONVERTED = "_converted";
    static constexpr const char* TYPE_UPGRADABLE_TYPE = "_type_upgraded";
    static constexpr const char* TYPE_UPGRADE = "_upgraded";
    static constexpr const char* TYPE_UPGRADES_STARTED = "upgrades_started";
    static constexpr const char* TYPE_UNLOCKED = "_unlocked";
    static constexpr const char* TYPE_HARVEST_MATERIAL_SUPPLIER = "_material_supplier_harvested";
    static constexpr const char* TYPE_FISH_CATCHED = "_fish_catched";
    static constexpr const char* TYPE_CONTAINER_OPENED = "_container_opened";
    static constexpr const char* TYPE_CONTAINER_WITHOUT_KEY_OPENED = "containers_opened_no_key";
    static constexpr const char* TYPE_CONTAINER_WITH_KEY_OPENED = "containers_opened_key";
    static constexpr const char* TYPE_PROVIDER_TASKS_FINISHED = "_tasks_finished";
    static constexpr const char* TYPE_STATISTIC_SOCIAL_SCREENSHOTS = "social_screenshots";
    static constexpr const char* TYPE_MAX_INHABITANTS_IN_PARK = "max_inhabitants_in_park";
    static constexpr const char* TYPE_PATTERN_CATEGORY_UNLOCKED = "pattern_category_unlocked_"; // and a name

    static std::string getProductConvertedField(const std::string& productId)
    {
        return productId + TYPE_CONVERTED;
    }
    static std::string getProductCollectedField(const std::string& productId, std::string_view parkType);
    static std::string getCategoryCollectedField(std::string_view category);
};

}
