#include "server/relay/Faults.h"

#include "server/Addresses.h"

namespace server {
namespace {

constexpr double kHour = 3600; // seconds
constexpr int kTooManyOfClub = 4;
constexpr int kTooManyOfAddress = 5;
constexpr int kTooManyTowardsOne = 5;

// Returns the name under which a club's faults towards another are counted.
std::string Towards(const core::MongoId& culprit, const core::MongoId& leftBehind)
{
    return culprit.Value() + " " + leftBehind.Value();
}

}

void Faults::Note(const Caller& culprit, const core::MongoId& leftBehind, double now)
{
    std::erase_if(_counts, [now](const auto& each) { return now - each.second.Since >= kHour; });
    const auto count = [&](const std::string& whose) {
        ++_counts.try_emplace(whose, Count{now}).first->second.Faults;
    };
    count(culprit.Club.Value());
    count(Towards(culprit.Club, leftBehind));
    if (culprit.Address.empty() || culprit.Address == kOwnAddress)
        return;
    count(culprit.Address);
    _avoidances[leftBehind] = {culprit.Address, now};
}

void Faults::BeginSearch(const core::MongoId& club)
{
    if (const auto found = _avoidances.find(club); found != _avoidances.end())
        found->second.IsSearching = true;
}

void Faults::EndSearch(const core::MongoId& club)
{
    if (const auto found = _avoidances.find(club); found != _avoidances.end() && found->second.IsSearching)
        _avoidances.erase(found);
}

bool Faults::KeepApart(const Caller& host, const Caller& guest, double now) const
{
    const bool mayComeBack = CountOf(Towards(guest.Club, host.Club), now) == 1;
    return HasTooMany(host, now) != HasTooMany(guest, now) || Avoids(guest.Club, host.Address, now)
        || (Avoids(host.Club, guest.Address, now) && !mayComeBack);
}

bool Faults::AreAtOdds(const core::MongoId& one, const core::MongoId& other, double now) const
{
    return CountOf(Towards(one, other), now) >= kTooManyTowardsOne
        || CountOf(Towards(other, one), now) >= kTooManyTowardsOne;
}

int Faults::CountOf(const std::string& whose, double now) const
{
    const auto found = _counts.find(whose);
    return found != _counts.end() && now - found->second.Since < kHour ? found->second.Faults : 0;
}

bool Faults::HasTooMany(const Caller& caller, double now) const
{
    return CountOf(caller.Club.Value(), now) >= kTooManyOfClub
        || CountOf(caller.Address, now) >= kTooManyOfAddress;
}

bool Faults::Avoids(const core::MongoId& club, const std::string& address, double now) const
{
    const auto found = _avoidances.find(club);
    return found != _avoidances.end() && found->second.Address == address
        && now - found->second.Since < kHour;
}

}
