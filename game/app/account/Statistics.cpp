#include "app/account/Statistics.h"

#include "app/account/UserMessages.h"
#include "core/InitializableService.h"

namespace app {
namespace {

class Statistics final : public IStatistics, public core::InitializableService {
public:
    explicit Statistics(core::Service<core::IMessageBus> bus)
        : _bus(bus)
        , _received(bus->Subscribe<UserDataReceivedMessage>([this](const UserDataReceivedMessage& message) {
            _user = message.UserData;
            _bus->Publish(StatisticsReceivedMessage{this});
        }))
    {
    }

    int PriorityNum() const override { return 6; }

    float GetStatValue(const std::string& name) const override
    {
        const auto found = _user->Statistics.find(name);
        return found == _user->Statistics.end() ? 0 : found->second;
    }

    const std::map<std::string, float>& Stats() const override { return _user->Statistics; }

private:
    void InitializeSelf() override { IsInitializedSelf = true; }

    core::Service<core::IMessageBus> _bus;
    engine::Ref<GetUserResponse> _user;
    engine::Subscription _received;
};

}

std::unique_ptr<IStatistics> MakeStatistics(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<Statistics>(bus);
}

}
