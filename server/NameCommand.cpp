#include "app/Settings.h"
#include "engine/base/Text.h"
#include "server/Command.h"

namespace server {
namespace {

constexpr size_t kLongestName = 100; // bytes

// What the player chose as his name. The password that travels beside it is always empty.
const Command kSetLoginPassword(
    "setLoginPassword", [](Club& club, const engine::JsonValue& entry, const GameData&) {
        const std::string_view name = engine::Trim(entry["login"].AsText());
        if (name.empty() || name.size() > kLongestName)
            throw engine::ArgumentError("this is no name");
        club.User.Username = name;
        club.User.Settings->AllowFriendRequests = true;
        club.User.Settings->UsernameValidated = true;
        return Done();
    });

}
}
