#include "match/pieces/KitColours.h"

#include "model/club/VOAvatar.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

namespace match {
namespace {

using Colour = engine::Ref<club::VOColour>;

constexpr int kLeastContrast = 180; // Red, green and blue together, each from 0 to 255.

bool LookAlike(const Colour& a, const Colour& b)
{
    return a && b && std::abs(a->R - b->R) + std::abs(a->G - b->G) + std::abs(a->B - b->B) < kLeastContrast;
}

bool Shows(const club::VOAvatar& kit, const Colour& colour)
{
    return kit.Shirt
        && (LookAlike(kit.Shirt->PrimaryColour, colour) || LookAlike(kit.Shirt->SecondaryColour, colour));
}

}

bool ShirtsLookAlike(const club::VOAvatar& first, const club::VOAvatar& second)
{
    return first.Shirt && second.Shirt
        && (Shows(first, second.Shirt->PrimaryColour) || Shows(second, first.Shirt->PrimaryColour));
}

engine::Ref<club::VOAvatar> KeeperKit(
    const engine::Ref<club::VOAvatar>& own, const engine::Ref<club::VOAvatar>& other)
{
    if (!own || !own->Shirt)
        return own;
    const auto rgb = [](int r, int g, int b) {
        return engine::MakeRef<club::VOColour>(club::VOColour{r, g, b});
    };
    const Colour& first = own->Shirt->PrimaryColour;
    const auto isFree = [&](const Colour& colour) {
        return colour && !LookAlike(colour, first) && !(other && Shows(*other, colour));
    };
    const std::vector<Colour> choices{own->Shirt->SecondaryColour, rgb(255, 235, 0), rgb(15, 15, 15),
        rgb(255, 0, 220), rgb(0, 235, 255), rgb(255, 255, 255), rgb(20, 0, 255), rgb(255, 20, 0)};
    const auto free = std::ranges::find_if(choices, isFree);

    const auto kit = engine::MakeRef<club::VOAvatar>(*own);
    kit->Shirt = engine::MakeRef<club::VOAvatarEquipment>(*own->Shirt);
    kit->Shirt->TextureName = "shirt_01";
    kit->Shirt->PrimaryColour = free != choices.end() ? *free : choices.back();
    kit->Shirt->SecondaryColour = first;
    return kit;
}

}
