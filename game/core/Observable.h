#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Event.h"

#include <any>
#include <string>
#include <utility>
#include <vector>

namespace core {

// A value of any type, for code that binds values without knowing their types.
class IObservable {
public:
    virtual ~IObservable() = default;
    virtual std::any GetValue() const = 0;
    virtual void SetValue(const std::any& value) = 0; // A value of another type throws InvalidCast.

    engine::Event<> ValueChanged;
};

// Marks a class that shows bound values.
class IViewModel {
public:
    virtual ~IViewModel() = default;
};

class ViewModel : public IViewModel {
protected:
    ViewModel() = default;
};

// Runs its operation of that name.
class IInvoke {
public:
    virtual ~IInvoke() = default;
    virtual void Invoke(const std::string& name, const std::vector<std::any>& parameters) = 0;
};

// A value that tells of every assignment, also of an equal one. An assignment made by a listener is ignored.
template <class T>
class Observable final : public IObservable {
public:
    explicit Observable(T initialValue = {})
        : _value(std::move(initialValue))
    {
    }
    Observable(const Observable&) = delete;
    Observable& operator=(const Observable&) = delete;

    const T& Value() const { return _value; }
    operator const T&() const { return _value; }

    std::any GetValue() const override { return _value; }
    void SetValue(const std::any& value) override // An empty one stands for T{}.
    {
        const T* const held = std::any_cast<T>(&value);
        if (value.has_value() && !held)
            throw engine::InvalidCast("the value has another type");
        *this = held ? *held : T{};
    }

    Observable& operator=(T value)
    {
        if (_isSetting)
            return *this;
        const struct Setting {
            explicit Setting(bool& flag)
                : flag(flag)
            {
                flag = true;
            }
            ~Setting() { flag = false; }
            bool& flag;
        } setting(_isSetting);
        _value = std::move(value);
        ValueChanged();
        return *this;
    }

private:
    T _value;
    bool _isSetting = false;
};

}
