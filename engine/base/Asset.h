#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Values.h"

#include <string>

namespace engine {

// Something that the game loads by name, as a field or a member: a prefab, sprite, texture, font, material,
// clip or sound. It is loaded at its first use; a prefab that names one that does not exist is refused when
// it is read. The class T offers `static Ref<T> Load(const std::string& name)`, which may keep what it loaded
// and returns an empty Ref when there is none, and `static bool Exists(const std::string& name)`.
template <class T>
class Asset {
public:
    Asset() = default;
    explicit Asset(std::string name)
        : Name(std::move(name))
    {
    }
    Asset(Ref<T> loaded)
        : _loaded(std::move(loaded))
    {
    }

    std::string Name;

    // Empty when nothing is named or it does not exist.
    const Ref<T>& Get() const
    {
        if (!_loaded && !Name.empty())
            _loaded = T::Load(Name);
        return _loaded;
    }
    T* operator->() const { return Get().operator->(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return !Name.empty() || _loaded; }
    bool operator==(const Asset& other) const { return Name == other.Name && _loaded == other._loaded; }

private:
    mutable Ref<T> _loaded;
};

template <class T>
struct Form<Asset<T>> {
    static bool Read(std::string_view text, Asset<T>& value)
    {
        value = Asset<T>(std::string(text));
        return text.empty() || T::Exists(value.Name);
    }
    static std::string Write(const Asset<T>& value) { return value.Name; }
};

}
