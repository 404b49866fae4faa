#pragma once

#include "engine/base/Ref.h"

#include <utility>
#include <vector>

namespace core {

// Notices changes of values that tell nobody, by reading them in each update.
class Watcher {
public:
    class IWatchTarget {
    public:
        virtual ~IWatchTarget() = default;
        void RemoveLater() { _toBeRemoved = true; } // It leaves at the end of the next or the running update.
        bool IsToBeRemoved() const { return _toBeRemoved; }
        virtual void Evaluate() = 0;

    private:
        bool _toBeRemoved = false;
    };
    using Target = engine::Ref<IWatchTarget>;

    // `monitor` returns the value and is first called here; `onChange` gets the old value and the new one. A
    // target that a handler adds is first evaluated in the next update.
    template <class Monitor, class Handler>
    Target Watch(Monitor monitor, Handler onChange)
    {
        const Target target =
            engine::MakeRef<WatchTarget<Monitor, Handler>>(std::move(monitor), std::move(onChange));
        _targets.push_back(target);
        return target;
    }

    void Update();
    // Called by a handler it acts as RemoveLater. Otherwise `evalFirst` lets it report a last change.
    void Remove(const Target& target, bool evalFirst);

private:
    template <class Monitor, class Handler>
    class WatchTarget final : public IWatchTarget {
    public:
        WatchTarget(Monitor eval, Handler handler)
            : _eval(std::move(eval))
            , _handler(std::move(handler))
            , _state(_eval())
        {
        }

        void Evaluate() override
        {
            const Value value = _eval();
            const bool staysNaN = value != value && _state != _state;
            if (value != _state && !staysNaN)
                _handler(std::exchange(_state, value), value);
        }

    private:
        using Value = std::remove_cvref_t<std::invoke_result_t<Monitor&>>;

        Monitor _eval;
        Handler _handler;
        Value _state;
    };

    void Evaluate(const std::vector<Target>& targets);

    bool _updating = false;
    std::vector<Target> _targets;
};

}
