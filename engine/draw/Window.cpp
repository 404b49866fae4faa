#include "engine/draw/Window.h"

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/draw/Screen.h"
#include "engine/input/EndSignals.h"
#include "engine/input/Events.h"

#include <SDL.h>

#include <algorithm>
#include <string_view>

namespace engine {
namespace {

// Seconds from picture to picture while nobody looks closely: every third frame, even if that comes a little
// early.
constexpr double kLongPause = 0.085;
constexpr double kPatience = 5; // Seconds after which a player who has touched nothing only looks on.

// SDL itself, as long as a window lives.
struct Video {
    explicit Video(Display display)
    {
        if (display == Display::None)
            SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
            throw Error(std::string("no display to open a window on: ") + SDL_GetError());
        // Without a display it would fall back to drawing where nobody sees it, which only scripts ask for.
        const std::string_view driver = SDL_GetCurrentVideoDriver();
        if (display == Display::Window && driver == "offscreen" && !SDL_GetHint(SDL_HINT_VIDEODRIVER))
            throw Error("there is no display to open a window on");
    }
    ~Video() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
};

// Makes the window fit with its frame into what the panels of the desktop leave free, and puts it into the
// middle of that.
void FitIntoScreen(SDL_Window* window)
{
    SDL_PumpEvents(); // With these the desktop tells how wide the frame is.
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(std::max(SDL_GetWindowDisplayIndex(window), 0), &room) != 0)
        return;
    int top = 0, left = 0, bottom = 0, right = 0, width = 0, height = 0;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    SDL_GetWindowSize(window, &width, &height);
    room = {room.x + left, room.y + top, room.w - left - right, room.h - top - bottom};
    width = std::min(width, room.w);
    height = std::min(height, room.h);
    SDL_SetWindowSize(window, width, height);
    SDL_SetWindowPosition(window, room.x + (room.w - width) / 2, room.y + (room.h - height) / 2);
}

SDL_Window* Open(const std::string& title, const glm::ivec2& size)
{
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_Window* window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
        size.x, size.y, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window)
        throw Error(std::string("the window cannot be opened: ") + SDL_GetError());
    if (SDL_GetCurrentVideoDriver() != std::string_view("offscreen")) {
        SDL_SetWindowMinimumSize(window, 640, 360);
        FitIntoScreen(window);
    }
    return window;
}

SDL_GLContext MakeContext(SDL_Window* window)
{
    const SDL_GLContext context = SDL_GL_CreateContext(window);
    if (!context)
        throw Error(std::string("OpenGL 3.3 is missing: ") + SDL_GetError());
    SDL_GL_SetSwapInterval(0); // the runtime paces the frames
    return context;
}

template <auto Delete>
struct Deleter {
    template <class T>
    void operator()(T* object) const
    {
        Delete(object);
    }
};

}

struct Window::Parts {
    Parts(Runtime& program, const std::string& title, const glm::ivec2& size, Display display)
        : _video(display)
        , _window(Open(title, size))
        , _context(MakeContext(_window.get()))
        , _input(program.OnPhase(Phase::Input, [this] { TakeInput(); }))
        , _drawing(program.OnPhase(Phase::Draw, [this] { Draw(); }))
        , _focus(WindowNotices::Current().Focused.Subscribe([this](bool hasFocus) { _hasFocus = hasFocus; }))
    {
        Measure();
    }

    Renderer& GetRenderer() { return _renderer; }

private:
    // After a signal to end, the display is left alone. In a logout it goes next, and a word to a display
    // that has gone ends the program before it has saved.
    void TakeInput()
    {
        if (EndSignals::HasOneCome())
            return Input::Current().NextFrame();
        SDL_PumpEvents();
        if (SDL_HasEvents(SDL_KEYDOWN, SDL_MOUSEWHEEL) || SDL_HasEvents(SDL_FINGERDOWN, SDL_FINGERMOTION))
            _lastUse = Clock::Current().Seconds();
        _events.Pump(_pixelsPerUnit);
        Measure();
        if (_events.HasTouchedWindow()) {
            _renderer.Forget();
            _next = _lastPicture = 0;
        }
    }

    void Measure()
    {
        glm::ivec2 units, pixels;
        SDL_GetWindowSize(_window.get(), &units.x, &units.y);
        SDL_GL_GetDrawableSize(_window.get(), &pixels.x, &pixels.y);
        if (pixels.x < 1 || pixels.y < 1)
            return; // minimised
        _pixelsPerUnit = static_cast<float>(pixels.x) / static_cast<float>(std::max(units.x, 1));
        Screen& screen = Screen::Current();
        float dots = 0;
        const int display = std::max(SDL_GetWindowDisplayIndex(_window.get()), 0);
        const bool isKnown = SDL_GetDisplayDPI(display, &dots, nullptr, nullptr) == 0 && dots > 0;
        screen.DotsPerInch = isKnown ? dots : 96;
        if (screen.Size == glm::vec2(pixels))
            return;
        screen.Size = pixels;
        Screen::Resized()();
    }

    void Draw()
    {
        if (EndSignals::HasOneCome() || SDL_GetWindowFlags(_window.get()) & SDL_WINDOW_MINIMIZED)
            return; // nobody sees it
        constexpr double kAccuracy = 1e-6;
        const double start = Clock::Current().Seconds();
        const bool isWatched = _hasFocus && !(_renderer.MovesBackdropAlone() && start > _lastUse + kPatience);
        if (start < std::max(_next, isWatched ? 0 : _lastPicture + kLongPause) - kAccuracy
            || !_renderer.Draw())
            return;
        SDL_GL_SwapWindow(_window.get());
        _lastPicture = start;
        _next = Clock::Current().Seconds() + _renderer.Pause();
    }

    Video _video;
    std::unique_ptr<SDL_Window, Deleter<SDL_DestroyWindow>> _window;
    std::unique_ptr<void, Deleter<SDL_GL_DeleteContext>> _context;
    Renderer _renderer;
    Events _events;
    float _pixelsPerUnit = 1;
    bool _hasFocus = true; // until it is lost: not every desktop gives it
    double _lastUse = 0; // when a key, a finger or the mouse did something
    double _lastPicture = 0, _next = 0; // when one was drawn, and when the next may be
    Subscription _input, _drawing, _focus;
};

Window::Window(Runtime& runtime, const std::string& title, glm::ivec2 size, Display display)
    : _parts(std::make_unique<Parts>(runtime, title, size, display))
{
}

Window::~Window() = default;

Renderer& Window::GetRenderer() { return _parts->GetRenderer(); }

void ShowBox(const std::string& title, const std::string& text)
{
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

}
