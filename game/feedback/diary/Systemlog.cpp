#include "feedback/diary/Systemlog.h"

#include "core/Localization.h"
#include "net/Changes.h"

#include <map>

namespace feedback {
namespace {

struct LevelUpEntryData {
    int Level = 0;

    static const engine::Table kTable;
};

const engine::Table LevelUpEntryData::kTable =
    engine::Describe<LevelUpEntryData>("LevelUpEntryData", {{"level", &LevelUpEntryData::Level}});

class Systemlog final : public ISystemlog {
public:
    explicit Systemlog(core::Service<net::IChanges> changes)
        : _changes(changes)
    {
        RegisterEntryDataProvider("level_up", [](const Entry& entry) {
            const int level = engine::FromJson<LevelUpEntryData>(entry.JsonData.Text).Level;
            return core::Loca::Get("log_level_reached", {{"level", level}});
        });
    }

    void RegisterEntryDataProvider(const std::string& type, EntryDataProvider provider) override
    {
        if (!_providers.emplace(type, std::move(provider)).second)
            throw engine::ArgumentError("the diary has a provider for '" + type + "' already");
        _types.push_back(type);
    }

    std::vector<engine::Ref<Entry>> Entries() const override
    {
        const auto& user = _changes->Club().User;
        return user ? user->Systemlog : std::vector<engine::Ref<Entry>>();
    }

    std::vector<std::string> Types() const override { return _types; }

    std::string GetMessage(const Entry& entry) const override
    {
        const auto provider = _providers.find(entry.Type);
        return provider == _providers.end() || entry.JsonData.Text.empty() ? "" : provider->second(entry);
    }

private:
    core::Service<net::IChanges> _changes;
    std::map<std::string, EntryDataProvider> _providers;
    std::vector<std::string> _types;
};

}

std::unique_ptr<ISystemlog> MakeSystemlog(core::Service<net::IChanges> changes)
{
    return std::make_unique<Systemlog>(changes);
}

}
