#pragma once

#include "engine/base/Log.h"
#include "engine/scene/Object.h"

#include <vector>

// How `Pointers` finds the components that implement an interface of Events.h, and calls them.
namespace engine {

template <class I>
bool Listens(const Object& object)
{
    for (const auto& component : object.Components()) {
        if (component->IsActiveAndEnabled() && dynamic_cast<I*>(component.get()))
            return true;
    }
    return false;
}

// The object itself or the first above it that listens.
template <class I>
Object* ListenerAt(Object* object)
{
    while (object && !Listens<I>(*object))
        object = object->Parent();
    return object;
}

// Every component of that object that listens hears it. One that fails does not keep it from the others.
template <class I, class F>
void Tell(const Handle<Object>& object, F&& call)
{
    if (!object)
        return;
    std::vector<Handle<Component>> listeners;
    for (const auto& component : object->Components()) {
        if (component->IsActiveAndEnabled() && dynamic_cast<I*>(component.get()))
            listeners.emplace_back(component.get());
    }
    for (const Handle<Component>& listener : listeners) {
        if (listener)
            Guard([&] { call(dynamic_cast<I&>(*listener)); });
    }
}

}
