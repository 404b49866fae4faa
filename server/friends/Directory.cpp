#include "server/friends/Directory.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "model/app/AccountChanges.h"
#include "model/app/Settings.h"
#include "server/Store.h"

#include <algorithm>
#include <cstdlib>

namespace server::directory {
namespace {

const Schema kDirectory("directory",
    {
        "CREATE TABLE directory (club TEXT PRIMARY KEY, name TEXT, level INTEGER, slots INTEGER, "
        "is_open INTEGER, folded TEXT) WITHOUT ROWID",
        "CREATE INDEX directory_by_name ON directory (folded)",
        "CREATE INDEX directory_by_level ON directory (is_open, level)",
        "DELETE FROM directory", // The names were folded otherwise; NoteMissing lists the clubs again.
    });

// Returns what is seen of the name, in small letters of the Latin, Greek and Cyrillic alphabets. The names of
// older clubs may hold letters that no new one can have.
std::string Folded(std::string_view name)
{
    std::u32string letters = engine::ToCodePoints(name);
    std::erase_if(letters, app::ShapesOthers);
    letters = engine::ToCodePoints(app::NameFrom(engine::ToUtf8(letters)));
    for (char32_t& c : letters) {
        const auto isIn = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
        if (isIn(U'A', U'Z') || isIn(U'À', U'Ö') || isIn(U'Ø', U'Þ') || isIn(U'Α', U'Ω') || isIn(U'А', U'Я'))
            c += 0x20;
        else if (isIn(U'Ѐ', U'Џ'))
            c += 0x50;
        else if (isIn(U'Ā', U'ķ') || isIn(U'Ŋ', U'ŷ')) // Here each capital stands before its small letter.
            c |= 1;
        else if (isIn(U'Ĺ', U'ň') || isIn(U'Ź', U'ž'))
            c += c & 1;
    }
    return engine::ToUtf8(letters);
}

Listing ListingOf(const Database::Rows& row)
{
    return {row.Text(0), row.Text(1), static_cast<int>(row.Integer(2)), static_cast<int>(row.Integer(3)),
        row.Integer(4) != 0};
}

}

void Note(Database& tables, const Club& club)
{
    const app::GetUserResponse& user = *club.User;
    const std::string name = user.Settings && user.Settings->UsernameValidated ? user.Username : "";
    const bool isOpen = !name.empty() && user.Settings->AllowFriendRequests;
    tables.Run("INSERT INTO directory VALUES (?1, ?2, ?3, ?4, ?5, ?6) ON CONFLICT DO UPDATE "
               "SET name = ?2, level = ?3, slots = ?4, is_open = ?5, folded = ?6 "
               "WHERE (name, level, slots, is_open) <> (?2, ?3, ?4, ?5)",
        {user.Id.Value(), name, int64_t{user.CurrentLevel}, int64_t{user.MaxFriendSlots}, int64_t{isOpen},
            Folded(name)});
}

void NoteMissing(Database& tables)
{
    Database::Rows rows =
        tables.Find("SELECT record FROM clubs WHERE id NOT IN (SELECT club FROM directory)");
    while (rows.Next()) {
        try {
            if (const Club club = engine::FromJson<Club>(rows.Text(0)); club.User)
                Note(tables, club);
        } catch (const engine::JsonError&) {
            // A damaged record stays unlisted, and keeps no other club from playing.
        }
    }
}

void Forget(Database& tables, std::string_view club)
{
    tables.Run("DELETE FROM directory WHERE club = ?", {club});
}

std::optional<Listing> Find(Database& tables, std::string_view club)
{
    Database::Rows rows = tables.Find("SELECT * FROM directory WHERE club = ?", {club});
    return rows.Next() ? std::optional(ListingOf(rows)) : std::nullopt;
}

std::vector<Listing> FindByName(Database& tables, std::string_view name)
{
    const std::string folded = Folded(name);
    std::vector<Listing> found;
    Database::Rows rows = tables.Find("SELECT * FROM directory WHERE folded = ? LIMIT 2", {folded});
    while (!name.empty() && rows.Next())
        found.push_back(ListingOf(rows));
    return found;
}

std::vector<Listing> Nearest(
    Database& tables, int level, size_t most, const std::function<bool(const Listing&)>& fits)
{
    std::vector<Listing> found;
    for (const char* const upOrDown :
        {"SELECT * FROM directory WHERE is_open = 1 AND level >= ? ORDER BY level",
            "SELECT * FROM directory WHERE is_open = 1 AND level < ? ORDER BY level DESC"}) {
        const size_t enough = found.size() + most;
        Database::Rows rows = tables.Find(upOrDown, {int64_t{level}});
        while (found.size() < enough && rows.Next()) {
            if (Listing listing = ListingOf(rows); fits(listing))
                found.push_back(std::move(listing));
        }
    }
    std::ranges::stable_sort(
        found, {}, [level](const Listing& club) { return std::abs(club.Level - level); });
    found.resize(std::min(found.size(), most));
    return found;
}

}
