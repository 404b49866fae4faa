#pragma once

#include "app/GetUserResponse.h"
#include "core/MessageBus.h"
#include "engine/base/Ref.h"

namespace app {

// The player's record has arrived: each service takes its part of it.
struct UserDataReceivedMessage : core::MessageBase {
    engine::Ref<GetUserResponse> UserData;
};

}
