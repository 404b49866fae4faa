#pragma once

#include "engine/base/Ref.h"
#include "model/app/ClientLoginData.h"
#include "model/app/GetUserResponse.h"
#include "net/ZeJsonCall.h"

#include <memory>
#include <vector>

namespace app {

// The server's service "user".
struct UserService : net::BaseService {
    explicit UserService(core::Service<net::IRemoteServices> remoting)
        : BaseService(remoting, "user")
    {
    }

    net::ZeJsonCall<bool> deleteUser{
        *this, "deleteUser", net::Logged::WithoutParameters}; // device identifier
    // Device identifier, ClientLoginData.
    net::ZeJsonCall<ValidateLoginResponse> loginAction{*this, "loginAction", net::Logged::WithoutParameters};
    net::ZeJsonCall<engine::Ref<GetUserResponse>> getUser{*this, "getUser"};
    // Name, password, name again, ClientLoginData.
    net::ZeJsonCall<ValidateLoginResponse> validateLogin{
        *this, "validateLogin", net::Logged::WithoutParameters};
    net::ZeJsonCall<bool> validateVersion{*this, "validateVersion"}; // hash, an empty text, platform
    net::ZeJsonCall<std::vector<VOUserData>> getAllUsers{*this, "getAllUsers"};
};

}
