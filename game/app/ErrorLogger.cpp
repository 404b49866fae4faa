#include "app/ErrorLogger.h"

#include "core/Localization.h"
#include "core/TerminateGameMessage.h"
#include "engine/base/Text.h"
#include "feedback/popups/PopupMessages.h"
#include "model/net/RequestLimits.h"

#include <algorithm>
#include <set>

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

// Leaves out the words that have a digit, such as ids and amounts, by which faults of one kind differ.
std::string WithoutNumbers(const std::string& text)
{
    std::string kept;
    for (const std::string_view word : engine::Split(text, ' ')) {
        if (word.find_first_of("0123456789") == word.npos)
            kept.append(word).append(" ");
    }
    return kept;
}

class ErrorLogger final : public core::IErrorLogger {
public:
    ErrorLogger(core::Service<ErrorLoggerService> service, core::Service<core::IMessageBus> bus)
        : _service(service)
        , _bus(bus)
        , _logged(engine::OnLog().Subscribe([this](const engine::LogEntry& entry) { OnLogged(entry); }))
    {
    }

    void LogError(engine::LogKind kind, const std::string& text) override
    {
        if (_loggedErrors >= kBearable) {
            _bus->Publish(TerminateGameMessage{this, TerminateError::UncaughtException, net::WebError{text}});
            return;
        }
        ++_loggedErrors; // first: reporting may fail too
        SendLogToServer(kind, text, {});
        ShowErrorNotification(text);
    }

    void SendLogToServer(
        engine::LogKind kind, const std::string& text, std::function<void()> received) override
    {
        const auto answered = [received = std::move(received)](auto&) {
            if (received)
                received();
        };
        _service->throwException.Call(answered, {}, kind, Shortened(text));
    }

    void LogAssetLoadingError(const std::string& resource, const std::string& error) override
    {
        SendLogToServer(engine::LogKind::Log, "failed to load asset: " + resource + " error: " + error, {});
    }

    void ResetErrorCount() override { _loggedErrors = 0; }

private:
    // A player's game only warns of what a message's handler has thrown, so nobody else reports that. It may
    // come again in every frame, and is reported once.
    void OnLogged(const engine::LogEntry& entry)
    {
        if (entry.Kind == engine::LogKind::Warning && entry.Text.starts_with("[Exception:r]")
            && _swallowed.insert(WithoutNumbers(entry.Text.substr(0, entry.Text.find('\n')))).second)
            SendLogToServer(entry.Kind, entry.Text, {});
    }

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
    int _loggedErrors = 0; // in this run, or since ResetErrorCount
    std::set<std::string> _swallowed; // what handlers have thrown
    engine::Subscription _logged;
};

}

std::unique_ptr<core::IErrorLogger> MakeErrorLogger(
    core::Service<ErrorLoggerService> service, core::Service<core::IMessageBus> bus)
{
    return std::make_unique<ErrorLogger>(service, bus);
}

}
