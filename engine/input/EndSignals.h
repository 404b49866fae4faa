#pragma once

#include "engine/scene/Runtime.h"

#include <csignal>
#include <map>

namespace engine {

// While it lives, SIGINT, SIGTERM and SIGHUP ask the program to quit, as closing its window does. Further
// signals change nothing, and one that the program was started to ignore stays ignored. Make it before the
// window.
class EndSignals {
public:
    explicit EndSignals(Runtime& runtime);
    ~EndSignals();
    EndSignals(const EndSignals&) = delete;
    EndSignals& operator=(const EndSignals&) = delete;

    static bool HasOneCome();

private:
    std::map<int, struct sigaction> _former; // by signal
    bool _hasAsked = false;
    Subscription _watching;
};

}
