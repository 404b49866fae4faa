/*
 * Publishes one popup message built from the fields of a scene component, with or without a
 * running game. Created supplies a message bus, an input manager and a UI manager when no service
 * locator exists yet, and Started relies on a locator being there. Started then picks the kind of
 * data by _type, adds the parts common to both kinds and publishes the result.
 */
#include "engine/base/Table.h"
#include "engine/scene/Component.h"
#include "feedback/PopupMessages.h"
#include "ui/UIManager.h"
#include "world/InputManager.h"

#include <optional>

namespace devtools {
namespace {

struct SampleButton {
    std::string Label;
    feedback::NotificationButtonType Type{};

    static const engine::Table kTable;
};

// Shows a popup without the rest of the game: tools/shot scenes/popups/error picture.png
class PopupSample final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Created() override
    {
        // Inside a running game its services are used, and _services stays empty.
        if (core::ServiceLocator::Instance())
            return;
        _services.emplace();
        _services->RegisterSingleton(core::MakeMessageBus);
        _services->RegisterSingleton(world::MakeInputManager);
        _services->RegisterSingleton(ui::MakeUIManager);
        // The locator is set only after the three registrations, so whoever finds it can ask for
        // any of them.
        core::ServiceLocator::SetInstance(*_services);
    }

    void Started() override
    {
        // Only the exact text "StandardNotification" selects Text. Any other type gets the error
        // data, which leaves _subTitle and _prices unused.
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
        // The currency follows from the position: the first price is in Default, each later one in
        // Premium. Prices of 500 and 20 thus become 500 Default and 20 Premium.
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

    std::optional<core::ServiceManager> _services; // when there is no game around it
    std::string _type = "StandardNotification", _title, _subTitle, _content, _icon;
    std::vector<SampleButton> _buttons;
    std::vector<int> _prices;
    bool _mayUseCloseButton = true;
};

const engine::Table SampleButton::kTable = engine::Describe<SampleButton>(
    "SampleButton", {{"Label", &SampleButton::Label}, {"Type", &SampleButton::Type}});

const engine::Table PopupSample::kTable = engine::Describe<PopupSample, engine::Component>("PopupSample",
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
