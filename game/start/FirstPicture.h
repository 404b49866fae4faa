#pragma once

namespace engine {
class Runtime;
}

namespace start {

// Draws one frame with the loading picture, which stays in the window while the game's scene and its services
// are built.
void ShowFirstPicture(engine::Runtime& runtime);

}
