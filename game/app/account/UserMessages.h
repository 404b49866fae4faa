#pragma once

#include "core/MessageBus.h"
#include "engine/base/Ref.h"
#include "model/app/GetUserResponse.h"

namespace app {

// The player's record has arrived: each service takes its part of it.
struct UserDataReceivedMessage : core::MessageBase {
    engine::Ref<GetUserResponse> UserData;
};

}
