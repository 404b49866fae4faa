#include "app/UserService.h"

namespace app {

std::unique_ptr<UserService> MakeUserService(core::Service<net::IRemoteServices> remoting)
{
    return std::make_unique<UserService>(remoting);
}

}
