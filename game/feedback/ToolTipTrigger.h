#pragma once

#include "engine/scene/Component.h"

namespace feedback {

// Shows a tooltip for its object while that is pressed for long.
class BaseToolTipTrigger : public engine::Component {
public:
    virtual int Triggered() const = 0; // how often it did so
    virtual void HideToolTip() = 0;
};

}
