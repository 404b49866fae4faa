#include "app/ErrorLogger.h"

#include "core/Localization.h"
#include "core/TerminateGameMessage.h"
#include "feedback/popups/PopupMessages.h"
#include "model/net/RequestLimits.h"

#include <algorithm>

namespace app {
namespace {

using core::TerminateError;
using core::TerminateGameMessage;

constexpr int kBearable = 3;

// Returns as much of the text as the server keeps. It never ends inside a letter.
std::string Shortened(const std::string& text)
{
    size_t size = std::min(text.size(), net::kLongestReport);
    while (size > 0 && (text[size] & 0xc0) == 0x80)
        --size;
    return text.substr(0, size);
}

class ErrorLogger final : public core::IErrorLogger {
public:
    ErrorLogger(core::Service<ErrorLoggerService> service, core::Service<core::IMessageBus> bus)
        : _service(service)
        , _bus(bus)
    {
    }

    void LogError(engine::LogKind kind, const std::string& text) override
    {
        if (_loggedErrors >= kBearable) {
            _bus->Publish(TerminateGameMessage{this, TerminateError::UncaughtException, net::WebError{text}});
            return;
        }
        ++_loggedErrors; // first: reporting may fail too
        SendLogToServer(kind, text);
        ShowErrorNotification(text);
    }

    void SendLogToServer(engine::LogKind kind, const std::string& text) override
    {
        _service->throwException.Send(kind, Shortened(text));
    }

    void LogAssetLoadingError(const std::string& resource, const std::string& error) override
    {
        SendLogToServer(engine::LogKind::Log, "failed to load asset: " + resource + " error: " + error);
    }

private:
    void ShowErrorNotification(const std::string& text)
    {
        const auto data = engine::MakeRef<feedback::ErrorNotificationData>();
        data->Title = core::Loca::GetAlways("error_notification_title");
        data->Content = core::Loca::GetAlways("error_notification_content");
        data->Icon = "icon_error";
        data->MayUseCloseButton = false;
        const feedback::NotificationButton quit{
            core::Loca::GetAlways("alert_button_quit"), [this, text](auto&) {
                TerminateGameMessage message{this, TerminateError::UncaughtException, net::WebError{text}};
                message.ShowPopup = false;
                _bus->Publish(message);
            }};
        _bus->Publish(feedback::ShowPopupMessage(this, {"ErrorNotification", {quit}, data}));
    }

    core::Service<ErrorLoggerService> _service;
    core::Service<core::IMessageBus> _bus;
    int _loggedErrors = 0; // in this run
};

}

std::unique_ptr<core::IErrorLogger> MakeErrorLogger(
    core::Service<ErrorLoggerService> service, core::Service<core::IMessageBus> bus)
{
    return std::make_unique<ErrorLogger>(service, bus);
}

}
