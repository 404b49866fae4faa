#include "app/GetUserResponse.h"

#include "engine/base/Table.h"

namespace app {

const engine::Table GetUserResponse::kTable = engine::Describe<GetUserResponse>("GetUserResponse",
    {
        {"_id", &GetUserResponse::Id},
        {"Role", &GetUserResponse::Role},
        {"server_time", &GetUserResponse::ServerTime},
        {"login", &GetUserResponse::Username},
        {"Balance", &GetUserResponse::Balance},
        {"Statistics", &GetUserResponse::Statistics},
        {"current_xp", &GetUserResponse::CurrentXp},
        {"current_level", &GetUserResponse::CurrentLevel},
        {"task_limit", &GetUserResponse::TaskLimit},
        {"friend_buff_active_time", &GetUserResponse::FriendBuffActiveTime},
        {"max_friends", &GetUserResponse::MaxFriendSlots},
        {"known_tips", &GetUserResponse::KnownTips},
        {"random_seed", &GetUserResponse::RandomSeed},
        {"tutorial_finished", &GetUserResponse::TutorialFinished},
        {"dialogues_finished", &GetUserResponse::FinishedDialogues},
        {"cutscenes_finished", &GetUserResponse::FinishedCutscenes},
        {"support_id", &GetUserResponse::SupportId},
        {"vel_level", &GetUserResponse::VelLevel},
        {"payment_id", &GetUserResponse::PaymentId},
        {"executed_triggers", &GetUserResponse::ExecutedTriggers},
        {"unlocked_colours", &GetUserResponse::UnlockedColours},
        {"unlocked_emblem_parts", &GetUserResponse::UnlockedEmblemParts},
        {"unlocked_avatar_parts", &GetUserResponse::UnlockedAvatarParts},
        {"player_limit", &GetUserResponse::PlayerLimit},
    });

}
