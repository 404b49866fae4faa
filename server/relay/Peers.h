#pragma once

#include "model/online/RelayProtocol.h"

#include <functional>
#include <map>

namespace server {

// A game that is connected to the relay.
struct Peer {
    int Link = 0;
    bool HasSameRules = false;
    double SilentAt = 0; // when it counts as silent, unless it asks again
    std::string Address; // from which it has asked last
    std::string LeftRoom; // the room that it has last left for good
    std::vector<online::RelayNews> Inbox;
};

// The connected games by their clubs, and the news that wait for them.
class Peers {
public:
    // Is called with the club when a peer gets news or goes.
    std::function<void(const core::MongoId&)> OnChange;

    Peer* Find(const core::MongoId& club);
    bool IsFull() const;
    Peer& Add(const core::MongoId& club, Peer peer); // It takes the place of an older one.
    void Remove(const core::MongoId& club);
    void RemoveAll();

    // News for a club without a peer are dropped. A peer who lets too many pile up is silent from now on,
    // and then this returns false.
    bool Tell(const core::MongoId& club, online::RelayNews news, double now);
    // Returns the peer who will be silent first, or null when there is none.
    const std::pair<const core::MongoId, Peer>* NextToFallSilent() const;

private:
    std::map<core::MongoId, Peer> _peers;
};

}
