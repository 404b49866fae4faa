#include "engine/input/EndSignals.h"

#include "engine/input/Input.h"

#include <atomic>
#include <utility>

namespace engine {
namespace {

std::atomic<bool> hasOneCome = false;

}

EndSignals::EndSignals(Runtime& runtime)
    : _watching(runtime.OnPhase(Phase::Input, [this, &runtime] {
        if (!hasOneCome || std::exchange(_hasAsked, true))
            return;
        if (WindowNotices::Current().QuitAsked.IsEmpty())
            runtime.Quit();
        else
            WindowNotices::Current().QuitAsked();
    }))
{
    struct sigaction noting = {};
    noting.sa_handler = [](int) { hasOneCome = true; };
    noting.sa_flags = SA_RESTART;
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        sigaction(signal, nullptr, &_former[signal]);
        if (_former[signal].sa_handler != SIG_IGN)
            sigaction(signal, &noting, nullptr);
    }
}

EndSignals::~EndSignals()
{
    for (const auto& [signal, action] : _former)
        sigaction(signal, &action, nullptr);
    hasOneCome = false;
}

bool EndSignals::HasOneCome() { return hasOneCome; }

}
