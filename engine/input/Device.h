#pragma once

#include <string>

namespace engine {

// The language that this machine's user reads first: "de", "en"; empty when it tells none.
std::string SystemLanguage();

// Opens a page in the user's browser or writes a mail: only http, https and mailto. False when that fails.
bool OpenAddress(const std::string& address);

}
