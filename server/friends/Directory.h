#pragma once

#include "server/Club.h"
#include "server/Database.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

// What is needed of every club to find it by its name and to suggest it, without reading its record. The
// store keeps it up to date, also while the server runs without friends.
namespace server::directory {

struct Listing {
    std::string Club;
    std::string Name; // It is empty until the player has chosen one.
    int Level = 0;
    int Slots = 0;
    bool TakesInvitations = false;
};

void Note(Database& tables, const Club& club);
void NoteMissing(Database& tables); // Lists the clubs that were stored before there was a directory.
void Forget(Database& tables, std::string_view club);

std::optional<Listing> Find(Database& tables, std::string_view club);
// Returns the clubs that have chosen this name, in whatever case, but at most two.
std::vector<Listing> FindByName(Database& tables, std::string_view name);
// Returns so many named clubs that take invitations and fit, the nearest in level first.
std::vector<Listing> Nearest(
    Database& tables, int level, size_t most, const std::function<bool(const Listing&)>& fits);

}
