/*
 * Answers the attribution interface by writing to the log. Init has to come first: the other
 * methods go through Require, directly or by way of Log, and throw engine::Error until then.
 */
#include "publisher/AttributionService.h"

#include "core/Logger.h"
#include "engine/base/Bytes.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"

namespace publisher {
namespace {

class LoggingAttributionService final : public IAttributionService {
public:
    void Init(const std::string& advertiserId, const std::string&) override
    {
        // This is set before the call of Log, which would throw otherwise.
        _isStarted = true;
        Log("started for advertiser \"" + advertiserId + "\"");
    }
    void SetExistingUser() override { Log("existing user"); }
    void SetDebugMode(bool isOn) override { Log(isOn ? "debug mode on" : "debug mode off"); }
    void SetUserId(const std::string& userId) override { Log("user " + userId); }
    void MeasureSession() override { Log("session"); }
    void MeasureEvent(const std::string& name, std::optional<int> level) override
    {
        // With level 7, "level_achieved" is logged as "level_achieved 7"; without a level the name
        // stands alone.
        Log(level ? name + " " + std::to_string(*level) : name);
    }

    std::string InstallationId() const override
    {
        Require();
        // The id is worked out anew each time and not stored, so it stays the same as long as the
        // install secret does. The hash keeps the secret itself out of the id.
        return engine::Sha256("attribution" + engine::InstallSecret()).substr(0, 32);
    }

private:
    void Require() const
    {
        if (!_isStarted)
            throw engine::Error("the attribution service has not been started");
    }

    void Log(const std::string& text) const
    {
        Require();
        core::Logger::Log("[Attribution] " + text, core::LogLevel::Log);
    }

    bool _isStarted = false;
};

}

std::unique_ptr<IAttributionService> MakeLoggingAttributionService()
{
    return std::make_unique<LoggingAttributionService>();
}

}
