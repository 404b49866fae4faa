#pragma once

namespace world {
class GameEntity;
}

namespace park {

// Gives an object an AnimationModule when its definition has a component of the type "animatedobject". If the
// definition also has the render state "triggered", the object is in that state while agents are in the
// trigger of its model, and for a moment longer.
void AddAnimatedObjectModules(world::GameEntity& entity);

}
