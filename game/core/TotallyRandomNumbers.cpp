/*
 * Serves integers from one generator, whose state comes from the player's record and whose
 * parameters come from the game constants. InitializeSelf subscribes to the message with the seed
 * and then builds the generator. GetNextInt draws from whatever generator is in place, so its
 * numbers mean something only after both have arrived.
 */
#include "core/TotallyRandomNumbers.h"

#include "app/UserMessages.h"
#include "core/GameConstants.h"
#include "core/InitializableService.h"
#include "core/RandomRules.h"
#include "engine/base/Text.h"

namespace core {
namespace {

class RandomNumbers final : public TotallyRandomNumbers, public InitializableService {
public:
    explicit RandomNumbers(Service<IMessageBus> bus)
        : _bus(bus)
    {
    }

    int PriorityNum() const override { return 1; }
    int32_t GetNextInt(int32_t max) override { return _random.GetNextInt(max); }

private:
    void InitializeSelf() override
    {
        // The handler captures this, so the subscription must end before the object does.
        AddSubscribtionForCleanup(_bus->Subscribe<app::UserDataReceivedMessage>(
            [this](auto& message) { _random.Base = message.UserData->RandomSeed; }));
        LoadConfigFromServer();
        IsInitializedSelf = true;
    }

    void LoadConfigFromServer()
    {
        const float maxValue = Const::Get("max_int_value");
        // As a float the largest int64_t rounds up to 2^63, so exactly that value has to pass.
        if (maxValue > 0x1p63F)
            throw engine::Error(
                "[TotallyRandomNumbers] Server has bigger int-values than clients long, usage not "
                "possible!");
        // The assignment below replaces the whole generator, Base included, so a seed that is
        // already there is carried over.
        const int32_t state = _random.Base;
        _random = SynchronisedRandom({
            .MaxValue = engine::ToInt64(maxValue),
            .Multiplier = engine::ToInt32(Const::Get("random_util_multiplier")),
            .Modulo = engine::ToInt32(Const::Get("random_util_modulo")),
            .Add = engine::ToInt32(Const::Get("random_util_add")),
        });
        _random.Base = state;
    }

    Service<IMessageBus> _bus;
    SynchronisedRandom _random;
};

}

std::unique_ptr<TotallyRandomNumbers> MakeTotallyRandomNumbers(Service<IMessageBus> bus)
{
    return std::make_unique<RandomNumbers>(bus);
}

}
