#include "model/club/VOGameTeam.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOGameTeam::kTable = engine::Describe<VOGameTeam>("VOGameTeam",
    {
        {"user_id", &VOGameTeam::UserId},
        {"username", &VOGameTeam::UserName},
        {"level", &VOGameTeam::Level},
        {"xp", &VOGameTeam::Xp},
        {"formation", &VOGameTeam::Formation},
        {"team_avatar", &VOGameTeam::TeamAvatar},
        {"emblem", &VOGameTeam::Emblem},
        {"Players", &VOGameTeam::Players},
    });

}
