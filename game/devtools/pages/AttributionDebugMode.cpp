/*
 * Offers buttons that start the attribution service and send it a session, and shows its
 * installation id. The button actions run through Attempt, which keeps the text of an exception
 * for the page, while the id has a handler of its own because it is asked for at every drawing.
 */
#include "core/Logger.h"
#include "devtools/view/AbstractDebugMode.h"
#include "engine/base/Settings.h"
#include "publisher/AttributionManager.h"

namespace devtools {
namespace {

using publisher::AttributionManager;

// Drives the attribution service by hand. That comes from outside, so its failures are shown and not
// reported.
class AttributionDebugMode final : public AbstractDebugMode {
public:
    AttributionDebugMode()
        : AbstractDebugMode("Attribution Debug Mode", "Debugging Attribution plugin", 119)
    {
    }

private:
    void PrintStaticContent() override
    {
        // Init needs the manager too, for the ids that it hands to the service.
        const bool isThere = _service.Ensured() && _manager.Ensured();
        if (WideButton("Init", isThere))
            Attempt([this] { _service->Init(_manager->AdvertiserId(), _manager->ConversionKey()); });
        if (WideButton("Do the TrackingManagerstuff", isThere))
            Attempt([this] { Track(); });
        PrintId();
        if (_lastException)
            overlay::Label("-----------Last Exception---------\n" + *_lastException, LABEL_STYLE);
    }

    void Attempt(const std::function<void()>& use)
    {
        try {
            use();
        } catch (const std::exception& error) {
            // The text stays on the page until another failure replaces it; a later success does
            // not clear it.
            _lastException = error.what();
        }
    }

    void Track()
    {
        if (engine::Settings& stored = engine::Settings::Stored();
            !stored.Has(AttributionManager::kTrackedKey)) {
            // Done once per stored settings. The key is written after the call, so if that throws,
            // the next press tries again.
            _service->SetExistingUser();
            stored.SetInt(AttributionManager::kTrackedKey, 1);
        }
        core::Logger::Log("Attribution Debug Start", core::LogLevel::Log);
        _service->SetDebugMode(true);
        _service->SetUserId("46109");
        _service->MeasureSession();
    }

    void PrintId() const
    {
        // Not done through Attempt, since a missing id would then overwrite the last exception of
        // a button at each drawing.
        try {
            overlay::Label("Attribution ID: " + _service->InstallationId(), LABEL_STYLE);
        } catch (const std::exception& error) {
            overlay::Label("Attribution NOT AVAILABLE", LABEL_STYLE);
            overlay::Label(std::string("Reason:") + error.what(), LABEL_STYLE);
        }
    }

    std::optional<std::string> _lastException;
    core::EnsuredService<publisher::IAttributionService> _service;
    core::EnsuredService<AttributionManager> _manager;
};

const RegisteredPage<AttributionDebugMode> kPage(PagePlace::Attribution);

}
}
