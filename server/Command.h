#pragma once

#include "engine/base/Json.h"
#include "server/Club.h"

#include <string>

namespace server {

// One command of the player: repeats on the server's record what the game did to its own. The module that it
// belongs to adds it in a file of its own:
//     const Command kSaveSettings("saveSettings", [](Club& club, const engine::JsonValue& entry, const
//     GameData&) {
//         engine::ReadJson(entry["settings"], club.User.Settings);
//         return Done();
//     });
// What throws leaves no trace and is refused, which ends the game for most commands. Answer what the game may
// ask and cannot have with a result of its own.
class Command {
public:
    using Effect = engine::JsonText (*)(Club& club, const engine::JsonValue& entry, const GameData& data);

    Command(const char* name, Effect effect);
    Command(const Command&) = delete;

    static Effect Find(const std::string& name); // null when nobody handles it
};

// All went well, and there is nothing more to tell.
inline engine::JsonText Done() { return {R"({"result":"Success"})"}; }

}
