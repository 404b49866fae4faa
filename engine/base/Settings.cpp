/*
 * Holds named integers, floats and texts in a map and keeps them in a JSON file. The constructor
 * loads the file, the getters read only the map, and the setters go through Set, which changes the
 * map and calls Save unless told to wait. _saved turns false when the map changes, and Save writes
 * only then. A value must keep its kind on the way through the file, since a getter returns its
 * fallback for another kind.
 */
#include "engine/base/Settings.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <cmath>

namespace engine {
namespace {

template <class T, class Values>
T Get(const Values& values, std::string_view key, T fallback)
{
    const auto found = values.find(key);
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : fallback;
}

void Write(JsonWriter& json, int32_t value) { json.Integer(value); }

void Write(JsonWriter& json, float value)
{
    const std::string number = fmt::format("{}", value);
    const bool whole = number.find_first_of(".e") == std::string::npos;
    json.Raw(whole ? number + ".0" : number); // 1.0 comes back as a float, 1 would not
}

void Write(JsonWriter& json, const std::string& value) { json.Text(value); }

}

Settings::Settings(std::filesystem::path file)
    : _file(std::move(file))
{
    std::error_code error;
    // A missing file just leaves the map empty. One that exists but does not load is set aside
    // before a later Save could write over it.
    if (std::filesystem::exists(_file, error) && !Load())
        SetAside(_file);
}

int32_t Settings::GetInt(std::string_view key, int32_t fallback) const { return Get(_values, key, fallback); }

float Settings::GetFloat(std::string_view key, float fallback) const { return Get(_values, key, fallback); }

std::string Settings::GetText(std::string_view key, std::string_view fallback) const
{
    return Get(_values, key, std::string(fallback));
}

void Settings::SetInt(std::string_view key, int32_t value) { Set(key, value, Saving::AtOnce); }

void Settings::SetFloat(std::string_view key, float value, Saving saving)
{
    // JSON has no number for infinity or NaN, and Write puts the formatted float into the file as
    // it is.
    if (!std::isfinite(value))
        throw ArgumentError("the setting " + std::string(key) + " must be a number");
    Set(key, value, saving);
}

void Settings::SetText(std::string_view key, std::string_view value)
{
    Set(key, std::string(value), Saving::AtOnce);
}

bool Settings::Has(std::string_view key) const { return _values.contains(key); }

void Settings::Delete(std::string_view key)
{
    if (_values.erase(std::string(key)))
        _saved = false;
    Save();
}

void Settings::DeleteAll()
{
    _values.clear();
    _saved = false;
    Save();
}

void Settings::Save()
{
    if (_saved)
        return;
    JsonWriter json(JsonStyle::Indented);
    json.BeginObject();
    for (const auto& [key, value] : _values) {
        json.Key(key);
        std::visit([&](const auto& known) { Write(json, known); }, value);
    }
    json.EndObject();
    // A failed write leaves _saved false, so the next Save tries again.
    _saved = WriteFile(_file, json.Result() + "\n");
}

Settings& Settings::Stored()
{
    static Settings settings(DataFolder() / "settings.json");
    return settings;
}

bool Settings::Load()
{
    const std::optional<std::string> text = ReadFile(_file);
    if (!text)
        return false;
    try {
        const JsonDocument document(*text);
        document.Root().ForEachMember([&](std::string_view key, const JsonValue& value) {
            // Members of other kinds, such as null or lists, are skipped. If a key comes twice,
            // emplace keeps the first value.
            if (value.GetKind() == JsonValue::Kind::Integer)
                _values.emplace(key, ToInt32(value.AsReal()));
            else if (value.GetKind() == JsonValue::Kind::Real)
                _values.emplace(key, static_cast<float>(value.AsReal()));
            else if (value.GetKind() == JsonValue::Kind::Text)
                _values.emplace(key, std::string(value.AsText()));
        });
        return document.Root().GetKind() == JsonValue::Kind::Object;
    } catch (const JsonError&) {
        return false;
    }
}

void Settings::Set(std::string_view key, Value value, Saving saving)
{
    const auto found = _values.find(key);
    // Variants of different kinds are unequal, so replacing the integer 1 by the float 1.0 counts
    // as a change.
    if (found == _values.end() || found->second != value) {
        _values.insert_or_assign(std::string(key), std::move(value));
        _saved = false;
    }
    // Save is called even when this value is unchanged, since an earlier change made with Later
    // may still be waiting.
    if (saving == Saving::AtOnce)
        Save();
}

}
