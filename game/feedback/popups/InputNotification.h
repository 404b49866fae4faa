#pragma once

#include <string>

namespace feedback {

// What the popup "InputNotification" is besides an INotification: a standard popup with a text field. The
// action of one of its buttons finds it with a dynamic_cast.
class IInputNotification {
public:
    virtual ~IInputNotification() = default;
    virtual const std::string& InputText() const = 0;
};

}
