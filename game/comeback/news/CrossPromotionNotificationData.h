#pragma once

#include "comeback/news/BackendNotification.h"

#include <string>

namespace comeback {

// An advert: a picture that fills the screen and leads somewhere.
struct CrossPromotionNotificationData : BackendNotificationData {
    ui::WindowMode WindowMode() const override { return ui::WindowMode::None; }

    std::string ImageUrl; // the picture's path on the content network
    std::string HardImageURL; // a whole address, which takes the place of that path when it is set
    std::string TargetWindow; // The class of a window. The popup does not read it.
    std::string Link;
    std::string ColorValue; // of what the picture leaves free, as in HTML
};

}
