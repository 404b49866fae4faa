#pragma once

#include "app/GetUserResponse.h"
#include "core/MessageBus.h"
#include "engine/base/Ref.h"
#include "feedback/NotificationData.h"
#include "net/AbstractCommand.h"

#include <string>

namespace app {

struct ChangeUserNameResponse {
    std::string Username;
    bool Success = false;
    std::string State;

    static constexpr const char* CHANGE_NAME_STATE_USER_EXISTS = "user_exists";
    static constexpr const char* CHANGE_NAME_STATE_SAME_NAME = "same_name";
};

struct UserNameChangedMessage : core::MessageBase {
    ChangeUserNameResponse Response;
};

// Of the popup that asks for the name.
struct ChangeUserNameNotificationData : feedback::StandardNotificationData {
    bool AllowAbort = false;
};

// The player takes another name.
class SetLoginPasswordCommand final : public net::AbstractCommand {
public:
    SetLoginPasswordCommand(engine::Ref<GetUserResponse> user, std::string name);

    std::string CommandName() const override { return "setLoginPassword"; }

private:
    void ExecuteCommand() override;
    void AddTransferData(net::TransferData& data) override;

    engine::Ref<GetUserResponse> _user;
    std::string _name;
};

}
