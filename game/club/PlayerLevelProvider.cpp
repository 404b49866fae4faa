#include "club/PlayerLevelProvider.h"

#include "club/PlayerNotificationData.h"
#include "core/InitializableService.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/Sounds.h"
#include "model/club/PlayerRules.h"
#include "model/club/SquadChanges.h"
#include "net/Changes.h"

namespace club {
namespace {

class PlayerLevelProvider final : public IPlayerLevelProvider, public core::InitializableService {
public:
    PlayerLevelProvider(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
    }

    engine::Ref<VOPlayerLevelTemplate> GetPlayerLevelTemplateByLevel(int level) const override
    {
        return club::GetPlayerLevelTemplateByLevel(*_changes->Club().Templates, level);
    }

private:
    void InitializeSelf() override
    {
        On<PlayerXpGainedMessage>([this](auto& message) { CheckLevel(message.PlayerId); });
        On<PlayerLevelUpMessage>([this](auto& message) { Celebrate(message.Player); });
        IsInitializedSelf = true;
    }

    void CheckLevel(const core::MongoId& id)
    {
        const model::Club& club = _changes->Club();
        const engine::Ref<VOPlayer> player = core::FindById(club.User->Players, id);
        if (!player)
            return;
        if (const int level = LevelEarnedBy(*club.Templates, *player); level != player->Level)
            _changes->Make(PlayerLevelUpCommand{id, level});
    }

    void Celebrate(const engine::Ref<VOPlayer>& player)
    {
        const auto data = engine::MakeRef<PlayerLevelUpNotificationData>();
        data->Player = player;
        _bus->Publish(feedback::ShowPopupMessage(this, {"PlayerLevelUpNotification", {}, data}));
        feedback::Sounds::PlaySound("level_up");
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
};

}

std::unique_ptr<IPlayerLevelProvider> MakePlayerLevelProvider(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<PlayerLevelProvider>(bus, changes);
}

}
