#pragma once

#include "app/account/LoginManager.h"
#include "app/account/UserService.h"
#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/base/Ref.h"
#include "model/app/GetUserResponse.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace ui {
class BaseWindow;
}

namespace app {

using IUser = GetUserResponse; // what screens and services call it

struct AllUsersReceivedMessage : core::MessageBase {
    std::vector<VOUserData> Users;
};

struct TutorialFinishedMessage : core::MessageBase { };

// Fetches the player's record, keeps it and changes his account.
class IUserManager : public core::IService {
public:
    virtual void DeleteUser() = 0;
    virtual engine::Ref<IUser> User() const = 0; // empty until it is there
    virtual void GetAllUsers() = 0;
    enum class Abort { Allowed, Refused };
    // Asks for the name. `onClosed` comes after every answer.
    virtual void EditUserName(Abort allowAbort, std::function<void()> onClosed = {}) = 0;
    // Asks for the name if the player has not chosen one yet. The window needs it, and closes without one.
    virtual void EnsureName(ui::BaseWindow& window) = 0;
    virtual void ChangeUserName(const std::string& name) = 0;
};

std::unique_ptr<IUserManager> MakeUserManager(
    core::Service<UserService>, core::Service<core::IMessageBus>, core::Service<ILoginManager>);

}
