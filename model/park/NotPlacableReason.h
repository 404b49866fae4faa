#pragma once

#include "engine/base/Enum.h"
#include "model/core/Message.h"

#include <string>
#include <vector>

namespace park {

// Why something cannot be put down where the player drags it. Triggers know a reason by its name.
NAMED_ENUM(NotPlacableReason, EnclosureHasNeed, NotAnAnimal, NotEnoughPlace, WrongSpecies, PlaceOccupied,
    TooManyRoomMates, NoEnclosure, PlacedOnFence, WrongEnclosureType, AlreadyPlaced,
    EnclosureObjectFromOtherEnclosure, NeededForBreeding, NoMatchingEnclosure, NotConnectedToEntrance,
    LevelNotSufficient, CountLimitReached, BalanceNotSufficient, WrongPlayground)

// These reasons have been shown to the player.
struct NotPlacableReasonsShownMessage : core::MessageBase {
    std::vector<NotPlacableReason> Reasons;
};

// Returns the key of the text that floats over the cell.
inline std::string DisplayOf(NotPlacableReason reason)
{
    constexpr const char* kEndings[] = {"enclosure_has_need", "not_an_animal", "not_enough_room",
        "wrong_species", "place_occupied", "too_many_animals", "no_enclosure", "placed_on_enclosure_border",
        "wrong_enclosuretype", "already_placed", "enclosure_object_from_other_enclosure", "animal_breeding",
        "no_matching_enclosure", "not_connected_to_entrance", "level_not_sufficient", "count_limit_reached",
        "balance_not_sufficient", "wrong_playground"};
    return std::string("not_placable_reason_scrollingmessage_") + kEndings[static_cast<int>(reason)];
}

}
