#include "engine/input/Controllers.h"

#include <SDL.h>

namespace engine {

Controllers& Controllers::Current()
{
    static Controllers controllers;
    return controllers;
}

Subscription Controllers::Listen()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_InitSubSystem(SDL_INIT_JOYSTICK) != 0)
        return {};
    return Subscription([] { SDL_QuitSubSystem(SDL_INIT_JOYSTICK); });
}

}
