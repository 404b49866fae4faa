#include "match/pieces/KitColours.h"

#include "model/club/VOAvatar.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

namespace match {
namespace {

using Colour = engine::Ref<club::VOColour>;

constexpr int kLeastContrast = 180; // Red, green and blue together, each from 0 to 255.

Colour Rgb(int r, int g, int b) { return engine::MakeRef<club::VOColour>(club::VOColour{r, g, b}); }

bool Shows(const club::VOAvatar& kit, const Colour& colour)
{
    return kit.Shirt
        && (ColoursLookAlike(kit.Shirt->PrimaryColour, colour)
            || ColoursLookAlike(kit.Shirt->SecondaryColour, colour));
}

}

bool ColoursLookAlike(const Colour& a, const Colour& b)
{
    return a && b && std::abs(a->R - b->R) + std::abs(a->G - b->G) + std::abs(a->B - b->B) < kLeastContrast;
}

bool ShirtsLookAlike(const club::VOAvatar& first, const club::VOAvatar& second)
{
    return first.Shirt && second.Shirt
        && (Shows(first, second.Shirt->PrimaryColour) || Shows(second, first.Shirt->PrimaryColour));
}

engine::Ref<club::VOAvatar> ChangeKit(
    const engine::Ref<club::VOAvatar>& opponents, const engine::Ref<club::VOAvatar>& users)
{
    if (!opponents || !users || !ShirtsLookAlike(*opponents, *users))
        return opponents;
    // These are so far apart that the two colours of a shirt cannot look like all three.
    const std::vector<Colour> choices{Rgb(225, 40, 40), Rgb(255, 255, 255), Rgb(20, 30, 220)};
    const auto free =
        std::ranges::find_if(choices, [&](const Colour& colour) { return !Shows(*users, colour); });

    const auto kit = engine::MakeRef<club::VOAvatar>(*opponents);
    for (engine::Ref<club::VOAvatarEquipment>* const part : {&kit->Shirt, &kit->Trousers, &kit->Socks}) {
        if (!*part)
            continue;
        *part = engine::MakeRef<club::VOAvatarEquipment>(**part);
        (*part)->PrimaryColour = (*part)->SecondaryColour = free != choices.end() ? *free : choices.back();
    }
    return kit;
}

engine::Ref<club::VOAvatar> KeeperKit(
    const engine::Ref<club::VOAvatar>& own, const engine::Ref<club::VOAvatar>& other)
{
    if (!own || !own->Shirt)
        return own;
    const Colour& first = own->Shirt->PrimaryColour;
    const auto isFree = [&](const Colour& colour) {
        return colour && !ColoursLookAlike(colour, first) && !(other && Shows(*other, colour));
    };
    const std::vector<Colour> choices{own->Shirt->SecondaryColour, Rgb(255, 235, 0), Rgb(15, 15, 15),
        Rgb(255, 0, 220), Rgb(0, 235, 255), Rgb(255, 255, 255), Rgb(20, 0, 255), Rgb(255, 20, 0)};
    const auto free = std::ranges::find_if(choices, isFree);

    const auto kit = engine::MakeRef<club::VOAvatar>(*own);
    kit->Shirt = engine::MakeRef<club::VOAvatarEquipment>(*own->Shirt);
    kit->Shirt->TextureName = "shirt_01";
    kit->Shirt->PrimaryColour = free != choices.end() ? *free : choices.back();
    kit->Shirt->SecondaryColour = first;
    return kit;
}

}
