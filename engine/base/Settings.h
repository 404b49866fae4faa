#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Small values that this device keeps between runs. A change is saved at once; a damaged file is set aside,
// reported, and the game starts with none.
class Settings {
public:
    explicit Settings(std::filesystem::path file);

    // The fallback also for a value of another kind.
    int32_t GetInt(std::string_view key, int32_t fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetText(std::string_view key, std::string_view fallback = {}) const;

    void SetInt(std::string_view key, int32_t value);
    // `Later` is for a slider being dragged: saved by the next change at once or by `Save`.
    enum class Saving { AtOnce, Later };
    void SetFloat(std::string_view key, float value, Saving saving = Saving::AtOnce);
    void SetText(std::string_view key, std::string_view value);

    bool Has(std::string_view key) const;
    void Delete(std::string_view key);
    void DeleteAll();
    void Save();

    // Those of this player, in the data folder.
    static Settings& Stored();

private:
    using Value = std::variant<int32_t, float, std::string>;

    bool Load();
    void Set(std::string_view key, Value value, Saving saving);

    std::filesystem::path _file;
    std::map<std::string, Value, std::less<>> _values;
    bool _saved = true;
};

}
