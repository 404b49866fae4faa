#pragma once

#include "engine/base/Errors.h"

#include <concepts>
#include <cstdint>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace engine {

// Base of what belongs to a scene and is known elsewhere only by Handle.
class Living {
public:
    virtual ~Living();

    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;

    // Counted up from 1, never given twice in a run.
    uint64_t GetInstanceId() const { return _id; }
    virtual std::string Whereabouts() const { return {}; } // Returns where it is in its scene, for messages.

protected:
    Living();

    // From now on every handle reads null; the object itself may live a moment longer.
    void EndLife();

private:
    friend class HandleBase;
    friend class Copier;

    uint32_t _slot = 0;
    uint64_t _id = 0;
    Living* _copy = nullptr; // while a tree is copied: the counterpart in the copy
};

// The untyped part of a handle: where it points, and the life it was made for.
class HandleBase {
public:
    bool IsAlive() const { return _slot && _lives[_slot].turn == _turn; }
    Living* GetLiving() const { return IsAlive() ? _lives[_slot].living : nullptr; }

    // All that is alive now, for counting and for developer pages.
    static std::vector<Living*> All();

protected:
    HandleBase() = default;
    HandleBase(const void* part, const Living* living);

    // Throws NullReference. Where this handle is a field that prefabs fill, the text names it and its owner.
    [[noreturn]] void ThrowEmpty(const std::type_info& type) const;

    void* _part = nullptr;
    uint32_t _slot = 0;
    uint32_t _turn = 0;

private:
    friend class Living;
    friend class Copier;

    struct Life {
        Living* living;
        uint32_t turn;
    };
    static std::vector<Life> _lives; // game thread only
    static std::vector<uint32_t> _free;
};

// A weak reference to a scene object, a component or an interface of one: null once that is gone.
// Using it then throws NullReference.
template <class T>
class Handle : public HandleBase {
public:
    using Target = T;

    Handle() = default;
    Handle(std::nullptr_t) { }

    Handle(T* object)
        : HandleBase(object, LivingOf(object))
    {
    }

    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::same_as<U, T>) Handle(const Handle<U>& other)
        : Handle(static_cast<T*>(other.Get()))
    {
    }

    T* Get() const { return IsAlive() ? static_cast<T*>(_part) : nullptr; }

    T* operator->() const { return &**this; }
    T& operator*() const
    {
        if (!IsAlive())
            ThrowEmpty(typeid(T));
        return *static_cast<T*>(_part);
    }

    explicit operator bool() const { return IsAlive(); }

    template <class U>
    bool operator==(const Handle<U>& other) const
    {
        return GetLiving() == other.GetLiving();
    }
    bool operator==(std::nullptr_t) const { return !IsAlive(); }

private:
    static const Living* LivingOf(T* object)
    {
        if constexpr (std::is_base_of_v<Living, T>)
            return object;
        else
            return dynamic_cast<const Living*>(object); // an interface of a component
    }
};

template <class To, class From>
Handle<To> HandleCast(const Handle<From>& from)
{
    return Handle<To>(dynamic_cast<To*>(from.Get()));
}

}
