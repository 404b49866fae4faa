#pragma once

#include "engine/scene/Prefab.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The text of prefabs, before it becomes objects.
namespace engine {

// One line with all deeper lines below it.
struct PrefabLine {
    struct Word {
        std::string Key; // empty: a word by itself
        std::string Value; // without quotes
        int Number = 0; // of its line in the file
    };

    std::string Name; // of the object, or of the component's class
    bool IsComponent = false;
    std::vector<std::string> Includes;
    std::vector<Word> Words;
    std::vector<PrefabLine> Below;
    int Number = 0;
    const std::string* File = nullptr;

    [[noreturn]] void Fail(const std::string& message) const;
};

struct PrefabText {
    std::string File;
    PrefabLine Root;

    static std::shared_ptr<const PrefabText> Parse(std::string_view text, const std::string& file);
    // Kept once read; null when there is no such file.
    static std::shared_ptr<const PrefabText> Load(const std::string& name);
};

// Parts at the separator, but not within quotes or brackets; blanks around them go.
std::vector<std::string> SplitOutside(std::string_view text, char separator);
std::string Unquoted(std::string_view text);

// What content/styles/values.txt says of a name; null when nothing.
const std::string* FindStyleValue(std::string_view name);

}
