#include "app/account/UserManager.h"

#include "app/account/UserMessages.h"
#include "app/account/UserNameChange.h"
#include "core/DateUtils.h"
#include "core/ErrorLogger.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "core/TerminateGameMessage.h"
#include "engine/base/Settings.h"
#include "engine/text/TextBlock.h"
#include "feedback/popups/PopupMessages.h"
#include "model/app/AccountChanges.h"
#include "model/app/Settings.h"
#include "net/Changes.h"
#include "ui/BaseWindow.h"

namespace app {
namespace {

// It answers the player, so it comes before what waits already.
struct NameChangedNotificationData : feedback::StandardNotificationData {
    feedback::PopupPriority Priority() const override { return feedback::PopupPriority::PRIORITY_HIGH; }
};

class UserManager final : public IUserManager, public core::InitializableService {
public:
    UserManager(core::Service<UserService> userService, core::Service<core::IMessageBus> bus,
        core::Service<ILoginManager> loginManager)
        : _userService(userService)
        , _bus(bus)
        , _loginManager(loginManager)
    {
        _tokens.push_back(_userService->getUser.OnComplete.Subscribe(
            [this](const engine::Ref<GetUserResponse>& user) { OnUserReceived(user); }));
        _tokens.push_back(_userService->getUser.OnError.Subscribe(core::WebLogger::Log));
        _tokens.push_back(_userService->deleteUser.OnComplete.Subscribe(
            [this](bool isDeleted) { OnUserDeleted(isDeleted); }));
        _tokens.push_back(_userService->deleteUser.OnError.Subscribe(core::WebLogger::Log));
        _tokens.push_back(
            _userService->getAllUsers.OnComplete.Subscribe([this](const std::vector<VOUserData>& users) {
                _bus->Publish(AllUsersReceivedMessage{this, users});
            }));
    }

    int PriorityNum() const override { return 1; }

    engine::Ref<IUser> User() const override { return _user; }
    void DeleteUser() override { _userService->deleteUser.Send(_loginManager->DeviceUUID()); }
    void GetAllUsers() override { _userService->getAllUsers.Send(); }

    void EditUserName(Abort allowAbort, std::function<void()> onClosed) override
    {
        const auto data = engine::MakeRef<ChangeUserNameNotificationData>();
        data->Title = core::Loca::Get("popup_change_name_title");
        data->Content = core::Loca::Get("popup_change_user_name_description");
        data->Icon = "icon_club";
        data->MayUseCloseButton = data->AllowAbort = allowAbort == Abort::Allowed;
        if (onClosed)
            data->OnClose = [onClosed](auto&) { onClosed(); };
        _bus->Publish(feedback::ShowPopupMessage(this, {"ChangeUserNameNotification", {}, data}));
    }

    void EnsureName(ui::BaseWindow& window) override
    {
        if (_user->Settings->UsernameValidated)
            return;
        EditUserName(Abort::Allowed, [this, asking = engine::Handle(&window)] {
            if (asking && !_user->Settings->UsernameValidated)
                asking->OnCloseClicked();
        });
    }

    void ChangeUserName(const std::string& name) override
    {
        if (NameFrom(name).empty())
            return;
        const auto done = [this, kept = NameFrom(name)](auto&) {
            const auto data = engine::MakeRef<NameChangedNotificationData>();
            data->Title = core::Loca::Get("popup_name_changed_successful_title");
            data->Content = core::Loca::Get(
                "popup_name_changed_successful_content", {{"name", engine::WithoutMarkup(kept)}});
            data->Icon = "icon_club";
            _bus->Publish(feedback::ShowPopupMessage(
                this, {"StandardNotification", {{core::Loca::Get("alert_button_ok")}}, data}));
        };
        const auto refused = [this, former = _user->Username, settings = *_user->Settings](
                                 auto&) { TakeBackName(former, settings); };
        _changes->Make(SetLoginPasswordCommand{.Login = name}, net::IChanges::Send::Now, done, refused);
    }

private:
    void InitializeSelf() override { _userService->getUser.Send(); }

    void OnUserReceived(const engine::Ref<GetUserResponse>& user)
    {
        _user = user;
        if (!_user->Settings)
            _user->Settings = engine::MakeRef<Settings>();
        core::DateUtils::TakeOverServerTime(_user->ServerTime);
        if (_user->CurrentLevel == 1 && _user->CurrentXp == 0)
            ForgetFormerPlayer();
        _bus->Publish(UserDataReceivedMessage{this, _user});
        IsInitializedSelf = true;
    }

    // Whoever hears of it may ask for another name, so the player is told first.
    void TakeBackName(const std::string& former, const Settings& settings)
    {
        _bus->Publish(feedback::ShowErrorMessage(this, core::Loca::Get("popup_name_change_refused")));
        _changes->Adopt([&](model::Club& club) {
            const char* const state = club.User->Username == former
                ? ChangeUserNameResponse::CHANGE_NAME_STATE_SAME_NAME
                : ChangeUserNameResponse::CHANGE_NAME_STATE_USER_EXISTS;
            club.User->Username = former;
            club.User->Settings->UsernameValidated = settings.UsernameValidated;
            club.User->Settings->AllowFriendRequests = settings.AllowFriendRequests;
            club.Tell(UserNameChangedMessage{&club, {former, false, state}});
        });
    }

    // A new player starts without the marks of the one before him. The volumes stay, because the settings
    // manager stores them again.
    void ForgetFormerPlayer()
    {
        engine::Settings& stored = engine::Settings::Stored();
        stored.DeleteAll();
        stored.SetText(PLAYER_PREFS_PLAYED_BEFORE, "True");
        _bus->Publish(FormerClubGoneMessage{this});
    }

    void OnUserDeleted(bool isDeleted)
    {
        if (!isDeleted) {
            _bus->Publish(feedback::ShowErrorMessage(this, core::Loca::Get("error_main_global_error_text")));
            return;
        }
        _bus->Publish(FormerClubGoneMessage{this});
        _bus->Publish(core::TerminateGameMessage{this, core::TerminateError::ClubDeleted});
    }

    core::Service<UserService> _userService;
    core::Service<core::IMessageBus> _bus;
    core::Service<ILoginManager> _loginManager;
    core::EnsuredService<net::IChanges> _changes;
    engine::Ref<GetUserResponse> _user;
    std::vector<engine::Subscription> _tokens;
};

}

std::unique_ptr<IUserManager> MakeUserManager(core::Service<UserService> userService,
    core::Service<core::IMessageBus> bus, core::Service<ILoginManager> loginManager)
{
    return std::make_unique<UserManager>(userService, bus, loginManager);
}

}
