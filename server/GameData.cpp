#include "server/GameData.h"

#include "engine/base/Bytes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "model/Club.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

namespace server {
namespace {

namespace fs = std::filesystem;
using Kind = engine::JsonValue::Kind;

constexpr const char* kConstants = "util.getGameConstantsTable";
constexpr const char* kFallbackLanguage = "en";

// No game starts without these.
constexpr const char* kSets[] = {kConstants, "user.getLevels", "Payment.getBuyOptions",
    "Payment.getPaymentPrototypes", "payment.getSpecialOffers", "dialogues.getDialogues",
    "park.getGamePrototypes", "achievements.getAchievements", "user.getTips", "products.getProducts",
    "triggers.getTriggers", "tasks.getTaskData", "user.getCalendarRewardTemplates",
    "booster.getBoosterTemplates", "game.getGameTemplates", "players.getLevels", "user.getIncomeUpgrades",
    "players.getAvatarTemplates", "players.getNames", "user.getLoginRewardTemplates",
    "employee.getEmployeeTemplates"};

std::vector<fs::path> FilesIn(const fs::path& folder)
{
    std::vector<fs::path> files;
    std::error_code none;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, none)) {
        if (entry.path().extension() == ".json")
            files.push_back(entry.path());
    }
    std::ranges::sort(files);
    return files;
}

// Things of one list are told apart by their ids. Empty when they can be.
std::string FaultOfIds(const engine::JsonValue& value)
{
    std::string fault;
    const auto look = [&](const engine::JsonValue& inner) {
        if (fault.empty())
            fault = FaultOfIds(inner);
    };
    if (value.GetKind() == Kind::Object)
        value.ForEachMember([&](std::string_view, engine::JsonValue member) { look(member); });
    if (value.GetKind() != Kind::List)
        return fault;
    std::set<std::string> ids;
    value.ForEachItem([&](engine::JsonValue item) {
        look(item);
        const std::string id = item["_id"].ToText();
        if (!id.empty() && !ids.insert(id).second && fault.empty())
            fault = "two have the _id " + id;
    });
    if (fault.empty() && !ids.empty() && ids.size() != value.Count())
        fault = "one beside " + *ids.begin() + " has no _id";
    return fault;
}

}

std::string_view Texts::Get(std::string_view key) const
{
    const auto found = std::ranges::lower_bound(All, key, {}, &std::pair<std::string, std::string>::first);
    return found != All.end() && found->first == key ? found->second : key;
}

GameData::GameData(const fs::path& folder, Beginning beginning)
{
    ReadTemplates(folder / "templates");
    ReadRules();
    ReadTexts(folder / "texts");
    ReadNews(folder / "news.json");
    _newClub = ReadClub(folder / "new_club.json");
    if (beginning == Beginning::Settled)
        _firstDay = ReadClub(folder / "settled_club.json");

    std::string all;
    for (const auto& [name, set] : _templates)
        all += name + set;
    for (const auto& [language, texts] : _texts) {
        for (const auto& [key, text] : texts.All)
            all += language + key + text;
    }
    const std::string digest = engine::Sha256(all).substr(0, 6); // 24 bits
    _stamp = 120 * (1 + std::stoi(digest, nullptr, 16));

    if (!_faults.empty())
        throw engine::Error("the server's data cannot be used:" + _faults);
}

void GameData::ReadNews(const fs::path& file)
{
    try {
        const engine::JsonDocument document(engine::ReadFile(file).value_or("[]"));
        if (const std::string fault = FaultOfIds(document.Root()); !fault.empty())
            Fault(file, fault);
        engine::ReadJson(document.Root(), _news);
    } catch (const engine::Error& error) {
        Fault(file, error.what());
    }
}

std::string GameData::ReadClub(const fs::path& file)
{
    const std::string club = engine::ReadFile(file).value_or("");
    if (club.empty())
        Fault(file, "is missing");
    return club;
}

void GameData::Fault(const fs::path& file, std::string_view what)
{
    _faults += fmt::format("\n  {}: {}", file.string(), what);
}

void GameData::ReadTemplates(const fs::path& folder)
{
    for (const fs::path& file : FilesIn(folder)) {
        try {
            const engine::JsonDocument document(engine::ReadFile(file).value_or(""));
            if (const std::string fault = FaultOfIds(document.Root()); !fault.empty())
                Fault(file, fault);
            _templates[file.stem().string()] = document.Root().ToText();
        } catch (const engine::Error& error) {
            Fault(file, error.what());
        }
    }
    for (const char* set : kSets) {
        if (!FindTemplates(set))
            Fault(folder / (std::string(set) + ".json"), "is missing or unreadable");
    }
}

// Reads the sets that the rules need, strictly: what no game could read stops the server.
void GameData::ReadRules()
{
    for (const engine::Field& field : model::Templates::kTable.Fields) {
        const std::string* const set = FindTemplates(std::string(field.Key));
        try {
            if (set)
                engine::ReadJson(*set, *field.Type, reinterpret_cast<char*>(&*_read) + field.Offset,
                    engine::Existing::Replace);
        } catch (const engine::Error& error) {
            Fault(field.Key, error.what());
        }
    }
    try {
        model::Club probe;
        probe.User = engine::MakeRef<app::GetUserResponse>();
        probe.Templates = _read;
        probe.Generator();
    } catch (const engine::Error& error) {
        Fault(kConstants, error.what());
    }
}

void GameData::ReadTexts(const fs::path& folder)
{
    for (const fs::path& file : FilesIn(folder)) {
        try {
            std::map<std::string, std::string> texts;
            engine::ReadJson(engine::ReadFile(file).value_or(""), texts);
            _texts[file.stem().string()].All.assign(texts.begin(), texts.end());
        } catch (const engine::Error& error) {
            Fault(file, error.what());
        }
    }
    if (!_texts.contains(kFallbackLanguage))
        Fault(folder / "en.json", "is missing");
}

const std::string* GameData::FindTemplates(const std::string& serviceAndMethod) const
{
    const auto found = _templates.find(serviceAndMethod);
    return found == _templates.end() ? nullptr : &found->second;
}

const Texts& GameData::TextsIn(const std::string& language) const
{
    const auto found = _texts.find(language);
    return found == _texts.end() ? _texts.at(kFallbackLanguage) : found->second;
}

}
