#pragma once

#include "engine/base/Values.h"

#include <map>
#include <string>

namespace net {

// One text.
struct GetLocalizationResponse {
    std::string hash; // the key that was asked for
    std::string value;

    static const engine::Table kTable;
};

// A part of the table of texts, by their keys. "empty_count" may stand among them and is none.
struct GetLocalizationTableResponse {
    std::map<std::string, std::string> Loca;

    static const engine::Table kTable;
};

}
