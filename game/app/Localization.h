#pragma once

#include "app/account/UserManager.h"
#include "core/Localization.h"
#include "core/MessageBus.h"
#include "net/UtilService.h"
#include "resources/DBCache.h"

#include <memory>

namespace app {

// All texts are there.
struct LocaLoadedMessage : core::MessageBase { };

std::unique_ptr<core::ILocalization> MakeLocalization(core::Service<core::IMessageBus>,
    core::Service<net::UtilService>, core::Service<IUserManager>, core::Service<resources::DBCache>);

}
