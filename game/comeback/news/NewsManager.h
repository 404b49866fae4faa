#pragma once

#include "comeback/news/BackendNotification.h"
#include "core/Config.h"
#include "core/CoroutineStarter.h"
#include "core/InitializableService.h"
#include "resources/TextureLoader.h"

#include <memory>
#include <optional>
#include <string>

namespace comeback {

struct NewsData : BackendNotificationData {
    engine::Ref<engine::Texture> Background; // It may be empty.
    std::string AnimalId; // The server may send it, and nothing reads it.
};

// Turns the server's news into popups, fetches their pictures and follows their links.
class NewsManager final : public core::IService,
                          public core::InitializableService,
                          public core::IConfigurable {
public:
    static constexpr int EN_NOTIFICATION_TYPE_TEXT_NEWS = 181;
    static constexpr int EN_NOTIFICATION_TYPE_TEXT_NEWS_FORCED = 182;
    static constexpr int EN_NOTIFICATION_TYPE_TEXT_NEWS_ADVERT = 183;

    NewsManager(core::Service<core::IMessageBus> bus,
        core::Service<IBackendNotificationManager> notifications,
        core::Service<core::ICoroutineStarter> starter);

    int PriorityNum() const override { return 8; }
    void Configure(const core::IConfig& config) override;

    // Opens the window of "action:payment", or an address in the browser. Other actions do nothing.
    void HandleLink(const std::string& link);

    // Returns the address of a picture such as "/assets/news/a.png" on the content network. It is empty for a
    // path that could lead anywhere else.
    std::string AddressOf(const std::string& path) const;
    // `done` gets an empty texture when there is no such picture, or when it has not come after 10 seconds.
    void FetchPicture(const std::string& address, resources::TextureLoader::OnComplete done);

private:
    void InitializeSelf() override;
    void HandleNews(const VOBackendNotification& news);
    feedback::NotificationConfig HandleCrossPromotion(const VOBackendNotification& advert);
    void ShowNewsPopup(const VOBackendNotification& news, const engine::Ref<engine::Texture>& picture);

    core::Service<core::IMessageBus> _bus;
    core::Service<IBackendNotificationManager> _notifications;
    core::Service<core::ICoroutineStarter> _starter;
    std::string _cdn;
};

std::unique_ptr<NewsManager> MakeNewsManager(core::Service<core::IMessageBus>,
    core::Service<IBackendNotificationManager>, core::Service<core::ICoroutineStarter>);

}
