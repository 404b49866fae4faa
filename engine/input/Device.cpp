#include "engine/input/Device.h"

#include "engine/base/Log.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <memory>
#include <string_view>

namespace engine {

std::string SystemLanguage()
{
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> languages(SDL_GetPreferredLocales(), &SDL_free);
    return languages && languages->language ? languages->language : "";
}

bool OpenAddress(const std::string& address)
{
    // Addresses come from servers too: nothing that starts a program or opens a file.
    static constexpr std::array<std::string_view, 3> kAllowed{"https://", "http://", "mailto:"};
    const bool isAllowed = std::ranges::any_of(kAllowed, [&](std::string_view kind) {
        return address.starts_with(kind);
    }) && std::ranges::all_of(address, [](char c) { return static_cast<unsigned char>(c) > ' '; });
    if (!isAllowed) {
        Log(LogKind::Warning, "this address is not opened: " + address);
        return false;
    }
    return AddressOpener ? AddressOpener(address) : SDL_OpenURL(address.c_str()) == 0;
}

}
