#pragma once

#include "engine/base/Ref.h"
#include "model/core/MongoId.h"

#include <glm/vec3.hpp>

// The questions about one footballer that the team window and the popups ask. Each queues a popup and acts on
// the answer; a RefreshPlayersMessage tells the screens when something has changed.
namespace club {

struct VOPlayer;

// Explains why not when no whole lineup would remain.
void AskToSell(const engine::Ref<VOPlayer>& player);
void AskToRefillStamina(const engine::Ref<VOPlayer>& player);
// Offers a contract of the warehouse, else a paid one, and a longer career when the contract lasts to its
// end. The bonus of the club's director rises from `place`, in world space.
void AskToExtendContract(const engine::Ref<VOPlayer>& player, const glm::vec3& place);
void AskToExtendCareer(const engine::Ref<VOPlayer>& player);

void ShowSkillPoints(const engine::Ref<VOPlayer>& player);
void ShowRetired(const engine::Ref<VOPlayer>& player);
// Lists what can be given to him, with that product chosen if it is named.
void ShowInventory(const engine::Ref<VOPlayer>& player, const core::MongoId& product = {});

}
