#pragma once

#include "core/Services.h"

#include <string_view>

namespace core {

// The numbers that tune the game: prices, limits, rates. The server sends them. One that is missing throws.
class IGameConstants : public IService {
public:
    virtual float GetNumber(std::string_view name) const = 0;
};

class Const {
public:
    static float Get(std::string_view name)
    {
        return ServiceLocator::Instance()->GetService<IGameConstants>()->GetNumber(name);
    }
};

}
