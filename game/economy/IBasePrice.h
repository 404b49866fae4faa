#pragma once

#include "engine/base/Ref.h"
#include "engine/draw/Texture.h"

#include <cstdint>

namespace economy {

// What something costs.
class IBasePrice {
public:
    virtual ~IBasePrice() = default;
    virtual uint32_t Amount() const = 0;
    virtual engine::Ref<engine::Sprite> GetIcon() const = 0;
};

}
