#include "model/Club.h"

#include "engine/base/Text.h"

namespace model {
namespace {

constexpr size_t kLongestId = 64;

}

core::SynchronisedRandom Club::Generator() const
{
    core::SynchronisedRandom random({
        .MaxValue = engine::ToInt64(Templates->Constant("max_int_value")),
        .Multiplier = engine::ToInt32(Templates->Constant("random_util_multiplier")),
        .Modulo = engine::ToInt32(Templates->Constant("random_util_modulo")),
        .Add = engine::ToInt32(Templates->Constant("random_util_add")),
    });
    random.Base = User->RandomSeed;
    return random;
}

core::MongoId Club::NewId(const core::MongoId& reported) const
{
    if (!reported && IsRepeating)
        throw engine::Error("the id of something new is missing");
    if (reported && reported.Value().size() > kLongestId)
        throw engine::Error("the id of something new is too long");
    return reported ? reported : core::MongoId::CreateNew();
}

int Club::Draw(int max)
{
    core::SynchronisedRandom random = Generator();
    const int number = random.GetNextInt(max);
    User->RandomSeed = random.Base;
    return number;
}

}
