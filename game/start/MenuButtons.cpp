#include "app/settings/PublisherPages.h"
#include "engine/canvas/Label.h"
#include "engine/scene/Object.h"
#include "publisher/cross_promotion/CrossPromotion2Module.h"
#include "ui/Destinations.h"

namespace start {
namespace {

using namespace ui;

// The small buttons beside every window that wants them.
class SidebarWidget final : public engine::Component {
public:
    void OpenSettings() { OpenWindow(*_bus.Service(), "InfoWindow"); }
    void OpenCrossPromotion()
    {
        if (auto* const module = publisher::ModuleManager::GetModule<publisher::ICrossPromotion2Module>())
            module->Open();
    }
    void OpenMail() { _notitificationBubble->SetActive(false); }
    void OnMailReceivedMessage()
    {
        _notitificationBubble->SetActive(true);
        _notificationCountText->SetText("1");
    }

    static const engine::Table kTable;

private:
    void Created() override
    {
        if (_crossPromotionButton)
            _crossPromotionButton->SetActive(_pages->CrossPromotionHost().has_value());
    }

    engine::Handle<engine::Object> _crossPromotionButton; // shown in a game that has a publisher
    core::EnsuredService<app::PublisherPages> _pages;
    engine::Handle<engine::Object> _notitificationBubble; // shown while there is new mail
    engine::Handle<engine::Label> _notificationCountText;
    core::EnsuredService<core::IMessageBus> _bus;
};

const engine::Table SidebarWidget::kTable =
    engine::Describe<SidebarWidget, engine::Component>("SidebarWidget",
        {
            {"CrossPromotionButton", &SidebarWidget::_crossPromotionButton},
            {"NotitificationBubble", &SidebarWidget::_notitificationBubble},
            {"NotificationCountText", &SidebarWidget::_notificationCountText},
        },
        {
            {"OpenSettings", &SidebarWidget::OpenSettings},
            {"OpenCrossPromotion", &SidebarWidget::OpenCrossPromotion},
            {"OpenMail", &SidebarWidget::OpenMail},
            {"OnMailReceivedMessage", &SidebarWidget::OnMailReceivedMessage},
        });

// Windows about the game itself.
class WindowMenuButtons final : public ViewModelBehavior {
public:
    void ShowSettings() { Open("SettingsWindow"); }
    void ShowCredits() { Open("CreditsWindow"); }
    void ShowNotifications() { Open("NotificationsWindow"); }

    static const engine::Table kTable;

private:
    void Open(const std::string& window)
    {
        Navigate destination{this, window, NavigateAction::Show, kPageMode};
        destination.Animate = false;
        _bus->Publish(destination);
    }
};

const engine::Table WindowMenuButtons::kTable =
    engine::Describe<WindowMenuButtons, ViewModelBehavior>("WindowMenuButtons", {},
        {
            {"ShowSettings", &WindowMenuButtons::ShowSettings},
            {"ShowCredits", &WindowMenuButtons::ShowCredits},
            {"ShowNotifications", &WindowMenuButtons::ShowNotifications},
        });

}
}
