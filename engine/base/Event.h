#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

// Holds one subscription; letting go of it ends the subscription.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end)
        : _end(std::move(end))
    {
    }
    Subscription(Subscription&& other) noexcept
        : _end(std::exchange(other._end, nullptr))
    {
    }
    Subscription& operator=(Subscription&& other) noexcept
    {
        std::swap(_end, other._end);
        other.End();
        return *this;
    }
    ~Subscription() { End(); }

    void End()
    {
        if (const auto end = std::exchange(_end, nullptr))
            end();
    }
    explicit operator bool() const { return _end != nullptr; }

private:
    std::function<void()> _end;
};

// A list of handlers that are called in the order of their subscription. One that is ended during a call is
// not called any more; one that is added during a call is called from the next call on.
template <class... Arguments>
class Event {
public:
    using Handler = std::function<void(Arguments...)>;

    [[nodiscard]] Subscription Subscribe(Handler handler)
    {
        const auto entry = std::make_shared<Entry>(std::move(handler));
        _entries->push_back(entry);
        return Subscription([entries = std::weak_ptr(_entries), entry] {
            entry->ended = true;
            if (const auto list = entries.lock())
                std::erase(*list, entry);
        });
    }

    void operator()(Arguments... arguments) const
    {
        const auto snapshot = *_entries;
        for (const auto& entry : snapshot) {
            if (!entry->ended)
                entry->handler(arguments...);
        }
    }

    bool IsEmpty() const { return _entries->empty(); }

private:
    struct Entry {
        explicit Entry(Handler handler)
            : handler(std::move(handler))
        {
        }
        Handler handler;
        bool ended = false;
    };

    std::shared_ptr<std::vector<std::shared_ptr<Entry>>> _entries =
        std::make_shared<std::vector<std::shared_ptr<Entry>>>();
};

}
