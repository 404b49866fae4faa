#include "app/account/UserLevelProvider.h"

#include "core/InitializableService.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/Sounds.h"
#include "net/Changes.h"

namespace app {
namespace {

class UserLevelProvider final : public IUserLevelProvider, public core::InitializableService {
public:
    UserLevelProvider(core::Service<net::IChanges> changes, core::Service<core::IMessageBus> bus)
        : _changes(changes)
        , _bus(bus)
    {
    }

    int PriorityNum() const override { return 2; }
    UserLevel Level() const override { return LevelOf(_changes->Club()); }

private:
    void InitializeSelf() override
    {
        On<core::AllInitializedMessage>([this](auto&) { _bus->Publish(XpChanged{this, Level()}); });
        On<XpChanged>([this](auto&) {
            if (IsLevelUpDue(_changes->Club()))
                _changes->Make(LevelUpCommand());
        });
        On<LevelUp>([this](auto& message) { Celebrate(message.OldLevel, message.NewLevel.Level); });
        IsInitializedSelf = true;
    }

    void Celebrate(int from, int to)
    {
        for (int level = from + 1; level <= to; ++level) {
            const auto data = engine::MakeRef<LevelUpNotificationData>();
            data->Title = std::to_string(level);
            data->Username = _changes->Club().User->Username;
            data->NewLevel = GetLevelTemplateByLevel(_changes->Club(), level);
            if (data->NewLevel)
                _bus->Publish(feedback::ShowPopupMessage(this, {"LevelUpNotification", {}, data}));
        }
        feedback::Sounds::PlaySound(feedback::Sounds::LEVEL_UP);
    }

    core::Service<net::IChanges> _changes;
    core::Service<core::IMessageBus> _bus;
};

}

std::unique_ptr<IUserLevelProvider> MakeUserLevelProvider(
    core::Service<net::IChanges> changes, core::Service<core::IMessageBus> bus)
{
    return std::make_unique<UserLevelProvider>(changes, bus);
}

}
