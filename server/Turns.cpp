#include "server/Turns.h"

#include <algorithm>

namespace server {

Turn::Turn(Turns& turns, std::string_view address)
    : _turns(turns)
    , _address(address)
{
    lock();
}

Turn::~Turn() { unlock(); }

void Turn::lock()
{
    std::unique_lock guard(_turns._mutex);
    auto& lines = _turns._lines;
    auto line = std::ranges::find_if(lines,
        [this](const auto& each) { return _address != kOwnAddress && each.front()->_address == _address; });
    if (line == lines.end())
        line = lines.emplace(line);
    line->push_back(this);
    _hasCome.wait(guard, [&] { return lines.front().front() == this; });
}

// The address goes behind those that have come meanwhile.
void Turn::unlock()
{
    const std::lock_guard guard(_turns._mutex);
    auto& lines = _turns._lines;
    lines.front().pop_front();
    if (lines.front().empty())
        lines.pop_front();
    else
        lines.splice(lines.end(), lines, lines.begin());
    if (!lines.empty())
        lines.front().front()->_hasCome.notify_one();
}

}
