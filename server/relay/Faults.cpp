#include "server/relay/Faults.h"

#include "server/Addresses.h"

namespace server {
namespace {

constexpr double kHour = 3600; // seconds
constexpr int kTooManyOfClub = 4;
constexpr int kTooManyOfAddress = 5;

}

void Faults::Note(const Caller& culprit, const core::MongoId& leftBehind, double now)
{
    std::erase_if(_counts, [now](const auto& each) { return now - each.second.Since >= kHour; });
    const auto count = [&](const std::string& clubOrAddress) {
        ++_counts.try_emplace(clubOrAddress, Count{now}).first->second.Faults;
    };
    count(culprit.Club.Value());
    if (culprit.Address.empty() || culprit.Address == kOwnAddress)
        return;
    count(culprit.Address);
    _avoidances[leftBehind] = {culprit.Address};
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

bool Faults::KeepApart(const Caller& one, const Caller& other, double now) const
{
    return HasTooMany(one, now) != HasTooMany(other, now) || Avoids(one.Club, other.Address)
        || Avoids(other.Club, one.Address);
}

int Faults::CountOf(const std::string& clubOrAddress, double now) const
{
    const auto found = _counts.find(clubOrAddress);
    return found != _counts.end() && now - found->second.Since < kHour ? found->second.Faults : 0;
}

bool Faults::HasTooMany(const Caller& caller, double now) const
{
    return CountOf(caller.Club.Value(), now) >= kTooManyOfClub
        || CountOf(caller.Address, now) >= kTooManyOfAddress;
}

bool Faults::Avoids(const core::MongoId& club, const std::string& address) const
{
    const auto found = _avoidances.find(club);
    return found != _avoidances.end() && found->second.Address == address;
}

}
