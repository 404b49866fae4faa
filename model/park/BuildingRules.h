#pragma once

#include "model/park/NotPlacableReason.h"
#include "model/park/VOParkObject.h"

#include <cstdint>
#include <vector>

namespace model {
struct Club;
}

namespace park {

// A box of cells. Its numbers are wide, so that no cell which a change may name overflows them.
struct Footprint {
    int64_t X = 0, Y = 0, Width = 0, Height = 0;

    bool Contains(int64_t x, int64_t y) const { return x >= X && x < X + Width && y >= Y && y < Y + Height; }
};

// Where a club may build.
inline constexpr Footprint kGrounds{0, 16, 60, 44};

// Returns the cells that an object of this kind covers at this corner and in this rotation.
Footprint FootprintOf(const VOParkObjectTemplate& kind, int x, int y, float rotation);

// What speaks against a place. Both lists are empty when it fits.
struct PlaceCheck {
    struct Offset {
        int X, Y; // from the corner of the footprint
    };

    std::vector<NotPlacableReason> Reasons;
    std::vector<Offset> InvalidCells;

    bool Fits() const { return Reasons.empty(); }
};

// The one rule of building, which the changes and the move mode both ask. `id` names the object itself, which
// is no obstacle; it is empty for a new one.
PlaceCheck CheckPlace(const model::Club& club, const VOParkObjectTemplate& kind, const Footprint& place,
    const core::MongoId& id);

// Returns the club's tile or decoration with this id, or an empty Ref.
engine::Ref<VOParkObject> FindParkObject(const model::Club& club, const core::MongoId& id);

}
