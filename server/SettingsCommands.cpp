#include "app/Settings.h"
#include "engine/base/Text.h"
#include "server/Command.h"

namespace server {
namespace {

constexpr size_t kLongestName = 40; // letters

const Command kSaveSettings("saveSettings", [](Club& club, const engine::JsonValue& entry, const GameData&) {
    engine::ReadJson(entry["settings"], *club.User.Settings);
    return Done();
});

// The player chooses his name. There are no passwords here.
const Command kSetLoginPassword(
    "setLoginPassword", [](Club& club, const engine::JsonValue& entry, const GameData&) {
        const std::u32string name = engine::ToCodePoints(engine::Trim(entry["login"].AsText()));
        if (name.empty())
            throw engine::Error("a name has letters");
        club.User.Username = engine::ToUtf8(name.substr(0, kLongestName));
        club.User.Settings->UsernameValidated = true;
        club.User.Settings->AllowFriendRequests = true;
        return Done();
    });

}
}
