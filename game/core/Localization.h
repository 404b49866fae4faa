#pragma once

#include "core/Services.h"

#include <concepts>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace core {

// A part of a text that is known only when it is shown: "$name" and "[name]" become the value.
struct LocaToken {
    std::string Name;
    std::string Value;

    LocaToken(std::string_view name, std::string_view value)
        : Name(name)
        , Value(value)
    {
    }
    LocaToken(std::string_view name, std::integral auto value)
        : Name(name)
        , Value(std::to_string(value))
    {
    }
};
using LocaTokens = std::vector<LocaToken>;

// The texts of the player's language. For a key that it lacks it returns the key.
class ILocalization : public IService {
public:
    virtual std::string GetString(std::string_view key, const LocaTokens& tokens = {}) = 0;
    // Hands the text over now, or once the texts have arrived. The receiver's screen may be gone by then.
    virtual void GetStringLazyInit(
        std::function<void(const std::string&)> receive, std::string key, LocaTokens tokens = {}) = 0;
    virtual bool HasKey(std::string_view key) const = 0;
    virtual int CurrentSize() const = 0;
};

// Loca::Get("friends_level", {{"level", 5}})
class Loca {
public:
    static std::string Get(std::string_view key, const LocaTokens& tokens = {});
    // For what may be told while the server's texts are not there. It falls back on the game's own copy.
    static std::string GetAlways(std::string_view key);
    static bool Exists(std::string_view key);
    static std::string GetISOSystemLanguage(); // "de"; "us" for English and what has none of its own
};

}
