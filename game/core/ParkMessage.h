#pragma once

#include "core/MessageBus.h"
#include "engine/base/Ref.h"
#include "model/park/VOPark.h"

namespace core {

// The grounds stand, in the frame after the server's reply.
struct ParkMessage : MessageBase {
    engine::Ref<park::VOPark> Park;
};

}
