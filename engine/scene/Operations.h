#pragma once

#include "engine/base/Event.h"
#include "engine/base/Table.h"
#include "engine/scene/Component.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Runs the operation of that name on one component; false when it has none that fits. An operation that takes
// nothing fits every call; a Ref or Handle to a derived class fits one to its base.
bool CallOperation(Component& target, std::string_view name, const ValueType* type = nullptr,
    const void* argument = nullptr);

// Whether the class or one of its bases has an operation of that name.
bool HasOperation(const Table& table, std::string_view name);

// What a control does when it is used, as a field of the control: written "path:Component.Operation", or
// "path:Component.Operation(constant)", several separated by ";". More handlers can be added by code.
class Binding {
public:
    struct Call {
        Handle<Component> Target;
        std::string Operation;
        std::string Constant; // text of the constant argument
        bool HasConstant = false;

        static const Table kTable;
    };

    std::vector<Call> Calls;

    // With the control's value, or without one.
    void operator()() const { Invoke(nullptr, nullptr); }
    template <class A>
    void operator()(const A& value) const
    {
        Invoke(ValueTypeOf<A>(), &value);
    }

    // A handler from code, kept as long as the subscription.
    [[nodiscard]] Subscription Subscribe(std::function<void()> handler)
    {
        return _handlers.Subscribe(std::move(handler));
    }

    static const Table kTable;

private:
    void Invoke(const ValueType* type, const void* value) const;

    Event<> _handlers;
};

// Whether the constant can be what the operation takes.
bool TakesConstant(const Binding::Call& call);

}
