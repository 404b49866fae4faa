#pragma once

#include "engine/base/Values.h"

#include <string>

namespace net {

// Which template set is wanted: the server gives each by one method of one of its services.
struct TemplateSetName {
    std::string service;
    std::string method;
    bool LoadedFromCache = false;

    static const engine::Table kTable;
};

}
