#pragma once

#include "engine/base/Ref.h"

namespace engine {
class Object;
struct Material;
}

namespace club {

struct VOAvatar;

// A figure that is seen from far, as on the pitch, is made of fewer triangles.
enum class Seen { Near, Far };

// Dresses the copy of models/footballer that stands at or below `figure`, also a second time. Head, hair,
// skin and shoes come from `player`, shirt, shorts and socks from `kit`; the two may be the same record. A
// part that is missing or unknown is replaced by a plain one.
//
// Returns the figure's one material, which is its own: "_ColorShirt", "_ColorShirt2" and the other colours
// can be changed there at any time.
engine::Ref<engine::Material> Dress(
    engine::Object& figure, const VOAvatar& player, const VOAvatar& kit, Seen seen = Seen::Near);

}
