#pragma once

#include "engine/base/Enum.h"
#include "engine/scene/Routine.h"

#include <string>

namespace devtools {

NAMED_ENUM(ValidationState, none, waiting, testing, error, success)
enum class ValidationStyle { normal, error, success };

// A check that takes many frames, and draws how far it has come into the overlay. It outlives its routine.
class IValidation {
public:
    virtual ~IValidation() = default;

    virtual engine::Routine StartValidation() = 0;
    virtual void DrawStatus() const = 0;

protected:
    static void DrawLine(const std::string& text, ValidationStyle style);
};

}
