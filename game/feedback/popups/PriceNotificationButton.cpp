#include "feedback/popups/PriceNotificationButton.h"

namespace feedback {

PriceNotificationButton::PriceNotificationButton(
    const economy::VOPrice& price, PriceNotificationDelegate action)
    : NotificationButton{
        std::to_string(price.Amount), [price, action = std::move(action)](INotification& popup) {
            if (action)
                action(popup, price);
        }}
{
    if (price.Currency == economy::Currency::Default)
        Label = "<sprite name=\"icon_money\"> " + Label;
    else if (price.Currency == economy::Currency::Premium)
        Label = "<sprite name=\"icon_diamond\"> " + Label;
}

}
