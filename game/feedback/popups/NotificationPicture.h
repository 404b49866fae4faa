#pragma once

namespace feedback {

struct StandardNotificationData;

// A component of the standard popup that draws something of a subject in place of the icon, such as a
// portrait.
class INotificationPicture {
public:
    virtual ~INotificationPicture() = default;
    // Shows its object if the data has something for it, and else hides it. Returns whether it is shown.
    virtual bool ShowPicture(const StandardNotificationData& data) = 0;
};

}
