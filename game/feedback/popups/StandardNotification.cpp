#include "engine/canvas/Pointers.h"
#include "engine/canvas/TextInput.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/popups/InputNotification.h"
#include "feedback/popups/NotificationPicture.h"
#include "feedback/popups/PopupDisplayViewModel.h"
#include "ui/lists/ListProvider.h"

namespace feedback {
namespace {

// A text with what else the request brings: most of what the game tells and asks.
class StandardNotification : public AbstractNotification<StandardNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const StandardNotificationData& data) override
    {
        _onClose = data.OnClose;
        bool hasPicture = false;
        for (const auto& picture : _pictures)
            hasPicture = picture->ShowPicture(data) || hasPicture;
        _frame->SetIcon(hasPicture ? "" : data.Icon);
        _subTitle->SetText(data.SubTitle);
        _subTitle->GetObject().SetActive(!data.SubTitle.empty());
        _priceList->Show<PriceDisplayConfig>(data.Prices, [&](auto& view, auto& price) {
            view.Type = data.PricesAreGains ? PriceBuyType::Sell : PriceBuyType::Buy;
            view.SetPrice(price);
        });
        if (_values) {
            _values->Show<PopupDisplayViewModel>(
                data.AdditionalData, [](auto& row, auto& value) { row.SetData(value); });
            _values->GetObject().SetActive(!data.AdditionalData.empty());
        }
    }

    // A prefab can only add behind what it includes, but the pictures belong before the texts.
    void OnAwake() override
    {
        AbstractNotification::OnAwake();
        for (const auto& picture : _pictures)
            dynamic_cast<engine::Component&>(*picture).GetObject().SetSiblingIndex(0);
    }

    engine::Handle<engine::Label> _subTitle;
    std::vector<engine::Handle<INotificationPicture>> _pictures;
    engine::Handle<ui::ListConfig> _priceList, _values; // A prefab may leave out the second.
};

const engine::Table StandardNotification::kTable =
    engine::Describe<StandardNotification, BaseNotification>("StandardNotification",
        {
            {"SubTitle", &StandardNotification::_subTitle},
            {"Pictures", &StandardNotification::_pictures},
            {"PriceList", &StandardNotification::_priceList},
            {"Values", &StandardNotification::_values},
        });

class InputNotification final : public StandardNotification, public IInputNotification {
public:
    const std::string& InputText() const override { return _input->Text(); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        StandardNotification::Init();
        _input->SetText("");
        if (engine::Pointers* const pointers = engine::Pointers::Find())
            pointers->Select(&_input->GetObject());
    }

    engine::Handle<engine::TextInput> _input;
};

const engine::Table InputNotification::kTable = engine::Describe<InputNotification, StandardNotification>(
    "InputNotification", {{"Input", &InputNotification::_input}});

// The same under a name of its own, by which others tell the offer of stamina from other popups.
class RefillStaminaNotification final : public StandardNotification {
public:
    static const engine::Table kTable;
};

const engine::Table RefillStaminaNotification::kTable =
    engine::Describe<RefillStaminaNotification, StandardNotification>("RefillStaminaNotification");

}
}
