#include "app/account/UserManager.h"
#include "app/settings/AccountNotifications.h"
#include "app/settings/PublisherPages.h"
#include "app/settings/SettingsManager.h"
#include "core/Localization.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/Slider.h"
#include "engine/input/Device.h"
#include "feedback/sound/Sounds.h"
#include "model/app/ClientLoginData.h"
#include "net/ServerRegion.h"
#include "ui/Destinations.h"
#include "ui/Pieces.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace app {
namespace {

using core::Loca;

// The menu that the five windows about the game itself share.
class SettingsWindowBase final : public ui::ViewModelBehavior {
public:
    void OpenInfoWindow() { Open("InfoWindow"); }
    void OpenSoundsWindow() { Open("SettingsWindow"); }
    void OpenNotificationsWindow() { Open("NotificationsWindow"); }
    void OpenCreditsWindow() { Open("CreditsWindow"); }
    void OpenSystemlogWindow() { Open("SystemlogWindow"); }

    static const engine::Table kTable;

private:
    void OnAwake() override { _here->FindChild("Here")->SetActive(true); }

    // To the player the five are one screen: nothing fades, and the mark of the keys stays in the menu.
    void Open(const std::string& window)
    {
        if (GetObject().GetAbove<ui::BaseWindow>()->WindowType() == window)
            return;
        ui::Navigate page{this, window, ui::NavigateAction::Show, ui::kPageMode};
        page.Animate = false;
        _bus->Publish(page);
        const SettingsWindowBase* const next =
            GetObject().GetAbove<engine::Canvas>()->GetObject().GetBelow<SettingsWindowBase>();
        if (next && engine::Pointers::Current().IsKeyboardUsed())
            engine::Pointers::Current().Mark(*next->_here);
    }

    engine::Handle<engine::Object> _here; // the entry of the window that it stands in
};

const engine::Table SettingsWindowBase::kTable = engine::Describe<SettingsWindowBase, ui::ViewModelBehavior>(
    "SettingsWindowBase", {{"Here", &SettingsWindowBase::_here}},
    {
        {"OpenInfoWindow", &SettingsWindowBase::OpenInfoWindow},
        {"OpenSoundsWindow", &SettingsWindowBase::OpenSoundsWindow},
        {"OpenNotificationsWindow", &SettingsWindowBase::OpenNotificationsWindow},
        {"OpenCreditsWindow", &SettingsWindowBase::OpenCreditsWindow},
        {"OpenSystemlogWindow", &SettingsWindowBase::OpenSystemlogWindow},
    });

// Base of the windows that change a copy of the settings and save it when the player leaves them.
class SettingsEditor : public ui::BaseWindow {
public:
    static const engine::Table kTable;

protected:
    void Init() override
    {
        BaseWindow::Init();
        _settings = *_settingsManager->Settings();
        _mustSave = true;
        AddSubscribtionForCleanup(engine::WindowNotices::Current().QuitAsked.Subscribe([this] { Save(); }));
    }

    void DeInit() override
    {
        if (!GetObject().IsActiveSelf()) // Else the whole game is ending around it.
            Save();
        BaseWindow::DeInit();
    }

    core::EnsuredService<ISettingsManager> _settingsManager;
    Settings _settings;
    bool _mustSave = false;

private:
    void Save()
    {
        if (std::exchange(_mustSave, false))
            _settingsManager->SaveSettings(_settings);
    }
};

const engine::Table SettingsEditor::kTable =
    engine::Describe<SettingsEditor, ui::BaseWindow>("SettingsEditor");

// How loud the game is, and the way to delete the club. The sliders run from -80 dB to -1 dB by the
// logarithm.
class SettingsWindow final : public SettingsEditor {
public:
    void OnSoundToggleChanged(bool isOn)
    {
        _settings.SoundEnabled = isOn;
        _settingsManager->FollowSwitches(_settings);
    }

    void OnMusicToggleChanged(bool isOn)
    {
        _settings.MusicEnabled = isOn;
        _settingsManager->FollowSwitches(_settings);
    }

    void OnSoundVolumeChanged(float position)
    {
        _settingsManager->SetSFXVolume(VolumeAt(position));
        _soundText->SetText(PercentAt(position));
        if (!_isFilling)
            feedback::Sounds::PlaySound("button");
    }

