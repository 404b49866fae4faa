#pragma once

#include "core/Config.h"
#include "core/MessageBus.h"
#include "engine/base/Ref.h"
#include "publisher/AttributionService.h"

#include <memory>
#include <string>

namespace app {
struct GetUserResponse;
}

namespace publisher {

enum class AttributionEvent { LevelAchieved, TutorialCompleted };

// Tells the attribution service of the player and his session whenever his record arrives. A failure of the
// service is dropped, because it must never stop the game.
class AttributionManager final : public core::IService, public core::IConfigurable {
public:
    static constexpr const char* kTrackedKey =
        "trackedByAttribution"; // It is stored from the first tracking on.

    AttributionManager(core::Service<core::IMessageBus> bus, core::Service<IAttributionService> service);

    // Reads "publisher/attribution/advertiserid" and "publisher/attribution/conversionkey", which may be
    // absent.
    void Configure(const core::IConfig& config) override;
    const std::string& AdvertiserId() const { return _advertiserId; }
    const std::string& ConversionKey() const { return _conversionKey; }

    void Track(bool userExist); // `userExist`: he has played before this installation.
    // The game itself raises neither of these.
    void ResumeFromBackground();
    void TrackEvent(AttributionEvent event, int level = 0);

private:
    core::Service<IAttributionService> _service;
    std::string _advertiserId, _conversionKey;
    engine::Ref<const app::GetUserResponse> _user;
    engine::Subscription _received;
};

std::unique_ptr<AttributionManager> MakeAttributionManager(
    core::Service<core::IMessageBus>, core::Service<IAttributionService>);

}
