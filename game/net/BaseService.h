#pragma once

#include "net/RemoteServices.h"

#include <memory>
#include <string>

namespace net {

// One of the server's services. A subclass has a ZeJsonCall for each of its methods:
//     struct UserService : BaseService {
//         explicit UserService(core::Service<IRemoteServices> remoting) : BaseService(remoting, "user") { }
//         ZeJsonCall<engine::Ref<app::GetUserResponse>> getUser{*this, "getUser"};
//     };
//     userService->getUser.Send(secret, version);
class BaseService : public core::IService {
public:
    BaseService(core::Service<IRemoteServices> remoting, std::string name)
        : RemoteServices(remoting)
        , Name(std::move(name))
    {
    }

    const core::Service<IRemoteServices> RemoteServices;
    const std::string Name;
};

// The factory of all of them: services.RegisterSingleton(net::MakeService<UserService>).
template <class T>
std::unique_ptr<T> MakeService(core::Service<IRemoteServices> remoting)
{
    return std::make_unique<T>(remoting);
}

}