    void OnMusicVolumeChanged(float position)
    {
        _settingsManager->SetMusicVolume(VolumeAt(position));
        _musicText->SetText(PercentAt(position));
    }

    void OnRefuseInvitationsChanged(bool isOn) { _settings.AllowFriendRequests = !isOn; }

    void OnDeleteAccount()
    {
        const auto confirmed = [window = engine::Handle(this)](auto&) { window->OnDeleteAccountClosed(); };
        const feedback::NotificationButtons buttons{{Loca::Get("alert_button_delete"), confirmed},
            {Loca::Get("alert_button_cancel"), {}, feedback::NotificationButtonType::Primary}};
        _bus->Publish(feedback::ShowTextMessage(
            this, Loca::Get("popup_delete_user_content"), Loca::Get("popup_delete_user_title"), "", buttons));
    }

    void OnSaveSettings(const engine::Handle<GameSettingsNotification>& popup) { popup->WriteTo(_settings); }

    static const engine::Table kTable;

private:
    static constexpr double kQuietest = -1.9030899869919435;

    static float VolumeAt(float position) { return -std::pow(10.0f, std::abs(position)); }
    static std::string PercentAt(float position)
    {
        return fmt::format("{}%", static_cast<int>((std::abs(position) / kQuietest + 1) * 100));
    }

    static float Place(engine::Slider& slider, float volume)
    {
        slider.SetLimits(static_cast<float>(kQuietest), 0);
        slider.SetValue(-std::log10(std::max(std::abs(volume), 1.0f)));
        return slider.Value();
    }

    void Init() override
    {
        SettingsEditor::Init();
        const float sound = _settingsManager->SFXVolume(), music = _settingsManager->MusicVolume();
        _isFilling = true;
        OnSoundVolumeChanged(Place(*_soundSlider, sound));
        OnMusicVolumeChanged(Place(*_musicSlider, music));
        _isFilling = false;
        _soundToggle->SetOnSilently(_settings.SoundEnabled);
        _musicToggle->SetOnSilently(_settings.MusicEnabled);
        _invitationsToggle->SetOnSilently(!_settings.AllowFriendRequests);
    }

    void OnDeleteAccountClosed()
    {
        _mustSave = false; // There will be no club to save them with.
        _userManager->DeleteUser();
        OnCloseClicked();
    }

    engine::Handle<engine::Slider> _soundSlider, _musicSlider;
    engine::Handle<engine::Label> _soundText, _musicText;
    engine::Handle<engine::Toggle> _soundToggle, _musicToggle, _invitationsToggle;
    core::EnsuredService<IUserManager> _userManager;
    bool _isFilling = false;
};

const engine::Table SettingsWindow::kTable =
    engine::Describe<SettingsWindow, SettingsEditor>("SettingsWindow",
        {
            {"SoundSlider", &SettingsWindow::_soundSlider},
            {"MusicSlider", &SettingsWindow::_musicSlider},
            {"SoundText", &SettingsWindow::_soundText},
            {"MusicText", &SettingsWindow::_musicText},
            {"SoundToggle", &SettingsWindow::_soundToggle},
            {"MusicToggle", &SettingsWindow::_musicToggle},
            {"InvitationsToggle", &SettingsWindow::_invitationsToggle},
        },
        {
            {"OnSoundToggleChanged", &SettingsWindow::OnSoundToggleChanged},
            {"OnMusicToggleChanged", &SettingsWindow::OnMusicToggleChanged},
            {"OnSoundVolumeChanged", &SettingsWindow::OnSoundVolumeChanged},
            {"OnMusicVolumeChanged", &SettingsWindow::OnMusicVolumeChanged},
            {"OnRefuseInvitationsChanged", &SettingsWindow::OnRefuseInvitationsChanged},
            {"OnDeleteAccount", &SettingsWindow::OnDeleteAccount},
            {"OnSaveSettings", &SettingsWindow::OnSaveSettings},
        });

// What the player wants to be reminded of.
class NotificationsWindow final : public SettingsEditor {
public:
    void OnNotificationsValuesChanged()
    {
        _settings.NotificationIncomeFullEnabled = _incomeFull->IsOn();
        _settings.NotificationStaminaFullEnabled = _staminaFull->IsOn();
        _settings.NotificationNewDailyTaskEnabled = _newDailyTask->IsOn();
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        SettingsEditor::Init();
        _incomeFull->SetOnSilently(_settings.NotificationIncomeFullEnabled);
        _staminaFull->SetOnSilently(_settings.NotificationStaminaFullEnabled);
        _newDailyTask->SetOnSilently(_settings.NotificationNewDailyTaskEnabled);
    }

