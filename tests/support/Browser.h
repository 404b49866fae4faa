#pragma once

#include "engine/input/Device.h"

#include <string>
#include <vector>

namespace test {

// Takes the place of the user's browser while it lives, and notes what it is asked to open.
struct Browser {
    Browser()
    {
        engine::AddressOpener = [this](const std::string& address) {
            Opened.push_back(address);
            return IsInstalled;
        };
    }
    ~Browser() { engine::AddressOpener = nullptr; }
    Browser(const Browser&) = delete;

    std::vector<std::string> Opened;
    bool IsInstalled = true;
};

}
