#include "model/core/MongoId.h"

#include "engine/base/Bytes.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"

#include <random>

namespace core {
namespace {

// Three bytes that are the same for every id made on this device and tell nothing of its secret.
std::string DevicePart()
{
    const std::string digest = engine::Sha256("device " + engine::InstallSecret());
    std::string folded(3, '\0');
    for (size_t i = 0; i < digest.size(); ++i)
        folded[i % 3] = static_cast<char>(folded[i % 3] ^ digest[i]);
    return folded;
}

std::string LeastFirst(uint32_t number, size_t bytes)
{
    std::string text;
    for (size_t i = 0; i < bytes; ++i)
        text += static_cast<char>(number >> 8 * i);
    return text;
}

}

MongoId MongoId::CreateNew()
{
    static const std::string device = DevicePart();
    thread_local std::mt19937 random{std::random_device()()};
    thread_local uint32_t counter = random();
    const auto seconds = static_cast<uint32_t>(engine::Clock::Current().UnixMilliseconds() / 1000);
    return engine::ToHex(
        LeastFirst(seconds, 4) + device + LeastFirst(random(), 2) + LeastFirst(++counter, 3));
}

}

namespace engine {

bool Form<core::MongoId>::Read(std::string_view text, core::MongoId& id)
{
    id = text;
    return true;
}

bool Form<core::MongoId>::Read(const JsonValue& json, core::MongoId& id)
{
    id = {};
    switch (json.GetKind()) {
    case JsonValue::Kind::Text:
        id = json.AsText();
        break;
    case JsonValue::Kind::Integer:
        id = core::MongoId(json.AsInteger());
        break;
    case JsonValue::Kind::Object:
        json.ForEachMember([&](std::string_view key, JsonValue member) {
            const JsonValue::Kind kind = member.GetKind();
            if ((key == "$id" || key == "oid")
                && (kind == JsonValue::Kind::Text || kind == JsonValue::Kind::Integer))
                Read(member, id);
        });
        break;
    case JsonValue::Kind::Absent:
    case JsonValue::Kind::Null:
    case JsonValue::Kind::Bool:
    case JsonValue::Kind::Real:
    case JsonValue::Kind::List:
        break;
    }
    return true;
}

void Form<core::MongoId>::Write(JsonWriter& json, const core::MongoId& id)
{
    if (id)
        json.Text(id.Value());
    else
        json.Null();
}

}
