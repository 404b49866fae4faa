#include "server/relay/Peers.h"

#include <algorithm>
#include <utility>

namespace server {
namespace {

constexpr size_t kMostPeers = 400;
constexpr size_t kMostUndelivered = 256;

}

Peer* Peers::Find(const core::MongoId& club)
{
    const auto found = _peers.find(club);
    return found == _peers.end() ? nullptr : &found->second;
}

bool Peers::IsFull() const { return _peers.size() >= kMostPeers; }

Peer& Peers::Add(const core::MongoId& club, Peer peer)
{
    OnChange(club);
    return _peers[club] = std::move(peer);
}

void Peers::Remove(const core::MongoId& club)
{
    OnChange(club);
    _peers.erase(club);
}

void Peers::RemoveAll()
{
    for (const auto& [club, peer] : std::exchange(_peers, {}))
        OnChange(club);
}

bool Peers::Tell(const core::MongoId& club, online::RelayNews news, double now)
{
    Peer* const peer = Find(club);
    if (!peer)
        return true;
    std::vector<online::RelayNews>& inbox = peer->Inbox;
    // The newest picture of a room says all, so nobody can fill another's inbox by coming and going.
    if (news.Kind == online::NewsKind::RoomChanged && !inbox.empty() && inbox.back().Kind == news.Kind)
        inbox.pop_back();
    const bool fits = inbox.size() < kMostUndelivered;
    if (fits)
        inbox.push_back(std::move(news));
    else
        peer->SilentAt = now;
    OnChange(club);
    return fits;
}

const std::pair<const core::MongoId, Peer>* Peers::NextToFallSilent() const
{
    const auto first =
        std::ranges::min_element(_peers, {}, [](const auto& peer) { return peer.second.SilentAt; });
    return first == _peers.end() ? nullptr : &*first;
}

}
