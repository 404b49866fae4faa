#include "park/office/EmployeeViews.h"

#include "core/DateUtils.h"
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/popups/BaseNotification.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"

namespace park {
namespace {

using core::Loca;

std::string KeyOf(EmployeeType type) { return engine::ToLower(engine::NameOf(type)); }
std::string DescriptionOf(EmployeeType type)
{
    return Loca::Get("employee_type_" + KeyOf(type) + "_add_description");
}

// The card of somebody who can be hired. Its button is reported upwards as "OnHireEmployee".
class EmployeeTemplateViewModel final : public engine::Component {
public:
    // The cards of a popup are bronze, silver and gold, in their order.
    void Show(const engine::Ref<VOEmployeeTemplate>& employee, int rank)
    {
        _template = employee;
        ui::PaintCard(_card, rank == 0 ? "bronze" : rank == 1 ? "silver" : "gold");
        ui::SetIcon(_icon, IconName(*employee));
        _name->SetText(NameTranslation(*employee));
        _bonus->SetText(BonusTranslation(*employee));
        _price->SetPrice(employee->Price.First());
    }

    static const engine::Table kTable;

private:
    void OnHire() { GetObject().SendUpwards("OnHireEmployee", _template); }

    engine::Handle<engine::Image> _card, _icon;
    engine::Handle<engine::Label> _name, _bonus;
    engine::Handle<feedback::PriceDisplayConfig> _price;
    engine::Ref<VOEmployeeTemplate> _template;
};

const engine::Table EmployeeTemplateViewModel::kTable =
    engine::Describe<EmployeeTemplateViewModel, engine::Component>("EmployeeTemplateViewModel",
        {
            {"Card", &EmployeeTemplateViewModel::_card},
            {"Icon", &EmployeeTemplateViewModel::_icon},
            {"Name", &EmployeeTemplateViewModel::_name},
            {"Bonus", &EmployeeTemplateViewModel::_bonus},
            {"Price", &EmployeeTemplateViewModel::_price},
        },
        {{"OnHire", &EmployeeTemplateViewModel::OnHire}});

class BuyEmployeeNotification final : public feedback::AbstractNotification<BuyEmployeeNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const BuyEmployeeNotificationData& data) override
    {
        _frame->SetTitle(Loca::Get("employee_hire_title_" + KeyOf(data.Type)));
        _frame->SetText(DescriptionOf(data.Type));
        _frame->SetIcon("icon_employee_" + KeyOf(data.Type));
        _listConfig->Show<EmployeeTemplateViewModel>(
            core::EnsuredService<IEmployeeManager>()->GetTemplates(data.Type),
            [](auto& card, auto& employee, int rank) { card.Show(employee, rank); });
        _onChosen = data.OnChosen;
    }

    void OnHireEmployee(const engine::Ref<VOEmployeeTemplate>& employee)
    {
        if (!IsOpen())
            return;
        _onClose = [onChosen = _onChosen, employee](auto&) { onChosen(*employee); };
        Close();
    }

    engine::Handle<ui::ListConfig> _listConfig;
    std::function<void(const VOEmployeeTemplate&)> _onChosen;
};

const engine::Table BuyEmployeeNotification::kTable =
    engine::Describe<BuyEmployeeNotification, feedback::BaseNotification>("BuyEmployeeNotification",
        {{"ListConfig", &BuyEmployeeNotification::_listConfig}},
        {{"OnHireEmployee", &BuyEmployeeNotification::OnHireEmployee}});

}

const engine::Table EmployeeSlotViewModel::kTable =
    engine::Describe<EmployeeSlotViewModel, engine::Component>("EmployeeSlotViewModel",
        {
            {"Icon", &EmployeeSlotViewModel::_icon},
            {"Name", &EmployeeSlotViewModel::_name},
            {"Description", &EmployeeSlotViewModel::_description},
            {"Countdown", &EmployeeSlotViewModel::_countdown},
            {"Occupied", &EmployeeSlotViewModel::_occupied},
            {"Empty", &EmployeeSlotViewModel::_empty},
        },
        {{"OnAdd", &EmployeeSlotViewModel::OnAdd}});

void EmployeeSlotViewModel::Show(EmployeeType type)
{
    _type = type;
    const engine::Ref<VOEmployee> employee = _employees->GetEmployee(type);
    _occupied->SetActive(static_cast<bool>(employee));
    _empty->SetActive(!employee);
    _icon->SetGrey(!employee);
    if (!employee) {
        ui::SetIcon(_icon, "icon_employee_" + KeyOf(type));
        _name->SetText(Loca::Get("employee_type_" + KeyOf(type) + "_name"));
        _description->SetText(DescriptionOf(type));
        return;
    }
    const VOEmployeeTemplate& hired = *_employees->GetTemplate(*employee);
    ui::SetIcon(_icon, IconName(hired));
    _name->SetText(NameTranslation(hired));
    _description->SetText(BonusTranslation(hired));
    _countdown->SetText(
        core::DateUtils::timeSpanString(static_cast<double>(employee->ExpirationTime.GetRemainingSeconds())));
}

void EmployeeSlotViewModel::OnAdd() { GetObject().SendUpwards("OnAddEmployee", _type); }

}
