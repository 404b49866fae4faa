#include "model/boosters/BoosterRoll.h"

#include "model/Club.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/club/PlayerGeneration.h"
#include "model/products/WarehouseRules.h"

#include <algorithm>
#include <map>

namespace boosters {
namespace {

using products::ProductCategory;
using products::ProductRarity;
using products::VOProductTemplate;
using Products = std::vector<const VOProductTemplate*>;

constexpr int kCards = 8; // A pack holds more only when more are forced into it.
constexpr int kPercent = 100; // Chances are compared with a draw below this.

template <class Test>
Products ProductsThat(const model::Club& club, Test test)
{
    Products found;
    for (const auto& product : club.Templates->Products->Templates) {
        if (test(*product))
            found.push_back(product.Get());
    }
    return found;
}

Products PoolOf(const model::Club& club, int level, const core::MongoId& templateId, ProductRarity rarity)
{
    const int limit = level + static_cast<int>(club.Templates->Constant("booster_level_range"));
    return ProductsThat(club, [&](const VOProductTemplate& product) {
        return product.Rarity == rarity && product.MinLevel <= limit
            && std::ranges::count(product.InBooster, templateId) > 0;
    });
}

Products CandidatesOf(const model::Club& club, const VOCategoryChance& entry)
{
    const auto& wanted = entry.Categories;
    return ProductsThat(club, [&](const VOProductTemplate& product) {
        return wanted && std::ranges::all_of(*wanted, [&](auto category) { return product.Has(category); });
    });
}

// Returns whether every draw of the block gives a card.
bool NeverMisses(const model::Club& club, const VOBoosterGuaranteed& block)
{
    float sum = 0;
    for (const VOCategoryChance& entry : block.CategoryChances) {
        if (CandidatesOf(club, entry).empty())
            return false;
        sum += entry.Chance;
    }
    return sum >= kPercent - 1;
}

// One opening of a pack.
class Roll {
public:
    Roll(model::Club& club, int level, const VOBoosterTemplate& pack, std::vector<core::MongoId>& ids)
        : _club(club)
        , _level(level)
        , _pack(pack)
        , _ids(ids)
    {
    }

    std::vector<engine::Ref<VOBoosterItem>> Run()
    {
        for (const VOBoosterTutorialItem& item : _pack.TutorialItems) {
            for (int i = 0; i < item.Amount; ++i)
                GenerateBoosterItem(products::ProductOf(_club, item.ItemId));
        }
        for (const VOBoosterGuaranteed& block : _pack.GuaranteedItems) {
            for (int i = 0; i < block.Amount; ++i)
                DrawGuaranteed(block);
        }
        while (_cards.size() < kCards)
            GenerateBoosterItem(DrawProduct(RollRarity(NextMinimum())));
        return _cards;
    }

private:
    float DrawPercent() { return static_cast<float>(_club.Draw(kPercent)); }

    const VOProductTemplate& DrawOneOf(const Products& candidates)
    {
        return *candidates.at(_club.Draw(static_cast<int>(candidates.size())));
    }

    // A draw that no category reaches, or a category without products, leaves the card to the roll.
    void DrawGuaranteed(const VOBoosterGuaranteed& block)
    {
        const float drawn = DrawPercent();
        float sum = 0;
        const auto chosen = std::ranges::find_if(block.CategoryChances,
            [&](const VOCategoryChance& entry) { return drawn <= (sum += entry.Chance); });
        if (chosen == block.CategoryChances.end())
            return;
        if (const Products candidates = CandidatesOf(_club, *chosen); !candidates.empty())
            GenerateBoosterItem(DrawOneOf(candidates));
    }

    ProductRarity NextMinimum()
    {
        for (const VOBoosterRarity& entry : _pack.Rarities) {
            if (int& served = _minimums[entry.Rarity]; served < entry.FixedAmount) {
                ++served;
                return entry.Rarity;
            }
        }
        return ProductRarity::common;
    }

