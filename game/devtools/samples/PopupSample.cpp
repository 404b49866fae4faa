/*
 * Opens one popup from values set in the scene and logs what its buttons return. Started builds
 * the request, with data that depends on the type, and publishes it on the message bus. Complete
 * then waits until the popup exists and changes it directly, moving in an extra object or hiding
 * the buttons for a while. The fields are set through the table, so a new popup scene needs no new
 * code.
 */
#include "devtools/samples/Sample.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Table.h"
#include "engine/scene/Runtime.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/popups/InputNotification.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/popups/PriceNotificationButton.h"
#include "model/club/VOAvatar.h"

namespace devtools {
namespace {

// One button as the scene describes it. It has a table of its own so that PopupSample can hold a
// list of them.
struct SampleButton {
    std::string Label;
    feedback::NotificationButtonType Type{};

    static const engine::Table kTable;
};

// Shows a popup without the rest of the game: tools/shot scenes/popups/error picture.png
class PopupSample final : public Sample {
public:
    static const engine::Table kTable;

private:
    void Started() override
    {
        // The data has to fit the type: standard and input popups share one kind, and any other
        // type gets the error data. Subtitle, prices, figure and values therefore have no effect
        // on those others.
        feedback::NotificationConfig config{_type, {}, IsStandard() ? Text() : Error()};
        for (const SampleButton& button : _buttons)
            config.Buttons.push_back({button.Label, LogInput, button.Type});
        // Price buttons are added after the plain ones, so they come last in the list. A press
        // logs the amount alone, without its currency.
        for (const economy::VOPrice& price : PricesOf(_priceButtons)) {
            config.Buttons.push_back(feedback::PriceNotificationButton(price, [](auto&, auto& chosen) {
                engine::Log(engine::LogKind::Log, "The price is " + std::to_string(chosen.Amount));
            }));
        }
        // These three fields belong to both kinds of data, so they are set here once.
        config.Data->Title = _title;
        config.Data->Content = _content;
        config.Data->MayUseCloseButton = _mayUseCloseButton;
        core::ServiceLocator::Instance()->GetService<core::IMessageBus>()->Publish(
            feedback::ShowPopupMessage(this, config));
        StartRoutine(Complete());
    }

    bool IsStandard() const { return _type == "StandardNotification" || _type == "InputNotification"; }

    // Every plain button calls this, but only a popup that offers text input leads to a log line.
    // For the others the cast gives null and nothing happens.
    static void LogInput(feedback::INotification& popup)
    {
        if (const auto* const asking = dynamic_cast<const feedback::IInputNotification*>(&popup))
            engine::Log(engine::LogKind::Log, "The text is " + asking->InputText());
    }

    // The first amount is in coins, and the others are in gems.
    static feedback::PriceList PricesOf(const std::vector<int>& amounts)
    {
        feedback::PriceList prices;
        // The list is empty only for the first amount, so 50, 3, 1 becomes 50 in the default
        // currency, then 3 and 1 in the premium one. No amounts give an empty list.
        for (const int amount : amounts)
            prices.push_back(
                {prices.empty() ? economy::Currency::Default : economy::Currency::Premium, amount});
        return prices;
    }

    // Does what no request can ask for, once the popup is open.
    engine::Routine Complete()
    {
        engine::Handle<feedback::BaseNotification> popup;
        // The request only goes out on the bus, so the popup is looked for again and again until
        // it is in the scene.
        co_await engine::Until([&] {
            popup = engine::Runtime::Current().FindFirst<feedback::BaseNotification>();
            return static_cast<bool>(popup);
        });
        if (_more) {
            // A scene that sets _more needs a popup with this child, as the result is used without
            // a check. The object is moved before it is switched on, so it first appears in its
            // final place.
            _more->SetParent(*popup->GetObject().FindChild("Body/Panel/More"));
            _more->SetActive(true);
        }
        // Zero, the default, means that the buttons are left alone.
        if (_hidesButtonsFor <= 0)
            co_return;
        popup->HideButtons();
        co_await engine::Seconds(_hidesButtonsFor);
        popup->ShowButtons();
    }

    engine::Ref<feedback::INotificationData> Text() const
    {
        const auto data = engine::MakeRef<feedback::StandardNotificationData>();
        data->Icon = _icon;
        data->SubTitle = _subTitle;
        data->Prices = PricesOf(_prices);
        if (_hasFigure)
            data->Avatar = engine::FromJson<engine::Ref<club::VOAvatar>>(R"({"shirt": {}})");
        // Four extra rows, each with its own value type, an amount as text and a caption.
        if (_hasValues) {
            using enum feedback::PopupValueType;
            data->AdditionalData = {{Money, "+450", "from the gate"}, {Premium, "+2", "from a sponsor"},
                {Xp, "+40", "for the club"}, {BreedingChance, "12%", "for a new mascot"}};
        }
        return data;
    }

    // Carries just the icon beyond the shared fields that Started sets.
    engine::Ref<feedback::INotificationData> Error() const
    {
        const auto data = engine::MakeRef<feedback::ErrorNotificationData>();
        data->Icon = _icon;
        return data;
    }

    std::string _type = "StandardNotification", _title, _subTitle, _content, _icon;
    std::vector<SampleButton> _buttons;
    std::vector<int> _prices, _priceButtons;
    bool _mayUseCloseButton = true, _hasFigure = false, _hasValues = false;
    float _hidesButtonsFor = 0; // seconds
    // Optional: when it is not set, Complete skips the move.
    engine::Handle<engine::Object> _more; // It is moved into the popup.
};

const engine::Table SampleButton::kTable = engine::Describe<SampleButton>(
    "SampleButton", {{"Label", &SampleButton::Label}, {"Type", &SampleButton::Type}});

const engine::Table PopupSample::kTable = engine::Describe<PopupSample, Sample>("PopupSample",
    {
        {"Type", &PopupSample::_type},
        {"Title", &PopupSample::_title},
        {"SubTitle", &PopupSample::_subTitle},
        {"Content", &PopupSample::_content},
        {"Icon", &PopupSample::_icon},
        {"Buttons", &PopupSample::_buttons},
        {"Prices", &PopupSample::_prices},
        {"MayUseCloseButton", &PopupSample::_mayUseCloseButton},
        {"PriceButtons", &PopupSample::_priceButtons},
        {"HasFigure", &PopupSample::_hasFigure},
        {"HasValues", &PopupSample::_hasValues},
        {"HidesButtonsFor", &PopupSample::_hidesButtonsFor},
        {"More", &PopupSample::_more},
    });

}
}
