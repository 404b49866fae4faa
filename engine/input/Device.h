#pragma once

#include <functional>
#include <string>

namespace engine {

// The language that this machine's user reads first: "de", "en"; empty when it tells none.
std::string SystemLanguage();

// Opens a page in the user's browser or writes a mail: only http, https and mailto. False when that fails.
bool OpenAddress(const std::string& address);

// A test sets this to hear of the addresses, which then reach no browser.
inline std::function<bool(const std::string& address)> AddressOpener;

}
