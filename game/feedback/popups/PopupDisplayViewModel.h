#pragma once

#include "engine/canvas/Label.h"
#include "feedback/popups/NotificationData.h"

namespace feedback {

// Shows one extra value of a popup: the icon of its kind, the value, and what it is. Any part may be left
// out.
class PopupDisplayViewModel final : public engine::Component {
public:
    const PopupDisplayData& Data() const { return _data; }
    void SetData(const PopupDisplayData& data);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _moneyIcon, _premiumIcon, _xpIcon, _breedingIcon;
    engine::Handle<engine::Label> _value, _description;
    PopupDisplayData _data;
};

}
