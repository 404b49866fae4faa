#pragma once

#include "model/Templates.h"
#include "server/News.h"
#include "server/Server.h"

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class JsonValue;
}

namespace server {

// The texts of one language, in an order that stays the same.
struct Texts {
    std::vector<std::pair<std::string, std::string>> All;

    // The key itself when there is none.
    std::string_view Get(std::string_view key) const;
};

// What the server gives every player alike: templates, constants and texts, read once from the data folder.
//     templates/user.getLevels.json   the template set that the method getLevels of the service user gives
//     texts/en.json                   the texts in one language, by key
//     news.json                       what players are told (News); there may be none
//     new_club.json                   what a new player begins with
//     settled_club.json               what a settled club has behind it (Beginning)
class GameData {
public:
    // Throws with a line for each fault it found.
    explicit GameData(const std::filesystem::path& folder, Beginning beginning = Beginning::New);

    // Null when there is none.
    const std::string* FindTemplates(const std::string& serviceAndMethod) const;
    // One that is missing throws.
    float Constant(std::string_view name) const { return _read->Constant(name); }
    engine::Ref<const model::Templates> Templates() const { return _read; }
    // In English when there are none in this language.
    const Texts& TextsIn(const std::string& language) const;
    const std::vector<News>& AllNews() const { return _news; }
    const std::string& NewClub() const { return _newClub; }
    // Returns the fields that are written over a club's record once its first day has begun.
    const std::string& FirstDay() const { return _firstDay; }

    // Moves by 120 or more whenever anything here has changed: what games have stored is old then.
    int Stamp() const { return _stamp; }

private:
    void ReadTemplates(const std::filesystem::path& folder);
    void ReadRules();
    void ReadTexts(const std::filesystem::path& folder);
    void ReadNews(const std::filesystem::path& file);
    std::string ReadClub(const std::filesystem::path& file);
    void Fault(const std::filesystem::path& file, std::string_view what);

    std::map<std::string, std::string> _templates;
    engine::Ref<model::Templates> _read = engine::MakeRef<model::Templates>();
    std::map<std::string, Texts> _texts;
    std::vector<News> _news;
    std::string _newClub;
    std::string _firstDay = "{}";
    int _stamp = 0;
    std::string _faults;
};

}
