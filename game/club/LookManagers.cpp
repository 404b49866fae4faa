#include "club/LookManagers.h"

#include "app/NewMarks.h"
#include "core/Logger.h"
#include "geometry/Rnd.h"
#include "model/products/VOProductTemplate.h"
#include "net/Changes.h"

#include <algorithm>
#include <map>
#include <set>

namespace club {
namespace {

using products::VOProductTemplate;

constexpr app::NewMarks kNewPatterns{"new_avatar_parts"};
constexpr app::NewMarks kNewEmblemParts{"new_emblem_parts"};

app::NewMarks NewColours(ColourCategory category)
{
    return {category == ColourCategory::Avatar ? "new_colours_avatar" : "new_colours_emblem"};
}

auto IsPattern(EquipmentType type)
{
    return [type](const auto& product) {
        return product.AvatarPart && product.AvatarPart->EquipmentType == type;
    };
}

auto IsColour(ColourCategory category)
{
    return [category](const auto& product) { return product.Colour && product.Colour->Category == category; };
}

auto IsLayer(EmblemPartType type)
{
    return [type](const auto& product) { return product.EmblemPartType == type; };
}

template <class T, class Test>
std::vector<engine::Ref<T>> Those(std::vector<engine::Ref<T>> all, Test fits)
{
    std::erase_if(all, [&](const engine::Ref<T>& entry) { return !fits(*entry); });
    return all;
}

template <class T>
engine::Ref<T> WithId(const std::vector<engine::Ref<T>>& all, const std::string& id)
{
    const auto found =
        std::ranges::find_if(all, [&](const engine::Ref<T>& entry) { return entry->Id == id; });
    return found == all.end() ? nullptr : *found;
}

// What the three services share. It tells each of them when a piece was unlocked.
class LookService {
protected:
    LookService(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _changes(changes)
        , _unlocked(bus->Subscribe<LookUnlockedMessage>(
              [this](auto& message) { MarkAsNew(*core::FindById(AllProducts(), message.ProductId)); }))
    {
    }
    virtual ~LookService() = default;

    virtual void MarkAsNew(const VOProductTemplate& product) = 0;

    const model::Club& Club() const { return _changes->Club(); }
    const LookProducts& AllProducts() const { return Club().Templates->Products->Templates; }

    template <class T>
    static T AnyOf(const std::vector<T>& all)
    {
        if (all.empty())
            throw engine::Error("there is no piece of a look to choose from");
        return geometry::Rnd::Draw(all);
    }

    core::Service<net::IChanges> _changes;

private:
    engine::Subscription _unlocked;
};

class AvatarManager final : public IAvatarManager, private LookService {
public:
    AvatarManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : LookService(bus, changes)
    {
    }

    void Load(const resources::IGraphSerializer& element) override
    {
        for (const resources::IGraphSerializer& part : element.GetChildNodes("equipment")) {
            const std::string name = part.GetAttribute("name");
            const EquipmentDefinition definition{part.GetAttribute("skin"), part.GetAttribute("texture")};
            if (!_definitions.emplace(name, definition).second)
                throw engine::Error("two parts of figures are called " + name);
        }
    }

    const std::vector<engine::Ref<VOEquipmentTemplate>>& Equipment() const override
    {
        return Club().Templates->Avatars->EquipmentTemplates;
    }
    const std::vector<engine::Ref<VOEquipmentColorTemplate>>& ColourTemplates() const override
    {
        return Club().Templates->Avatars->ColorTemplates;
    }
    LookProducts GetAllPatternTemplates(EquipmentType type) const override
    {
        return Those(AllProducts(), IsPattern(type));
    }

    const EquipmentDefinition& GetEquipmentDefinition(const std::string& id) const override
    {
        const auto found = _definitions.find(id);
        if (found == _definitions.end())
            throw engine::OutOfRange("the manifest has no part of a figure called " + id);
        return found->second;
    }

    const EquipmentDefinition& GetDefinitionOrFallback(const std::string& id, EquipmentType type) override
    {
        if (_definitions.contains(id))
            return GetEquipmentDefinition(id);
        if (_unknown.insert(id).second)
            core::Logger::Log("A figure has the unknown part " + id, core::LogLevel::Warning);
        return GetEquipmentDefinition(engine::ToLower(engine::NameOf(type)) + "_01");
    }

