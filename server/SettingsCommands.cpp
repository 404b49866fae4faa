#include "app/Settings.h"
#include "server/Command.h"

namespace server {
namespace {

const Command kSaveSettings("saveSettings", [](Club& club, const engine::JsonValue& entry, const GameData&) {
    engine::ReadJson(entry["settings"], *club.User.Settings);
    return Done();
});

}
}
