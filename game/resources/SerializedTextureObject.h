#pragma once

#include "core/DateUtils.h"
#include "engine/base/Ref.h"

#include <string>

namespace engine {
class Texture;
}

namespace resources {

// A picture as the cache keeps it.
struct SerializedTextureObject {
    int Width = 0;
    int Height = 0;
    std::string Base64; // PNG
    core::DateTime Expiration; // never set

    static SerializedTextureObject Serialize(const engine::Texture& picture);
    engine::Ref<engine::Texture> Deserialize() const; // empty when it is damaged

    static const engine::Table kTable;
};

}
