#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace core {

// The program's configuration, by path: "remote/endpoint".
class IConfig {
public:
    virtual ~IConfig() = default;
    virtual std::optional<std::string> GetValue(std::string_view path) const = 0;
};

// A service that reads its settings once it is built.
class IConfigurable {
public:
    virtual ~IConfigurable() = default;
    virtual void Configure(const IConfig& config) = 0;
};

}
