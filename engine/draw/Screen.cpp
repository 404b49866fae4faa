#include "engine/draw/Screen.h"

namespace engine {

Screen& Screen::Current()
{
    static Screen screen;
    return screen;
}

Event<>& Screen::Resized()
{
    static Event<> resized;
    return resized;
}

}
