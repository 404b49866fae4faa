#pragma once

#include "engine/base/Values.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Declared only, because every change includes this file. Include the record that you read.
namespace app {
struct VOLevelTemplate;
}
namespace boosters {
struct VOBoosterTemplate;
}
namespace club {
struct GetAvatarTemplatesResponse;
struct VOPlayerLevelTemplate;
struct VOPlayerNames;
}
namespace comeback {
struct GetLoginRewardTemplatesResponse;
struct GetRewardCalendarTemplatesResponse;
}
namespace economy {
struct GetPaymentPrototypesResponse;
struct VOBuyOption;
struct VOSpecialOfferTemplate;
}
namespace guidance {
struct GetDialoguesResponse;
struct VOTip;
}
namespace park {
struct GetGamePrototypesResponse;
struct VOEmployeeTemplate;
struct VOIncomeUpgradeTemplate;
}
namespace match_flow {
struct VOGameTemplate;
}
namespace products {
struct GetProductsResponse;
}
namespace tasks {
struct GetAchievementsResponse;
struct GetTaskDataResponse;
}
namespace triggers {
struct VOTrigger;
}

namespace model {

// What all clubs share and nobody changes, as the data folder has it. The server reads it when it starts, the
// game before its services start. The keys of its table name the sets: "products.getProducts".
struct Templates {
    std::map<std::string, float> Constants;
    std::vector<engine::Ref<app::VOLevelTemplate>> Levels;
    engine::Ref<products::GetProductsResponse> Products;
    std::vector<engine::Ref<economy::VOBuyOption>> BuyOptions;
    engine::Ref<economy::GetPaymentPrototypesResponse> Payments;
    std::vector<engine::Ref<economy::VOSpecialOfferTemplate>> SpecialOffers;
    std::vector<engine::Ref<boosters::VOBoosterTemplate>> Boosters;
    engine::Ref<club::GetAvatarTemplatesResponse> Avatars;
    std::vector<engine::Ref<club::VOPlayerLevelTemplate>> PlayerLevels;
    engine::Ref<club::VOPlayerNames> PlayerNames;
    engine::Ref<comeback::GetRewardCalendarTemplatesResponse> RewardCalendar;
    engine::Ref<comeback::GetLoginRewardTemplatesResponse> LoginRewards;
    engine::Ref<guidance::GetDialoguesResponse> Dialogues;
    std::vector<engine::Ref<guidance::VOTip>> Tips;
    engine::Ref<park::GetGamePrototypesResponse> Prototypes;
    std::vector<engine::Ref<park::VOEmployeeTemplate>> Employees;
    std::vector<engine::Ref<park::VOIncomeUpgradeTemplate>> IncomeUpgrades;
    std::vector<engine::Ref<match_flow::VOGameTemplate>> Games;
    std::vector<engine::Ref<triggers::VOTrigger>> Triggers;
    engine::Ref<tasks::GetTaskDataResponse> Tasks;
    engine::Ref<tasks::GetAchievementsResponse> Achievements;

    float Constant(std::string_view name) const; // Throws when there is none of this name.

    static const engine::Table kTable;
};

}
