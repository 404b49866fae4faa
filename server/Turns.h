#pragma once

#include "server/Addresses.h"

#include <condition_variable>
#include <deque>
#include <list>
#include <mutex>
#include <string>
#include <string_view>

namespace server {

class Turn;

// The lock under which requests are answered. The addresses that wait for it take turns, and each brings one
// request at a time. So a crowd of requests from one address delays the others by one request at most.
class Turns {
    friend Turn;

    std::mutex _mutex;
    std::list<std::deque<Turn*>> _lines; // one for each address; whoever is first in the first line has it
};

// Holds the lock from its beginning to its end. A condition variable that waits with it gives it back
// meanwhile.
class Turn {
public:
    // Each request of this machine has a line of its own.
    explicit Turn(Turns& turns, std::string_view address = kOwnAddress);
    ~Turn();
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

    void lock();
    void unlock();
    const std::string& Address() const { return _address; }

private:
    Turns& _turns;
    const std::string _address;
    std::condition_variable _hasCome;
};

}
