#include "app/UserNameChange.h"

#include "app/Settings.h"

namespace app {

SetLoginPasswordCommand::SetLoginPasswordCommand(engine::Ref<GetUserResponse> user, std::string name)
    : AbstractCommand(BatchType::Instant)
    , _user(std::move(user))
    , _name(std::move(name))
{
}

void SetLoginPasswordCommand::ExecuteCommand()
{
    _user->Username = _name;
    _user->Settings->AllowFriendRequests = true;
    _user->Settings->UsernameValidated = true;
    ServiceOf<core::IMessageBus>()->Publish(UserNameChangedMessage{this, {_name, true}});
}

void SetLoginPasswordCommand::AddTransferData(net::TransferData& data)
{
    data.Add("login", _name);
    data.Add("password", "");
}

}
