#include "engine/input/Events.h"

#include "engine/draw/Screen.h"
#include "engine/input/Controllers.h"
#include "engine/scene/Runtime.h"

#include <SDL.h>

#include <algorithm>
#include <utility>

namespace engine {
namespace {

constexpr int kMouseTouch = 0;

Key KeyOf(const SDL_Keysym& pressed)
{
    // Where letters are not Latin, a key is the one that lies in its place: Ctrl+V pastes everywhere.
    const bool isLetter = pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
    const SDL_Keycode code =
        pressed.sym > 0x7F && isLetter ? SDLK_a + (pressed.scancode - SDL_SCANCODE_A) : pressed.sym;
    const auto in = [code](SDL_Keycode first, SDL_Keycode last) { return code >= first && code <= last; };
    const auto from = [code](Key first, SDL_Keycode start) {
        return static_cast<Key>(static_cast<int>(first) + (code - start));
    };
    if (in(SDLK_a, SDLK_z))
        return from(Key::A, SDLK_a);
    if (in(SDLK_0, SDLK_9))
        return from(Key::Number0, SDLK_0);
    if (in(SDLK_F1, SDLK_F12))
        return from(Key::F1, SDLK_F1);
    static constexpr std::pair<SDL_Keycode, Key> kNamed[] = {{SDLK_ESCAPE, Key::Back},
        {SDLK_AC_BACK, Key::Back}, {SDLK_RETURN, Key::Return}, {SDLK_KP_ENTER, Key::Return},
        {SDLK_TAB, Key::Tab}, {SDLK_SPACE, Key::Space}, {SDLK_BACKSPACE, Key::Backspace},
        {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left}, {SDLK_RIGHT, Key::Right}, {SDLK_UP, Key::Up},
        {SDLK_DOWN, Key::Down}, {SDLK_HOME, Key::Home}, {SDLK_END, Key::End}, {SDLK_PAGEUP, Key::PageUp},
        {SDLK_PAGEDOWN, Key::PageDown}};
    for (const auto& [named, key] : kNamed) {
        if (code == named)
            return key;
    }
    return Key::None;
}

Touch* FindTouch(int id)
{
    for (Touch& touch : Input::Current().Touches) {
        if (touch.Id == id && touch.Phase != TouchPhase::Ended && touch.Phase != TouchPhase::Canceled)
            return &touch;
    }
    return nullptr;
}

// Returns false when the touch before it ended in this frame: the two would pass for two fingers.
bool Begin(int id, const glm::vec2& position, int taps)
{
    if (std::ranges::count(Input::Current().Touches, id, &Touch::Id) > 0)
        return false;
    Touch touch;
    touch.Id = id;
    touch.Position = position;
    touch.TapCount = taps;
    Input::Current().Touches.push_back(touch);
    return true;
}

// This and End return false when the touch only began in this frame.
bool Move(int id, const glm::vec2& position)
{
    Touch* touch = FindTouch(id);
    if (!touch || touch->Position == position)
        return true;
    if (touch->Phase == TouchPhase::Began)
        return false;
    touch->Delta += position - touch->Position;
    touch->Position = position;
    if (touch->Phase == TouchPhase::Stationary)
        touch->Phase = TouchPhase::Moved;
    return true;
}

bool End(int id, const glm::vec2& position)
{
    Touch* touch = FindTouch(id);
    if (!touch)
        return true;
    if (touch->Phase == TouchPhase::Began)
        return false;
    Move(id, position);
    touch->Phase = TouchPhase::Ended;
    return true;
}

std::string& OwnClipboard()
{
    static std::string text;
    return text;
}

}

Events::Events() = default;
Events::~Events() = default;

void Events::Pump(float pixelsPerUnit)
{
    Input::Current().NextFrame();
    _hasTouchedWindow = false;
    SDL_Event event;
    if (_waiting) {
        event = *std::exchange(_waiting, nullptr);
        Take(event, pixelsPerUnit);
    }
    while (SDL_PollEvent(&event)) {
        if (!Take(event, pixelsPerUnit)) {
            _waiting = std::make_unique<SDL_Event>(event);
            return; // what follows it stays in SDL's queue
        }
    }
}

bool Events::Take(const SDL_Event& event, float pixelsPerUnit)
{
    Input& input = Input::Current();
    switch (event.type) {
    case SDL_MOUSEMOTION:
        return TakeMotion(glm::vec2(event.motion.x, event.motion.y) * pixelsPerUnit);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        return TakeButton(event, pixelsPerUnit);
    case SDL_MOUSEWHEEL:
        input.Wheel += glm::vec2(event.wheel.preciseX, event.wheel.preciseY);
        return true;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return TakeFinger(event);
    case SDL_KEYDOWN:
        TakeKey(event);
        return true;
    case SDL_TEXTINPUT:
        input.Typed += event.text.text;
        return true;
    case SDL_JOYDEVICEADDED:
        SDL_JoystickOpen(event.jdevice.which); // It is closed with SDL's controllers.
        return true;
    case SDL_JOYBUTTONDOWN:
        Controllers::Current().WentDown.push_back(event.jbutton.button);
        return true;
    case SDL_QUIT:
        TakeQuit();
        return true;
    case SDL_DISPLAYEVENT:
        _hasTouchedWindow = true;
        return true;
    case SDL_WINDOWEVENT:
        _hasTouchedWindow = true;
        TakeWindow(event);
        return true;
    }
    return true;
}

bool Events::TakeMotion(const glm::vec2& position)
{
    if (!Move(kMouseTouch, position))
        return false;
    Input::Current().Pointer = position;
    Input::Current().IsByFinger = false;
    return true;
}

bool Events::TakeButton(const SDL_Event& event, float pixelsPerUnit)
{
    Input& input = Input::Current();
    const int button = event.button.button == SDL_BUTTON_LEFT ? 0
        : event.button.button == SDL_BUTTON_RIGHT             ? 1
        : event.button.button == SDL_BUTTON_MIDDLE            ? 2
                                                              : -1;
    if (button < 0)
        return true;
    const glm::vec2 position = glm::vec2(event.button.x, event.button.y) * pixelsPerUnit;
    const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
    if (!isDown && input.WentDown[button])
        return false;
    if (button == 0 && isDown && !Begin(kMouseTouch, position, event.button.clicks))
        return false;
    if (button == 0 && !isDown)
        End(kMouseTouch, position);
    input.Pointer = position;
    input.Held[button] = isDown;
    (isDown ? input.WentDown : input.WentUp)[button] = true;
    return true;
}

bool Events::TakeFinger(const SDL_Event& event)
{
    const glm::vec2 position = glm::vec2(event.tfinger.x, event.tfinger.y) * Screen::Current().Size;
    const auto known = std::ranges::find(_fingers, event.tfinger.fingerId, &Finger::Id);
    if (event.type == SDL_FINGERDOWN) {
        int id = 0;
        while (FindTouch(id))
            ++id;
        if (!Begin(id, position, 1))
            return false;
        _fingers.push_back({event.tfinger.fingerId, id});
        Input::Current().IsByFinger = true;
    } else if (known == _fingers.end()) {
        return true;
    } else if (event.type == SDL_FINGERMOTION) {
        if (!Move(known->Touch, position))
            return false;
    } else {
        if (!End(known->Touch, position))
            return false;
        _fingers.erase(known);
    }
    Input::Current().Pointer = position;
    return true;
}

void Events::TakeKey(const SDL_Event& event)
{
    KeyPress press;
    press.Key = KeyOf(event.key.keysym);
    press.Shift = event.key.keysym.mod & KMOD_SHIFT;
    press.Control = event.key.keysym.mod & KMOD_CTRL;
    press.Repeated = event.key.repeat;
    if (press.Key != Key::None)
        Input::Current().Keys.push_back(press);
}

// Leaves a request to quit to the listeners of QuitAsked. Without a listener the program ends.
void Events::TakeQuit()
{
    if (!WindowNotices::Current().QuitAsked.IsEmpty())
        WindowNotices::Current().QuitAsked();
    else if (Runtime* runtime = Runtime::Find())
        runtime->Quit();
}

void Events::TakeWindow(const SDL_Event& event)
{
    WindowNotices& notices = WindowNotices::Current();
    switch (event.window.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
        return notices.Minimised(true);
    case SDL_WINDOWEVENT_RESTORED:
        return notices.Minimised(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        return notices.Focused(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
        LetGo();
        return notices.Focused(false);
    }
}

// What is released while another window has the focus is never told.
void Events::LetGo()
{
    Input& input = Input::Current();
    for (Touch& touch : input.Touches)
        touch.Phase = TouchPhase::Canceled;
    for (size_t button = 0; button < input.Held.size(); ++button)
        input.WentUp[button] = std::exchange(input.Held[button], false);
    _fingers.clear();
}

std::string GetClipboard()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        return OwnClipboard();
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

void SetClipboard(const std::string& text)
{
    OwnClipboard() = text;
    if (SDL_WasInit(SDL_INIT_VIDEO))
        SDL_SetClipboardText(text.c_str());
}

}
