#pragma once

#include "core/MessageBus.h"
#include "engine/base/Ref.h"
#include "model/app/GetUserResponse.h"

namespace app {

// The player's record has arrived: each service takes its part of it.
struct UserDataReceivedMessage : core::MessageBase {
    engine::Ref<GetUserResponse> UserData;
};

// The club was deleted, or a new one begins: what this device keeps of the former one is to go.
struct FormerClubGoneMessage : core::MessageBase { };

}