    // The chances of the rarities below the minimum fall to the first one that reaches it.
    ProductRarity RollRarity(ProductRarity minimum)
    {
        const float drawn = DrawPercent();
        std::vector<VOBoosterRarity> rarities = _pack.Rarities;
        std::ranges::stable_sort(rarities, {}, &VOBoosterRarity::Rarity);
        float sum = 0;
        for (const VOBoosterRarity& entry : rarities) {
            sum += entry.Chance;
            if (entry.Rarity >= minimum && drawn <= sum)
                return entry.Rarity;
        }
        return ProductRarity::common;
    }

    const VOProductTemplate& DrawProduct(ProductRarity rarity)
    {
        Products boosted;
        for (const VOBoostedItem& item : _pack.Boosted) {
            if (const VOProductTemplate& product = products::ProductOf(_club, item.ItemId);
                product.Rarity == rarity)
                boosted.push_back(&product);
        }
        if (!boosted.empty() && _club.Draw(2) == 0)
            return DrawOneOf(boosted);
        for (int step = static_cast<int>(rarity); step >= 0; --step) {
            const Products pool = PoolOf(_club, _level, _pack.Id, static_cast<ProductRarity>(step));
            if (!pool.empty())
                return DrawOneOf(pool);
        }
        throw engine::Error("nothing common can be in " + _pack.Id.Value());
    }

    void GenerateBoosterItem(const VOProductTemplate& product)
    {
        if (_ids.size() == _cards.size())
            _ids.emplace_back();
        core::MongoId& id = _ids[_cards.size()];
        id = _club.NewId(id);
        if (core::FindById(_cards, id) || core::FindById(_club.User->Players, id))
            throw engine::Error("the id " + id.Value() + " is in use");
        const auto card = engine::MakeRef<VOBoosterItem>(VOBoosterItem{.Id = id, .ProductId = product.Id});
        if (product.Has(ProductCategory::player))
            card->Specialinfo = club::CreatePlayer(_club, product, id);
        _cards.push_back(card);
    }

    model::Club& _club;
    int _level;
    const VOBoosterTemplate& _pack;
    std::vector<core::MongoId>& _ids;
    std::map<ProductRarity, int> _minimums; // How often each rarity has been the minimum of a card.
    std::vector<engine::Ref<VOBoosterItem>> _cards;
};

}

std::optional<std::string> FindRollFault(const model::Club& club, int level, const core::MongoId& templateId)
{
    const engine::Ref<VOBoosterTemplate> pack = core::FindById(club.Templates->Boosters, templateId);
    if (!pack)
        return "there is no pack " + templateId.Value();
    int forced = 0;
    for (const VOBoosterTutorialItem& item : pack->TutorialItems) {
        if (!products::FindProduct(club, item.ItemId))
            return "there is no product " + item.ItemId.Value();
        forced += item.Amount;
    }
    for (const VOBoosterGuaranteed& block : pack->GuaranteedItems)
        forced += NeverMisses(club, block) ? block.Amount : 0;
    for (const VOBoostedItem& item : pack->Boosted) {
        if (!products::FindProduct(club, item.ItemId))
            return "there is no product " + item.ItemId.Value();
    }
    if (forced < kCards && PoolOf(club, level, templateId, ProductRarity::common).empty())
        return "nothing common can be in " + templateId.Value();
    const Products faceless = ProductsThat(club, [](const VOProductTemplate& product) {
        return product.Has(ProductCategory::player) && !product.PlayerInfo;
    });
    if (!faceless.empty())
        return faceless.front()->Id.Value() + " has no player_info";
    return {};
}

std::vector<engine::Ref<VOBoosterItem>> RollBoosterItems(
    model::Club& club, int level, const core::MongoId& templateId, std::vector<core::MongoId>& ids)
{
    if (const std::optional<std::string> fault = FindRollFault(club, level, templateId))
        throw engine::Error(*fault);
    return Roll(club, level, *core::FindById(club.Templates->Boosters, templateId), ids).Run();
}

}
