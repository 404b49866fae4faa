#pragma once

#include <map>
#include <string>

namespace engine {

class Texture;

struct TextureNote {
    std::string Name; // It is empty for a picture that the program has made.
    bool IsTarget = false; // A camera draws into it.
};

// Returns all textures that are alive, for developers' pages. Each enters and leaves by itself, on the game's
// thread, and whoever knows more about one writes it into its note.
std::map<const Texture*, TextureNote>& TextureCensus();

}
