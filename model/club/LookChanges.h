#pragma once

#include "model/Club.h"
#include "model/club/ProductBlocks.h"
#include "model/club/VOEmblemInfo.h"

#include <vector>

namespace products {
struct VOProductTemplate;
}

namespace club {

// Patterns, pairs of colours and parts of the emblem are products, and are named by their ids.
using LookProducts = std::vector<engine::Ref<products::VOProductTemplate>>;

// These return what the club has unlocked, in that order. Ids without a fitting product are left out.
LookProducts UnlockedPatterns(const model::Club& club);
LookProducts UnlockedColours(const model::Club& club, ColourCategory category);
LookProducts UnlockedEmblemParts(const model::Club& club);

// Another kit. What differs from the present one must be unlocked; a pair of colours counts in either order.
struct ChangeAvatarCommand {
    engine::Ref<VOAvatarEquipment> Socks;
    engine::Ref<VOAvatarEquipment> Shirt;
    engine::Ref<VOAvatarEquipment> Trousers;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Another emblem, by the same rule.
struct ChangeEmblemCommand {
    engine::Ref<VOEmblemPartInfo> Base;
    engine::Ref<VOEmblemPartInfo> Icon;
    engine::Ref<VOEmblemPartInfo> Overlay;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
