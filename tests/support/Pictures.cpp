#include "support/Pictures.h"

#include "engine/base/Files.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"

#include <cstdio>
#include <cstdlib>

namespace test {

void UsePictureSize()
{
    if (const char* const size = std::getenv("TOUCHLINE_PICTURE_SIZE")) {
        glm::vec2& screen = engine::Screen::Current().Size;
        std::sscanf(size, "%fx%f", &screen.x, &screen.y);
    }
}

void TakePicture(engine::Runtime& runtime, const std::string& name)
{
    const char* const folder = std::getenv("TOUCHLINE_PICTURES");
    if (!folder)
        return;
    // The surface lasts for one picture, because it would take the pointer from the hand.
    engine::Window surface(runtime, name, glm::ivec2(engine::Screen::Current().Size), engine::Display::None);
    surface.GetRenderer().Draw();
    engine::WriteFile(
        std::filesystem::path(folder) / (name + ".png"), surface.GetRenderer().Picture()->ToPng());
}

}
