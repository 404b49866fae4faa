#pragma once

#include "engine/draw/Renderer.h"
#include "engine/scene/Runtime.h"

#include <glm/vec2.hpp>

#include <memory>
#include <string>

namespace engine {

enum class Display { Window, None };

// The surface on which a running program is seen, and where its input comes from: it feeds Input, Screen and
// WindowNotices and draws in the phases of the runtime. Programs without one run all the same.
class Window {
public:
    // Display::None draws real pictures on a machine without a display.
    Window(Runtime& runtime, const std::string& title, glm::ivec2 size = {1280, 720},
        Display display = Display::Window);
    ~Window();

    Renderer& GetRenderer();

private:
    struct Parts;

    std::unique_ptr<Parts> _parts;
};

// A plain box of the desktop with a text, which waits until it is closed: for a program that cannot show its
// own window. Does nothing where there is no desktop.
void ShowBox(const std::string& title, const std::string& text);

}
