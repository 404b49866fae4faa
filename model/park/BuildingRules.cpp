#include "model/park/BuildingRules.h"

#include "model/Club.h"

#include <algorithm>
#include <cmath>

namespace park {

Footprint FootprintOf(const VOParkObjectTemplate& kind, int x, int y, float rotation)
{
    const bool isAcross = std::fmod(rotation, 180.f) != 0;
    return {x, y, isAcross ? kind.Height : kind.Width, isAcross ? kind.Width : kind.Height};
}

PlaceCheck CheckPlace(const model::Club& club, const VOParkObjectTemplate& kind, const Footprint& place,
    const core::MongoId& id)
{
    std::vector<Footprint> others;
    bool isSecond = false;
    const auto gather = [&](const auto& objects, const auto& kinds) {
        for (const auto& other : objects) {
            const auto otherKind = core::FindById(kinds, other->TemplateId());
            if (!otherKind || other->Id == id) // What has lost its template is not shown either.
                continue;
            others.push_back(FootprintOf(*otherKind, other->cell_x, other->cell_y, other->Rotation));
            isSecond |= kind.Unique && otherKind->Id == kind.Id;
        }
    };
    gather(club.User->Grounds, club.Templates->Prototypes->Grounds);
    gather(club.User->Decorations, club.Templates->Prototypes->Decorations);

    PlaceCheck check;
    const auto refuse = [&](bool isRefused, NotPlacableReason reason) {
        if (isRefused && !std::ranges::count(check.Reasons, reason))
            check.Reasons.push_back(reason);
        return isRefused;
    };
    for (int dx = 0; dx < place.Width; ++dx) {
        for (int dy = 0; dy < place.Height; ++dy) {
            const auto covers = [&](const Footprint& box) {
                return box.Contains(place.X + dx, place.Y + dy);
            };
            if (refuse(isSecond, NotPlacableReason::AlreadyPlaced)
                || refuse(!covers(kGrounds), NotPlacableReason::NotEnoughPlace)
                || refuse(std::ranges::any_of(others, covers), NotPlacableReason::PlaceOccupied))
                check.InvalidCells.push_back({dx, dy});
        }
    }
    return check;
}

engine::Ref<VOParkObject> FindParkObject(const model::Club& club, const core::MongoId& id)
{
    if (const engine::Ref<VOGround> tile = core::FindById(club.User->Grounds, id))
        return tile;
    return core::FindById(club.User->Decorations, id);
}

}
