#pragma once

#include "engine/base/Values.h"

#include <cstdint>
#include <string>

namespace engine {

// Something that the user is told at a certain time.
struct LocalNotification {
    int32_t Id = 0;
    int64_t Due = 0; // unix seconds by this machine's clock
    std::string Title;
    std::string Text; // plain
    std::string Colour; // "#FFC213", for desktops that colour their notifications
    bool HasSound = false;

    bool operator==(const LocalNotification&) const = default;
    static const Table kTable;
};

}
