#include "triggers/UnlockManager.h"

#include "app/account/UserMessages.h"
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "feedback/Icons.h"
#include "feedback/popups/PopupMessages.h"
#include "net/Changes.h"

namespace triggers {
namespace {

class UnlockManager final : public IUnlockManager {
public:
    UnlockManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
        , _received(bus->Subscribe<app::UserDataReceivedMessage>(
              [this](auto&) { _bus->Publish(UnlockedObjectsReceivedMessage{this}); }))
    {
    }

    bool IsFeatureUnlocked(UnlockableFeature feature) const override
    {
        const model::Club& club = _changes->Club();
        return club.User && triggers::IsFeatureUnlocked(club, feature);
    }

    bool Require(UnlockableFeature feature) override
    {
        if (IsFeatureUnlocked(feature))
            return true;
        // It answers a click, so it comes at once, also beside a match's result.
        _bus->Publish(feedback::ShowTextMessage(this, FeatureLockedText(feature), FeatureLockedTitle(),
            feedback::Icons::Lock, feedback::PopupFlag::ShowDuringMatch));
        return false;
    }

private:
    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    engine::Subscription _received;
};

}

std::unique_ptr<IUnlockManager> MakeUnlockManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<UnlockManager>(bus, changes);
}

std::string FeatureLockedTitle() { return core::Loca::Get("feature_button_locked_tt_title"); }

std::string FeatureLockedText(UnlockableFeature feature)
{
    return core::Loca::Get(engine::ToLower(engine::NameOf(feature)) + "_feature_button_locked_tt_text");
}

}
