/*
 * Finds operations by name in the class tables and runs them on components. CallOn looks for an
 * operation that takes the given value, while CallWithConstant reads the value from text into the
 * shape an operation wants. Binding::Invoke chooses between the two for each of its calls and then
 * runs the handlers from code. Both searches go from a class to its bases and shift the object
 * pointer along.
 */
#include "engine/scene/Operations.h"

#include "engine/base/Log.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace engine {

const Table Binding::Call::kTable = Describe<Binding::Call>("BindingCall",
    {
        {"Target", &Call::Target},
        {"Operation", &Call::Operation},
        {"Constant", &Call::Constant},
        {"HasConstant", &Call::HasConstant},
    });

// Since Target can be reached through Calls, Copier turns the targets of a copied binding to the
// new tree. Handlers from code are not in the table.
const Table Binding::kTable = Describe<Binding>("Binding", {{"Calls", &Binding::Calls}});

namespace {

// Runs the operation if the argument can become what it takes.
bool Try(const Operation& operation, void* object, const ValueType* type, const void* argument)
{
    const ValueType& wanted = *operation.Argument;
    if (!type)
        return false;
    // Equal types pass the argument on untouched. Numbers are not converted: an int does not fit
    // an operation that takes a float.
    if (*type->Type == *wanted.Type) {
        operation.Call(operation, object, argument);
        return true;
    }
    if (type->Kind == ValueType::Ref && wanted.Kind == ValueType::Ref && wanted.Class) {
        const auto& owner = *static_cast<const std::shared_ptr<void>*>(argument);
        std::shared_ptr<void> part;
        if (owner) {
            const WholeRecord whole = WholeOf(*type, argument);
            // The class that WholeOf reports counts, not the declared one, so the offset leads to
            // the wanted base within the whole object. The new pointer shares ownership with the
            // old one, and an empty Ref is passed on empty.
            const std::optional<uint32_t> offset =
                whole.Class ? whole.Class->OffsetOf(*wanted.Class) : std::nullopt;
            if (!offset)
                return false;
            part = {owner, static_cast<char*>(whole.Object) + *offset};
        }
        operation.Call(operation, object, &part);
        return true;
    }
    if (type->Kind == ValueType::Handle && wanted.Kind == ValueType::Handle) {
        Handle<Living> handle; // every Handle has this shape
        if (!wanted.Bind(&handle, static_cast<const HandleBase*>(argument)->GetLiving()))
            return false;
        operation.Call(operation, object, &handle);
        return true;
    }
    return false;
}

bool CallOn(
    const Table& table, char* object, std::string_view name, const ValueType* type, const void* argument)
{
    const Operation* plain = nullptr;
    for (const Operation& operation : table.Operations) {
        if (operation.Name != name)
            continue;
        // An operation without an argument is only remembered, so that an overload that takes the
        // value goes first, whatever their order in the table.
        if (!operation.Argument)
            plain = &operation;
        else if (Try(operation, object, type, argument))
            return true;
    }
    if (plain) {
        plain->Call(*plain, object, nullptr);
        return true;
    }
    // Bases are asked only when the class itself has nothing that fits; even its operation without
    // an argument goes before a better match in a base.
    for (const Table::Base& base : table.Bases) {
        if (CallOn(*base.Class, object + base.Offset, name, type, argument))
            return true;
    }
    return false;
}

// The constant of a binding in the shape that the operation takes; numbers, flags, names and texts can be
// constants. Without an object it only tells whether that would do.
bool CallWithConstant(const Table& table, char* object, const Binding::Call& call)
{
    for (const Operation& operation : table.Operations) {
        if (operation.Name != call.Operation || !operation.Argument)
            continue;
        const ValueType& type = *operation.Argument;
        std::string text;
        int64_t number = 0;
        // Text goes into the string, all other permitted kinds into the eight bytes of number. The
        // test of the kind must stay ahead of ReadText, which would otherwise write other types
        // into this space. It also relies on the order of the kinds up to Real.
        void* const value = type.Kind == ValueType::Text ? static_cast<void*>(&text) : &number;
        if ((type.Kind == ValueType::Text || type.Kind <= ValueType::Real || type.Kind == ValueType::Enum)
            && ReadText(type, call.Constant, value)) {
            if (object)
                operation.Call(operation, object, value);
            return true;
        }
    }
    for (const Table::Base& base : table.Bases) {
        // Null stays null on the way to the bases, so a mere question never runs anything.
        if (CallWithConstant(*base.Class, object ? object + base.Offset : nullptr, call))
            return true;
    }
    return false;
}

char* StartOf(Component& component) { return static_cast<char*>(dynamic_cast<void*>(&component)); }

}

bool CallOperation(Component& target, std::string_view name, const ValueType* type, const void* argument)
{
    return CallOn(target.GetTable(), StartOf(target), name, type, argument);
}

bool HasOperation(const Table& table, std::string_view name)
{
    return std::ranges::any_of(
               table.Operations, [&](const Operation& operation) { return operation.Name == name; })
        || std::ranges::any_of(
            table.Bases, [&](const Table::Base& base) { return HasOperation(*base.Class, name); });
}

bool TakesConstant(const Binding::Call& call)
{
    // The target must be set.
    return CallWithConstant(call.Target->GetTable(), nullptr, call);
}

void Binding::Invoke(const ValueType* type, const void* value) const
{
    const std::vector<Call> calls = Calls; // a handler may close what holds this binding
    const Event<> handlers = _handlers;
    for (const Call& call : calls) {
        // Tested at each turn, because an earlier call may have ended this target.
        if (!call.Target)
            continue;
        Guard([&] {
            Component& target = *call.Target;
            // A constant takes the place of the control's value, which is then ignored.
            const bool done = call.HasConstant ? CallWithConstant(target.GetTable(), StartOf(target), call)
                                               : CallOperation(target, call.Operation, type, value);
            if (!done)
                Log(LogKind::Error,
                    std::string(target.GetTable().Name) + " has no operation " + call.Operation
                        + " that fits");
        });
    }
    handlers();
}

}
