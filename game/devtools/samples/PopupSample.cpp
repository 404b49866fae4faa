#include "devtools/samples/Sample.h"
#include "engine/base/Table.h"
#include "feedback/popups/PopupMessages.h"

namespace devtools {
namespace {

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
        feedback::NotificationConfig config{_type, {}, _type == "StandardNotification" ? Text() : Error()};
        for (const SampleButton& button : _buttons)
            config.Buttons.push_back({button.Label, {}, button.Type});
        config.Data->Title = _title;
        config.Data->Content = _content;
        config.Data->MayUseCloseButton = _mayUseCloseButton;
        core::ServiceLocator::Instance()->GetService<core::IMessageBus>()->Publish(
            feedback::ShowPopupMessage(this, config));
    }

    engine::Ref<feedback::INotificationData> Text() const
    {
        const auto data = engine::MakeRef<feedback::StandardNotificationData>();
        data->Icon = _icon;
        data->SubTitle = _subTitle;
        for (const int amount : _prices)
            data->Prices.push_back(
                {data->Prices.empty() ? economy::Currency::Default : economy::Currency::Premium, amount});
        return data;
    }

    engine::Ref<feedback::INotificationData> Error() const
    {
        const auto data = engine::MakeRef<feedback::ErrorNotificationData>();
        data->Icon = _icon;
        return data;
    }

    std::string _type = "StandardNotification", _title, _subTitle, _content, _icon;
    std::vector<SampleButton> _buttons;
    std::vector<int> _prices;
    bool _mayUseCloseButton = true;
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
    });

}
}
