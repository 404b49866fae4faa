#include "support/Clubs.h"

#include "engine/base/Files.h"
#include "server/Club.h"
#include "server/GameData.h"

namespace test {

model::Club NewClub()
{
    static const server::GameData data(engine::content::Folder().parent_path() / "data");
    model::Club club = server::NewClub(data);
    club.Now = Footballer(club, 0).LastStaminaRefill;
    return club;
}

void Wait(model::Club& club, int64_t seconds) { club.Now = core::EpochTime(club.Now.ToLong() + seconds); }

}
