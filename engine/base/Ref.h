#pragma once

#include "engine/base/Errors.h"

#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace engine {

// A shared record: lives as long as anybody holds it. Using an empty one throws NullReference.
template <class T>
class Ref {
public:
    using Target = T;

    Ref() = default;
    Ref(std::nullptr_t) { }

    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
        : _object(other.Shared(),
            static_cast<std::remove_const_t<T>*>(const_cast<std::remove_const_t<U>*>(other.Get())))
    {
    }

    // The object must be the T part of what `owner` keeps alive.
    Ref(const std::shared_ptr<void>& owner, const T* object)
        : _object(owner, const_cast<std::remove_const_t<T>*>(object))
    {
    }

    T* Get() const { return static_cast<T*>(_object.get()); }
    const std::shared_ptr<void>& Shared() const { return _object; }

    T* operator->() const { return &**this; }
    T& operator*() const
    {
        if (!_object)
            ThrowNull(typeid(T).name());
        return *Get();
    }

    explicit operator bool() const { return _object != nullptr; }
    bool operator==(const Ref& other) const { return _object == other._object; }
    bool operator==(std::nullptr_t) const { return !_object; }

private:
    std::shared_ptr<void> _object;
};

template <class T, class... Arguments>
Ref<T> MakeRef(Arguments&&... arguments)
{
    const std::shared_ptr<T> object = std::make_shared<T>(std::forward<Arguments>(arguments)...);
    return Ref<T>(object, object.get());
}

// Returns the same record as another of its classes, or an empty Ref when it is not of that class.
template <class To, class From>
Ref<To> RefCast(const Ref<From>& from)
{
    To* object = dynamic_cast<To*>(from.Get());
    return object ? Ref<To>(from.Shared(), object) : Ref<To>();
}

}
