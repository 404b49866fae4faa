#pragma once

#include "engine/base/Values.h"

#include <string>

namespace app {

// What a server answers to a change of the mail address.
struct ChangeEmailResponse {
    int Result = 0;
    std::string Email;

    static const engine::Table kTable;
};

}
