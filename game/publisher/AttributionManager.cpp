/*
 * Reports the player and his sessions to the attribution service. Each UserDataReceivedMessage
 * stores the user and runs Track; calls to the service go through Attempt, which turns an
 * exception into a logged warning. Configure has to run before the first message, or Init is given
 * empty values.
 */
#include "publisher/AttributionManager.h"

#include "app/Launch.h"
#include "app/account/UserMessages.h"
#include "core/Logger.h"
#include "engine/base/Settings.h"

#include <functional>

namespace publisher {
namespace {

// An exception skips the rest of the same steps, so their order decides what is still done. Only
// what derives from std::exception is caught.
void Attempt(const std::function<void()>& steps)
{
    try {
        steps();
    } catch (const std::exception& error) {
        core::Logger::Log(std::string("[Attribution] ") + error.what(), core::LogLevel::Warning);
    }
}

}

AttributionManager::AttributionManager(
    core::Service<core::IMessageBus> bus, core::Service<IAttributionService> service)
    : _service(service)
    , _received(bus->Subscribe<app::UserDataReceivedMessage>([this](auto& message) {
        _user = message.UserData;
        // A finished tutorial is taken as the sign that the player is not new.
        Track(_user->TutorialFinished);
    }))
{
}

void AttributionManager::Configure(const core::IConfig& config)
{
    _advertiserId = config.GetValue("publisher/attribution/advertiserid").value_or("");
    _conversionKey = config.GetValue("publisher/attribution/conversionkey").value_or("");
}

void AttributionManager::Track(bool userExist)
{
    Attempt([&] {
        _service->Init(_advertiserId, _conversionKey);
        // The key is stored for new players too. Otherwise one who finishes the tutorial later
        // would be reported as existing at his next login. If Init or SetExistingUser throws, the
        // key stays unset and the next Track tries again.
        if (engine::Settings& stored = engine::Settings::Stored(); !stored.Has(kTrackedKey)) {
            if (userExist)
                _service->SetExistingUser();
            stored.SetInt(kTrackedKey, 1);
        }
        const bool isDevelopment = app::Launch::Current.IsDevelopment;
        if (isDevelopment)
            core::Logger::Log("Attribution Debug Start", core::LogLevel::Log);
        _service->SetDebugMode(isDevelopment);
        _service->SetUserId(std::to_string(_user->PaymentId));
        _service->MeasureSession();
    });
}

void AttributionManager::ResumeFromBackground()
{
    // Before the first user record there is nobody to measure. Development builds are left out
    // here, although Track measures a session for them.
    if (_user && !app::Launch::Current.IsDevelopment)
        Attempt([this] { _service->MeasureSession(); });
}

void AttributionManager::TrackEvent(AttributionEvent event, int level)
{
    Attempt([&] {
        // The level goes along only with LevelAchieved; for the tutorial it is ignored.
        if (event == AttributionEvent::LevelAchieved)
            _service->MeasureEvent("level_achieved", level);
        else
            _service->MeasureEvent("tutorial_complete", std::nullopt);
    });
}

std::unique_ptr<AttributionManager> MakeAttributionManager(
    core::Service<core::IMessageBus> bus, core::Service<IAttributionService> service)
{
    return std::make_unique<AttributionManager>(bus, service);
}

}
