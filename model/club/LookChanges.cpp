#include "model/club/LookChanges.h"

#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/club/ClubMessages.h"
#include "model/products/WarehouseRules.h"

#include <algorithm>

namespace club {
namespace {

using products::VOProductTemplate;

template <class Test>
LookProducts ProductsOf(const model::Club& club, const std::vector<std::string>& ids, Test fits)
{
    LookProducts found;
    for (const std::string& id : ids) {
        const auto product = products::FindProduct(club, id);
        if (product && fits(*product))
            found.push_back(product);
    }
    return found;
}

template <class A, class B>
bool HaveSameColours(const A& a, const B& b)
{
    const auto same = [](const engine::Ref<VOColour>& x, const engine::Ref<VOColour>& y) {
        return x && y && x->R == y->R && x->G == y->G && x->B == y->B;
    };
    return (same(a.PrimaryColour, b.PrimaryColour) && same(a.SecondaryColour, b.SecondaryColour))
        || (same(a.PrimaryColour, b.SecondaryColour) && same(a.SecondaryColour, b.PrimaryColour));
}

template <class Part>
void CheckColours(const model::Club& club, ColourCategory category, const Part& wanted, const Part& present)
{
    const auto fits = [&](const auto& product) { return HaveSameColours(wanted, *product->Colour); };
    if (!HaveSameColours(wanted, present) && std::ranges::none_of(UnlockedColours(club, category), fits))
        throw engine::Error("the club does not have these colours");
}

void CheckPart(const model::Club& club, EquipmentType type, const VOAvatarEquipment& wanted,
    const VOAvatarEquipment& present)
{
    const auto fits = [&](const auto& product) {
        return product->AvatarPart->EquipmentType == type
            && product->AvatarPart->Texture == wanted.TextureName;
    };
    if (wanted.EquipmentId != present.EquipmentId
        || (wanted.TextureName != present.TextureName && std::ranges::none_of(UnlockedPatterns(club), fits)))
        throw engine::Error("the club does not have this pattern");
    CheckColours(club, ColourCategory::Avatar, wanted, present);
}

void CheckLayer(const model::Club& club, EmblemPartType type, const VOEmblemPartInfo& wanted,
    const VOEmblemPartInfo& present)
{
    const auto part = core::FindById(UnlockedEmblemParts(club), wanted.EmblemId);
    if (wanted.EmblemId != present.EmblemId && (!part || part->EmblemPartType != type))
        throw engine::Error("the club does not have this part of an emblem");
    CheckColours(club, ColourCategory::Emblem, wanted, present);
}

}

LookProducts UnlockedPatterns(const model::Club& club)
{
    return ProductsOf(club, club.User->UnlockedAvatarParts,
        [](const VOProductTemplate& product) { return product.AvatarPart.has_value(); });
}

LookProducts UnlockedColours(const model::Club& club, ColourCategory category)
{
    return ProductsOf(club, club.User->UnlockedColours, [&](const VOProductTemplate& product) {
        return product.Colour && product.Colour->Category == category;
    });
}

LookProducts UnlockedEmblemParts(const model::Club& club)
{
    return ProductsOf(club, club.User->UnlockedEmblemParts,
        [](const VOProductTemplate& product) { return product.EmblemPartType.has_value(); });
}

const engine::Table ChangeAvatarCommand::kTable = model::DescribeChange<ChangeAvatarCommand>("changeAvatar",
    {
        {"socks", &ChangeAvatarCommand::Socks},
        {"shirt", &ChangeAvatarCommand::Shirt},
        {"trousers", &ChangeAvatarCommand::Trousers},
    });

void ChangeAvatarCommand::Apply(model::Club& club)
{
    VOAvatar& kit = *club.User->Avatar;
    CheckPart(club, EquipmentType::Socks, *Socks, *kit.Socks);
    CheckPart(club, EquipmentType::Shirt, *Shirt, *kit.Shirt);
    CheckPart(club, EquipmentType::Trousers, *Trousers, *kit.Trousers);
    kit.Socks = engine::DeepClone(Socks);
    kit.Shirt = engine::DeepClone(Shirt);
    kit.Trousers = engine::DeepClone(Trousers);
    app::IncrementStat(club, "team_avatar_changed");
    club.Tell(LookChangedMessage{&club});
}

const engine::Table ChangeEmblemCommand::kTable = model::DescribeChange<ChangeEmblemCommand>("changeEmblem",
    {
        {"base", &ChangeEmblemCommand::Base},
        {"icon", &ChangeEmblemCommand::Icon},
        {"overlay", &ChangeEmblemCommand::Overlay},
    });

void ChangeEmblemCommand::Apply(model::Club& club)
{
    VOEmblemInfo& emblem = *club.User->Emblem;
    CheckLayer(club, EmblemPartType::Base, *Base, *emblem.EmblemBase);
    CheckLayer(club, EmblemPartType::Icon, *Icon, *emblem.EmblemIcon);
    CheckLayer(club, EmblemPartType::Overlay, *Overlay, *emblem.EmblemOverlay);
    emblem = engine::DeepClone(VOEmblemInfo{Base, Icon, Overlay});
    app::IncrementStat(club, "emblem_changed");
    club.Tell(LookChangedMessage{&club});
}

}