    engine::Ref<VOAvatarEquipment> GetRandomEquipment(EquipmentType forType) override
    {
        const auto ofType = [&](const auto& entry) { return entry.Type == forType; };
        const auto part = engine::MakeRef<VOAvatarEquipment>();
        part->EquipmentId = AnyOf(Those(Equipment(), ofType))->Id;
        if (forType != EquipmentType::Head) {
            part->PrimaryColour = AnyOf(Those(ColourTemplates(), ofType))->PrimaryColour;
            part->SecondaryColour = AnyOf(Those(ColourTemplates(), ofType))->SecondaryColour;
        }
        // A pattern of another category is kept from computer opponents.
        const LookProducts patterns = Those(GetAllPatternTemplates(forType),
            [](const auto& product) { return product.Has(products::ProductCategory::avatar_pattern); });
        if (!patterns.empty())
            part->TextureName = AnyOf(patterns)->AvatarPart->Texture;
        return part;
    }

    LookProducts GetUnlockedPartsOfType(EquipmentType type) const override
    {
        return Those(UnlockedPatterns(Club()), IsPattern(type));
    }
    LookProducts GetNewParts() const override { return kNewPatterns.Among(UnlockedPatterns(Club())); }
    void ResetNewParts() override { kNewPatterns.Reset(); }

    void SaveChanges(const VOAvatar& kit) override
    {
        _changes->Make(ChangeAvatarCommand{kit.Socks, kit.Shirt, kit.Trousers});
    }

private:
    void MarkAsNew(const VOProductTemplate& product) override
    {
        if (product.AvatarPart)
            kNewPatterns.Add(product.Id);
    }

    std::map<std::string, EquipmentDefinition> _definitions;
    std::set<std::string> _unknown; // the ids that were logged
};

class ColourManager final : public IColourManager, private LookService {
public:
    ColourManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : LookService(bus, changes)
    {
    }

    LookProducts GetAllColourTemplates(ColourCategory category) const override
    {
        return Those(AllProducts(), IsColour(category));
    }
    LookProducts GetUnlockedColoursOfCategory(ColourCategory category) const override
    {
        return UnlockedColours(Club(), category);
    }
    LookProducts GetNewColours(ColourCategory category) const override
    {
        return NewColours(category).Among(UnlockedColours(Club(), category));
    }
    void ResetNewColours(ColourCategory category) override { NewColours(category).Reset(); }

private:
    void MarkAsNew(const VOProductTemplate& product) override
    {
        if (product.Colour)
            NewColours(product.Colour->Category).Add(product.Id);
    }
};

class EmblemManager final : public IEmblemManager, private LookService {
public:
    EmblemManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : LookService(bus, changes)
    {
    }

    LookProducts GetUnlockedPartsOfType(EmblemPartType type) const override
    {
        return Those(UnlockedEmblemParts(Club()), IsLayer(type));
    }
    LookProducts GetNewParts() const override { return kNewEmblemParts.Among(UnlockedEmblemParts(Club())); }
    void ResetNewParts() override { kNewEmblemParts.Reset(); }

    engine::Ref<VOEmblemPartInfo> GetRandomEmblemPart(EmblemPartType forType) override
    {
        const auto colours = AnyOf(Those(AllProducts(), IsColour(ColourCategory::Emblem)))->Colour;
        const auto part = AnyOf(Those(AllProducts(), IsLayer(forType)));
        return engine::MakeRef<VOEmblemPartInfo>(
            VOEmblemPartInfo{part->Id.Value(), colours->PrimaryColour, colours->SecondaryColour});
    }

    void SaveChanges(const VOEmblemInfo& emblem) override
    {
        _changes->Make(ChangeEmblemCommand{emblem.EmblemBase, emblem.EmblemIcon, emblem.EmblemOverlay});
    }

private:
    void MarkAsNew(const VOProductTemplate& product) override
    {
        if (product.EmblemPartType)
            kNewEmblemParts.Add(product.Id);
    }
};

}

engine::Ref<VOEquipmentTemplate> IAvatarManager::GetEquipmentTemplate(const std::string& id) const
{
    return WithId(Equipment(), id);
}

engine::Ref<VOEquipmentColorTemplate> IAvatarManager::GetColorTemplate(const std::string& id) const
{
    return WithId(ColourTemplates(), id);
}

std::unique_ptr<IAvatarManager> MakeAvatarManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<AvatarManager>(bus, changes);
}

std::unique_ptr<IColourManager> MakeColourManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<ColourManager>(bus, changes);
}

std::unique_ptr<IEmblemManager> MakeEmblemManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<EmblemManager>(bus, changes);
}

}
