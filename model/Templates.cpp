#include "model/Templates.h"

#include "engine/base/Errors.h"
#include "engine/base/Table.h"
#include "model/app/LevelChanges.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/club/AvatarRules.h"
#include "model/club/VOPlayerLevelTemplate.h"
#include "model/comeback/LoginReward.h"
#include "model/comeback/RewardCalendar.h"
#include "model/economy/OfferChanges.h"
#include "model/economy/PaymentCatalogue.h"
#include "model/guidance/VODialogueTemplate.h"
#include "model/guidance/VOTip.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/park/IncomeRules.h"
#include "model/park/VOEmployeeTemplate.h"
#include "model/park/VOParkObject.h"
#include "model/products/VOProductTemplate.h"
#include "model/tasks/VOAchievement.h"
#include "model/tasks/VOTaskTemplate.h"
#include "model/triggers/TriggerRules.h"

namespace model {

const engine::Table Templates::kTable = engine::Describe<Templates>("Templates",
    {
        {"util.getGameConstantsTable", &Templates::Constants},
        {"game.getGameTemplates", &Templates::Games},
        {"user.getLevels", &Templates::Levels},
        {"products.getProducts", &Templates::Products},
        {"Payment.getBuyOptions", &Templates::BuyOptions},
        {"Payment.getPaymentPrototypes", &Templates::Payments},
        {"payment.getSpecialOffers", &Templates::SpecialOffers},
        {"booster.getBoosterTemplates", &Templates::Boosters},
        {"players.getAvatarTemplates", &Templates::Avatars},
        {"players.getLevels", &Templates::PlayerLevels},
        {"players.getNames", &Templates::PlayerNames},
        {"user.getCalendarRewardTemplates", &Templates::RewardCalendar},
        {"user.getLoginRewardTemplates", &Templates::LoginRewards},
        {"dialogues.getDialogues", &Templates::Dialogues},
        {"user.getTips", &Templates::Tips},
        {"park.getGamePrototypes", &Templates::Prototypes},
        {"employee.getEmployeeTemplates", &Templates::Employees},
        {"triggers.getTriggers", &Templates::Triggers},
        {"tasks.getTaskData", &Templates::Tasks},
        {"achievements.getAchievements", &Templates::Achievements},
        {"user.getIncomeUpgrades", &Templates::IncomeUpgrades},
    });

float Templates::Constant(std::string_view name) const
{
    const auto found = Constants.find(std::string(name));
    if (found == Constants.end())
        throw engine::Error("Game Constant '" + std::string(name) + "' not found");
    return found->second;
}

}
