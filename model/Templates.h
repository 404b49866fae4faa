#pragma once

#include "engine/base/Values.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Declared only, because every change includes this file. Include the record that you read.
namespace club {
struct GetAvatarTemplatesResponse;
}

namespace model {

// What all clubs share and nobody changes, as the data folder has it. The server reads it when it starts, the
// game before its services start. The keys of its table name the sets: "products.getProducts".
struct Templates {
    std::map<std::string, float> Constants;
    engine::Ref<club::GetAvatarTemplatesResponse> Avatars;

    float Constant(std::string_view name) const; // Throws when there is none of this name.

    static const engine::Table kTable;
};

}
