#include "app/account/LoginManager.h"

#include "app/LanguageHelper.h"
#include "core/ApplicationMessages.h"
#include "core/DateUtils.h"
#include "core/ErrorLogger.h"
#include "core/Localization.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "feedback/popups/PopupMessages.h"
#include "model/core/EncodingUtils.h"

namespace app {
namespace {

// Result and reason, parted by "/". What is no number is a failure without a name.
int ReadResult(const std::string& auth)
{
    int code = 0;
    const bool isNumber =
        engine::ReadText(*engine::ValueTypeOf<int>(), engine::Split(auth, '/').front(), &code);
    return isNumber ? code : LoginResult::FAILURE_UNCATEGORIZED;
}

const char* FailureKey(int code)
{
    switch (code) {
    case LoginResult::FAILURE:
        return "login_result_failure";
    case LoginResult::FAILURE_IDENTITY_NOT_FOUND:
        return "login_result_failure_identity_not_found";
    case LoginResult::FAILURE_IDENTITY_AMBIGUOUS:
        return "login_result_failure_identity_ambigious";
    case LoginResult::FAILURE_CREDENTIAL_INVALID:
        return "login_result_failure_credential_invalid";
    case LoginResult::FAILURE_NO_NEW_CLUBS:
        return "login_result_no_new_clubs";
    case LoginResult::FAILURE_DAMAGED_CLUB:
        return "login_result_damaged_club";
    }
    return "login_result_no_playable_role";
}

class LoginManager final : public ILoginManager {
public:
    LoginManager(core::Service<core::IMessageBus> bus, core::Service<UserService> userService)
        : _messageBus(bus)
        , _userService(userService)
        , _clientLoginData{LanguageHelper::GetSystemLanguageCode(), std::string(kGameVersion),
              engine::Device::Platform(), engine::Device::Model(), engine::Device::OperatingSystem()}
    {
        const auto answered = [this](const ValidateLoginResponse& response) { OnLoginReply(response); };
        _tokens.push_back(_userService->loginAction.OnComplete.Subscribe(answered));
        _tokens.push_back(_userService->validateLogin.OnComplete.Subscribe(answered));
        _tokens.push_back(_userService->validateVersion.OnComplete.Subscribe([this](bool isValid) {
            _messageBus->Publish(GameVersionValidatedMessage{this, isValid});
        }));
        _tokens.push_back(_userService->loginAction.OnError.Subscribe(core::WebLogger::Log));
        _tokens.push_back(_userService->validateLogin.OnError.Subscribe(core::WebLogger::Log));
        _tokens.push_back(_userService->validateVersion.OnError.Subscribe(core::WebLogger::Log));
    }

    void ValidateVersion(const std::string& version) override
    {
        const std::string& platform = _clientLoginData.Platform;
        _userService->validateVersion.Send(GameVersionHash(version, platform), "", platform);
    }

    const std::string& DeviceUUID() const override { return _deviceIdentifier; }

    void Login(const std::optional<LoginData>& loginData) override
    {
        if (loginData || !_loginData)
            Choose(loginData);
        if (_loginData->IsVendorLogin)
            _userService->loginAction.Send(
                _loginData->Identifier.value_or(_deviceIdentifier), _clientLoginData);
        else
            _userService->validateLogin.Send(
                _loginData->Name, _loginData->Password, _loginData->Name, _clientLoginData);
    }

    void ReLogin() override
    {
        if (_loginData)
            Login({});
    }

    std::string GetPreloadedLoca(const std::string& key) const override
    {
        const auto found = _preloadedLoca.find(key);
        return found == _preloadedLoca.end() ? key : found->second;
    }

private:
    void Choose(const std::optional<LoginData>& loginData)
    {
        _loginData = loginData.value_or(LoginData::DEFAULT_LOGIN);
        const std::string playedBefore = engine::Settings::Stored().GetText(PLAYER_PREFS_PLAYED_BEFORE);
        if (!loginData && !engine::EqualsIgnoringCase(engine::Trim(playedBefore), "true"))
            _clientLoginData.Logintype = LoginType::freshinstall;
    }

    void OnLoginReply(const ValidateLoginResponse& response)
    {
        core::DateUtils::TakeOverServerTime(response.ServerTime);
        _preloadedLoca = response.PreLoginLoca;
        const int code = ReadResult(response.Auth);
        if (code == LoginResult::SUCCESS)
            Succeed();
        else if (code == LoginResult::SUCCESS_AFTER_REINSTALL)
            AskWhichGame();
        else
            ShowFailure(code, response.Auth);
    }

    void Succeed()
    {
        _clientLoginData.Logintype = LoginType::standard;
        engine::Settings::Stored().SetText(PLAYER_PREFS_PLAYED_BEFORE, "True");
        _messageBus->Publish(UserLoggedInMessage{this, *_loginData});
    }

    // This player has a club already: from before the game was installed again.
    void AskWhichGame()
    {
        const feedback::NotificationButton goOn{
            GetPreloadedLoca("btn_continue_game"), [this](auto&) { Succeed(); }};
        const feedback::NotificationButton begin{GetPreloadedLoca("btn_start_new_game"), [this](auto&) {
                                                     _clientLoginData.Logintype = LoginType::forcenew;
                                                     Login({});
                                                 }};
        ShowPopup("popup_user_found_on_login_title", GetPreloadedLoca("popup_user_found_on_login_content"),
            {goOn, begin});
    }

    void ShowFailure(int code, const std::string& auth)
    {
        const std::vector<std::string_view> parts = engine::Split(auth, '/');
        std::string text = GetPreloadedLoca(FailureKey(code));
        if (parts.size() == 2 && parts[1] == "insult")
            text += GetPreloadedLoca("login_failed_reason_insult");
        engine::Log(engine::LogKind::Warning, "the login was refused: " + auth);
        ShowPopup("general_error", text,
            {{core::Loca::GetAlways("alert_button_try_again"), [this](auto&) { Login({}); }},
                {core::Loca::GetAlways("alert_button_quit"),
                    [this](auto&) { _messageBus->Publish(core::QuitGameMessage{this}); }}});
    }

    void ShowPopup(const std::string& title, const std::string& content,
        const std::vector<feedback::NotificationButton>& buttons)
    {
        const auto data = engine::MakeRef<feedback::StandardNotificationData>();
        data->Title = GetPreloadedLoca(title);
        data->Content = content;
        data->Icon = "icon_error";
        data->AdditionalFlags = feedback::PopupFlag::LoadingScreen;
        data->MayUseCloseButton = false; // nothing lies behind it but the loading screen
        _messageBus->Publish(feedback::ShowPopupMessage(this, {"StandardNotification", buttons, data}));
    }

    core::Service<core::IMessageBus> _messageBus;
    core::Service<UserService> _userService;
    std::optional<LoginData> _loginData; // once chosen
    ClientLoginData _clientLoginData;
    std::string _deviceIdentifier = core::EncodingUtils::GetUniqueDeviceIdentifier();
    std::map<std::string, std::string> _preloadedLoca;
    std::vector<engine::Subscription> _tokens;
};

}

const LoginData LoginData::DEFAULT_LOGIN{"Mit Gerät einloggen", "", true};

std::unique_ptr<ILoginManager> MakeLoginManager(
    core::Service<core::IMessageBus> bus, core::Service<UserService> userService)
{
    return std::make_unique<LoginManager>(bus, userService);
}

}
