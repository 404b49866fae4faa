#include "app/TotallyRandomNumbers.h"

#include "app/account/UserMessages.h"
#include "core/GameConstants.h"
#include "core/InitializableService.h"
#include "engine/base/Text.h"
#include "model/core/RandomRules.h"

namespace app {
namespace {

class RandomNumbers final : public core::TotallyRandomNumbers, public core::InitializableService {
public:
    int PriorityNum() const override { return 1; }
    int32_t GetNextInt(int32_t max) override
    {
        _random.Base = _user->RandomSeed;
        const int32_t number = _random.GetNextInt(max);
        _user->RandomSeed = _random.Base;
        return number;
    }
    std::string ToString() override
    {
        _random.Base = _user->RandomSeed;
        return _random.ToString();
    }

private:
    void InitializeSelf() override
    {
        On<UserDataReceivedMessage>([this](auto& message) { _user = message.UserData; });
        LoadConfigFromServer();
        IsInitializedSelf = true;
    }

    void LoadConfigFromServer()
    {
        const float maxValue = core::Const::Get("max_int_value");
        if (maxValue > 0x1p63F)
            throw engine::Error(
                "[TotallyRandomNumbers] Server has bigger int-values than clients long, usage not "
                "possible!");
        _random = core::SynchronisedRandom({
            .MaxValue = engine::ToInt64(maxValue),
            .Multiplier = engine::ToInt32(core::Const::Get("random_util_multiplier")),
            .Modulo = engine::ToInt32(core::Const::Get("random_util_modulo")),
            .Add = engine::ToInt32(core::Const::Get("random_util_add")),
        });
    }

    engine::Ref<GetUserResponse> _user; // It holds the state of the generator.
    core::SynchronisedRandom _random;
};

}

std::unique_ptr<core::TotallyRandomNumbers> MakeTotallyRandomNumbers()
{
    return std::make_unique<RandomNumbers>();
}

}
