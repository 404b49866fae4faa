#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "feedback/popups/NotificationData.h"
#include "park/office/EmployeeManager.h"

#include <functional>

namespace park {

// Asks the BuyEmployeeNotification whom to hire for one place on the staff.
struct BuyEmployeeNotificationData : feedback::BaseNotificationData {
    ui::WindowMode WindowMode() const override
    {
        return ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance;
    }

    EmployeeType Type{};
    // Runs as the popup closes, and not at all when the player has chosen nobody.
    std::function<void(const VOEmployeeTemplate&)> OnChosen;
};

// Shows who holds one place on the staff and for how long, on styles/Employee. The button of a vacant place
// is reported upwards as "OnAddEmployee".
class EmployeeSlotViewModel final : public engine::Component {
public:
    void Show(EmployeeType type);

    static const engine::Table kTable;

private:
    void OnAdd();

    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Label> _name, _description, _countdown;
    engine::Handle<engine::Object> _occupied, _empty;
    EmployeeType _type{};
    core::EnsuredService<IEmployeeManager> _employees;
};

}
