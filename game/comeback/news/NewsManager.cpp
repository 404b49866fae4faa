/*
 * Turns three types of server notification into popups and follows the links behind their buttons.
 * An advert's popup goes back to the notification manager at once, whereas ordinary news publishes
 * its own once the picture has come or been given up. Picture paths of news pass through
 * AddressOf, which puts the configured base address before them. A path that it refuses becomes an
 * empty address, for which no download starts.
 */
#include "comeback/news/NewsManager.h"

#include "comeback/news/CrossPromotionNotificationData.h"
#include "core/Localization.h"
#include "economy/Bank.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/input/Device.h"

namespace comeback {
namespace {

constexpr double kLongestDownload = 10; // seconds

// The address is taken by value, because the routine lives on after the call that started it and a
// reference could dangle.
engine::Routine AwaitPicture(std::string address, resources::TextureLoader::OnComplete done)
{
    // The outer optional tells whether an answer came, and the inner reference may be empty when
    // it brought no picture. The loader's callback shares the ownership, so an answer after the
    // deadline still has a place to write to.
    const auto arrived = std::make_shared<std::optional<engine::Ref<engine::Texture>>>();
    const double end = engine::Clock::Current().Seconds() + kLongestDownload;
    resources::TextureLoader::Instance->GetTexture(
        address, [arrived](const auto& picture) { *arrived = picture; });
    while (!*arrived && engine::Clock::Current().Seconds() < end)
        co_await engine::NextFrame();
    done(arrived->value_or(nullptr));
}

}

NewsManager::NewsManager(core::Service<core::IMessageBus> bus,
    core::Service<IBackendNotificationManager> notifications, core::Service<core::ICoroutineStarter> starter)
    : _bus(bus)
    , _notifications(notifications)
    , _starter(starter)
{
}

void NewsManager::Configure(const core::IConfig& config)
{
    // AddressOf reads this, so the configuration has to come before the first picture is asked
    // for.
    _cdn = config.GetValue("cdn/baseurl").value_or("");
}

void NewsManager::InitializeSelf()
{
    // Both types share one handler, so a forced notification gets the same popup as an advert.
    for (const int type : {EN_NOTIFICATION_TYPE_TEXT_NEWS_ADVERT, EN_NOTIFICATION_TYPE_TEXT_NEWS_FORCED})
        _notifications->AddNotificationHandler(
            type, [this](const auto& advert) { return HandleCrossPromotion(advert); });
    // The empty result tells the notification manager that it has no popup to publish. The later
    // one therefore takes no part in its sorting by priority.
    _notifications->AddNotificationHandler(EN_NOTIFICATION_TYPE_TEXT_NEWS, [this](const auto& news) {
        HandleNews(news);
        return std::nullopt;
    });
    IsInitializedSelf = true;
}

void NewsManager::HandleNews(const VOBackendNotification& news)
{
    const std::string picture = news.Param("background");
    // The callback holds a copy of the news, because the download can end long after the list that
    // `news` refers to is gone.
    FetchPicture(picture.empty() ? "" : AddressOf("/assets/" + picture),
        [this, news](const auto& texture) { ShowNewsPopup(news, texture); });
}

feedback::NotificationConfig NewsManager::HandleCrossPromotion(const VOBackendNotification& advert)
{
    const auto data = engine::MakeRef<comeback::CrossPromotionNotificationData>();
    data->Id = advert.Id;
    // The path is kept without the base address here, unlike in HandleNews, which resolves it at
    // once.
    data->ImageUrl = "/assets/" + advert.Param("advert_background");
    data->Link = advert.Param("advert_linktarget");
    data->ColorValue = advert.Param("advert_bgcolor");
    const feedback::NotificationButton button{
        core::Loca::Get("alert_button_ok"), [this, data](auto&) { HandleLink(data->Link); }};
    return {"CrossPromotionNotification", {button}, data};
}

void NewsManager::ShowNewsPopup(
    const VOBackendNotification& news, const engine::Ref<engine::Texture>& picture)
{
    const auto data = engine::MakeRef<NewsData>();
    data->Id = news.Id;
    data->Background = picture;
    data->Title = news.Param("title");
    data->Content = news.Param("body");
    data->AnimalId = news.Param("animal_id");
    const std::string link = news.Param("advert_linktarget");
    // This chooses the label only. What a click does is decided in HandleLink.
    const bool leadsToShop = link.find("action:payment") != std::string::npos;
    const feedback::NotificationButton button{
        core::Loca::Get(leadsToShop ? "alert_button_premium_shop" : "alert_button_ok"),
        [this, link](auto&) { HandleLink(link); }};
    _bus->Publish(feedback::ShowPopupMessage(this, {"NewsNotification", {button}, data}));
}

void NewsManager::HandleLink(const std::string& link)
{
    if (link.empty())
        return;
    if (link.find("action:") == std::string::npos) {
        engine::OpenAddress(link);
        return;
    }
    // "action:payment" gives the two parts "action" and "payment", and the case of the second does
    // not matter. "action:payment:x" gives three parts and opens nothing.
    const std::vector<std::string_view> parts = engine::Split(link, ':');
    if (parts.size() == 2 && engine::EqualsIgnoringCase(parts[1], "payment"))
        economy::OpenPaymentWindow(*_bus);
}

// Escapes are refused too, because a server would read "%2E%2E" as "..".
std::string NewsManager::AddressOf(const std::string& path) const
{
    // "/assets/a.png" passes. "/assets/../a.png", "/assets//a.png" and "/assets/%2E%2E/a.png" each
    // give an empty address, as does a path without the leading slash, which would otherwise run
    // into the host name of the base address.
    const bool isPlain = path.starts_with('/') && path.find("..") == std::string::npos
        && path.find("//") == std::string::npos && path.find_first_of(":%\\") == std::string::npos;
    return isPlain ? _cdn + path : "";
}

void NewsManager::FetchPicture(const std::string& address, resources::TextureLoader::OnComplete done)
{
    // Here `done` runs before this method returns, so news without a picture publishes its popup
    // within the same call.
    if (address.empty())
        done({});
    else
        _starter->StartCoroutine(AwaitPicture(address, std::move(done)));
}

std::unique_ptr<NewsManager> MakeNewsManager(core::Service<core::IMessageBus> bus,
    core::Service<IBackendNotificationManager> notifications, core::Service<core::ICoroutineStarter> starter)
{
    return std::make_unique<NewsManager>(bus, notifications, starter);
}

}
