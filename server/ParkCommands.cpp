#include "engine/base/Json.h"
#include "model/app/VORewardCalendarData.h"
#include "server/Command.h"

namespace server {
namespace {

// Comes every minute while somebody plays, and tells him when a new day has begun.
const Command kUpdateParkSimulation("updateParkSimulation", [](Club& club, const engine::JsonValue&, Call&) {
    const bool isNewDay = BeginDay(club);
    engine::JsonWriter json;
    json.BeginObject().Key("day_changed").Bool(isNewDay).Key("calendar_advanced").Bool(isNewDay);
    json.Key("calendar_data").Value(club.User->RewardCalendar).EndObject();
    return engine::JsonText{json.Take()};
});

}
}
