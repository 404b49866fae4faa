/*
 * Keeps the register that methods enter on construction and Find searches, and loads the club that
 * a call works on. LoadClub first rejects a session that was replaced, then reads the record, and
 * last resets what belongs to a single request.
 */
#include "server/Method.h"

#include "engine/base/Table.h"
#include "server/GameData.h"
#include "server/LogFile.h"

#include <fmt/format.h>

namespace server {
namespace {

// Methods are constants in several files, whose order of construction is open, so the map is made
// on first use.
std::map<std::string, const Method*>& All()
{
    static std::map<std::string, const Method*> all;
    return all;
}

}

Method::Method(const char* name, Repeated repeated, Answer answer)
    : WhenRepeated(repeated)
    , Run(answer)
{
    if (!All().emplace(name, this).second)
        throw engine::Error(std::string("two methods are called ") + name);
}

const Method* Method::Find(const std::string& name)
{
    const auto found = All().find(name);
    return found == All().end() ? nullptr : found->second;
}

Club Call::LoadClub() const
{
    if (Session.Replaced)
        throw CallError("the same player has logged in elsewhere", CallError::kDuplicateLogin);
    std::optional<Club> club;
    if (!Session.Club.empty())
        club = Store.Load(Session.Club);
    // Load gives nothing for a damaged record as for a missing one; Has tells them apart.
    if (!club && Store.Has(Session.Club)) {
        Log.Write(fmt::format("the record of the club {} is damaged", Session.Club));
        throw DamagedClub(std::string(Data.TextsIn(Session.Language).Get("login_result_damaged_club")));
    }
    if (!club)
        throw CallError("nobody is logged in", CallError::kNoLongerLoggedIn);
    if (ReturnFromFuture(*club))
        Store.Save(engine::DeepClone(*club)); // The next request must not find another present.
    club->Templates = Data.Templates();
    club->Now = core::EpochTime::NOW();
    club->IsDevelopment = IsDevelopment;
    club->Unpaid = 0;
    club->HasHeardNews = false;
    club->TakeMessages();
    return std::move(*club);
}

}
