#pragma once

#include <glm/vec3.hpp>

namespace world {
class GameEntity;
}

// What a developer can tell a visitor. He drops what he does, carries out the order in a behaviour state of
// its own, and strolls again. An order that cannot be carried out ends at once.
namespace devtools::VisitorOrders {

inline constexpr const char* kState = "order";

void SendTo(world::GameEntity& visitor, const glm::vec3& point); // He applauds when he is there.
void SendToKiosk(world::GameEntity& visitor); // the nearest by the paths
void SendToFountain(world::GameEntity& visitor); // the one with the shortest queue
// The free seat that is nearest as the crow flies. If no path leads there, he goes as near as he can.
void SendToBench(world::GameEntity& visitor);

}