    engine::Handle<engine::Toggle> _incomeFull, _staminaFull, _newDailyTask;
};

const engine::Table NotificationsWindow::kTable =
    engine::Describe<NotificationsWindow, SettingsEditor>("NotificationsWindow",
        {
            {"ToggleNotificationsIncomeFull", &NotificationsWindow::_incomeFull},
            {"ToggleNotificationsStaminaFull", &NotificationsWindow::_staminaFull},
            {"ToggleNotificationsNewDailyTask", &NotificationsWindow::_newDailyTask},
        },
        {{"OnNotificationsValuesChanged", &NotificationsWindow::OnNotificationsValuesChanged}});

// What support needs to know, and the way to the publisher's pages.
class InfoWindow final : public ui::BaseWindow {
public:
    void OnTipsClicked() { ui::OpenWindow(*_bus.Service(), "TipWindow", {}, ui::WindowMode::ShowOverlay); }
    void OnAGBClicked() { Visit(_pages->LegalPage("/terms"), "window_settings_terms"); }
    void OnDataProtectionClicked() { Visit(_pages->LegalPage("/mprivacy"), "window_settings_privacy"); }
    void OnImprintClicked() { Visit(_pages->LegalPage("/imprint"), "window_settings_imprint"); }
    void OnSupportClicked() { Visit(_pages->SupportPage(*_userManager->User()), "window_settings_support"); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        const IUser& user = *_userManager->User();
        const std::string id = engine::WithoutMarkup(user.SupportId),
                          name = engine::WithoutMarkup(user.Username);
        ui::SetText(_supportId, Loca::Get("window_settings_support_id", {{"supportId", id}}));
        ui::SetText(_login, Loca::Get("window_settings_support_name", {{"username", name}}));
        ui::SetText(_gameVersion, Loca::Get("window_settings_support_version", {{"version", kGameVersion}}));
        const std::string region = engine::WithoutMarkup(_region->CurrentServerRegion());
        ui::SetText(_serverRegion, Loca::Get("window_settings_server_region", {{"region", region}}));
    }

    // Where the configuration names no such page, the game has a text of its own.
    void Visit(const std::optional<std::string>& address, const std::string& key)
    {
        const std::string id = engine::WithoutMarkup(_userManager->User()->SupportId);
        if (!address)
            ShowPopup(Loca::Get(key + "_text", {{"supportId", id}, {"version", kGameVersion}}),
                Loca::Get(key), "icon_info");
        else if (!engine::OpenAddress(*address))
            ShowPopup(
                Loca::Get("window_settings_no_browser", {{"address", engine::WithoutMarkup(*address)}}));
    }

    engine::Handle<engine::Label> _supportId, _login, _gameVersion, _serverRegion;
    core::EnsuredService<net::IServerRegion> _region;
    core::EnsuredService<IUserManager> _userManager;
    core::EnsuredService<PublisherPages> _pages;
};

const engine::Table InfoWindow::kTable = engine::Describe<InfoWindow, ui::BaseWindow>("InfoWindow",
    {
        {"SupportId", &InfoWindow::_supportId},
        {"Login", &InfoWindow::_login},
        {"GameVersion", &InfoWindow::_gameVersion},
        {"ServerRegion", &InfoWindow::_serverRegion},
    },
    {
        {"OnTipsClicked", &InfoWindow::OnTipsClicked},
        {"OnAGBClicked", &InfoWindow::OnAGBClicked},
        {"OnDataProtectionClicked", &InfoWindow::OnDataProtectionClicked},
        {"OnImprintClicked", &InfoWindow::OnImprintClicked},
        {"OnSupportClicked", &InfoWindow::OnSupportClicked},
    });

}
}
