/*
 * Answers questions about tips from the player's record and turns the request for a tip into a
 * popup. Tips and known tips are read from the club at each call, so no copy here can grow stale.
 * The state it keeps for itself is the set of hands that are switched on, which messages fill and
 * empty.
 */
#include "guidance/tips/TipManager.h"

#include "app/account/UserMessages.h"
#include "core/Localization.h"
#include "engine/base/Log.h"
#include "feedback/popups/PopupMessages.h"
#include "guidance/tips/TipNotificationData.h"
#include "model/guidance/GuidanceChanges.h"
#include "net/Changes.h"

#include <algorithm>
#include <set>

namespace guidance {
namespace {

class TipManager final : public ITipManager, public ITutorialHandActivityProvider {
public:
    TipManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
        _tokens.push_back(bus->Subscribe<ShowTipMessage>([this](auto& message) { ShowTip(message.TipId); }));
        _tokens.push_back(
            bus->Subscribe<app::UserDataReceivedMessage>([this](auto&) { _activeTutorialHands.clear(); }));
        // Hands are kept as a set: switching one on twice still takes a single message to switch
        // it off, and switching off an unknown one does nothing.
        _tokens.push_back(bus->Subscribe<ShowTutorialMenuHandMessage>([this](auto& message) {
            if (message.Activate)
                _activeTutorialHands.insert(message.HandId);
            else
                _activeTutorialHands.erase(message.HandId);
        }));
    }

    const std::vector<engine::Ref<VOTip>>& GetTips() const override
    {
        // This is a reference into the club's templates. Whoever wants to filter the list must
        // copy it first, as TipWindow does.
        return _changes->Club().Templates->Tips;
    }
    engine::Ref<VOTip> GetTip(const core::MongoId& id) const override
    {
        return FindTip(_changes->Club(), id);
    }
    const std::vector<std::string>& KnownTips() const override { return _changes->Club().User->KnownTips; }
    bool UserKnowsTip(const core::MongoId& id) const override
    {
        return std::ranges::count(KnownTips(), id.Value()) > 0;
    }

    void TipRead(const VOTip& tip) override
    {
        if (!UserKnowsTip(tip.Id))
            _changes->Make(TipReadCommand{tip.Id}, net::IChanges::Send::WithTheOthers, {}, net::LogRefusal,
                net::IChanges::Kind::Hint);
    }

    bool IsHandActive(const std::string& id) const override { return _activeTutorialHands.contains(id); }

private:
    void ShowTip(const std::string& id)
    {
        const auto data = engine::MakeRef<TipNotificationData>();
        data->Tip = GetTip(id);
        // The Ref is tested before its steps are read. Both cases end here, so TipNotification can
        // follow the tip in its data without a test.
        if (!data->Tip || data->Tip->Steps.empty()) {
            engine::Log(engine::LogKind::Warning, "there is no tip '" + id + "'");
            return;
        }
        data->Title = core::Loca::Get(data->Tip->NameKey());
        _bus->Publish(feedback::ShowPopupMessage(this, {"TipNotification", {}, data}));
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    std::set<std::string> _activeTutorialHands;
    // Declared last and so destroyed first, since the callbacks capture `this` and write to the
    // set above.
    std::vector<engine::Subscription> _tokens;
};

}

std::unique_ptr<ITipManager> MakeTipManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<TipManager>(bus, changes);
}

}
