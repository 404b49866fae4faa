#pragma once

#include "engine/scene/Component.h"

#include <string>

namespace feedback {

// Shows a tooltip for its object while that is pressed for long.
class BaseToolTipTrigger : public engine::Component {
public:
    virtual int Triggered() const = 0; // how often it did so
    virtual void HideToolTip() = 0;
};

// What a tooltip says, when the object that it belongs to knows better than the prefab.
class ITextToolTipProvider {
public:
    virtual ~ITextToolTipProvider() = default;
    virtual std::string ToolTipTitle() const = 0;
    virtual std::string ToolTipText() const = 0;
};

}
