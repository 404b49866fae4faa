#pragma once

#include "engine/base/Event.h"

#include <utility>

namespace core {

// A value that tells of every assignment, also of an equal one. An assignment made by a listener is ignored.
template <class T>
class Observable {
public:
    explicit Observable(T initialValue = {})
        : _value(std::move(initialValue))
    {
    }
    Observable(const Observable&) = delete;
    Observable& operator=(const Observable&) = delete;

    engine::Event<> ValueChanged;

    const T& Value() const { return _value; }
    operator const T&() const { return _value; }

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
