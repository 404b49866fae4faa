#include "model/Templates.h"

#include "engine/base/Errors.h"
#include "engine/base/Table.h"
#include "model/club/AvatarRules.h"

namespace model {

const engine::Table Templates::kTable = engine::Describe<Templates>("Templates",
    {
        {"util.getGameConstantsTable", &Templates::Constants},
        {"players.getAvatarTemplates", &Templates::Avatars},
    });

float Templates::Constant(std::string_view name) const
{
    const auto found = Constants.find(std::string(name));
    if (found == Constants.end())
        throw engine::Error("Game Constant '" + std::string(name) + "' not found");
    return found->second;
}

}
