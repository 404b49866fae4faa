#include "engine/input/Events.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace engine {
namespace {

SDL_Event Button(bool isDown, int x)
{
    SDL_Event event{};
    event.type = isDown ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.clicks = 1;
    return event;
}

SDL_Event Finger(uint32_t type, int64_t id, float x = 0)
{
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = id;
    event.tfinger.x = x; // as a share of the window
    return event;
}

class EventsTest : public testing::Test {
protected:
    EventsTest() { Input::Current() = Input(); }
    ~EventsTest() override { Input::Current() = Input(); }

    Input& Now = Input::Current();
    engine::Events Events;
};

TEST_F(EventsTest, ClickWithinOneFrameIsSeenForTwo)
{
    EXPECT_TRUE(Events.Take(Button(true, 10), 2));
    ASSERT_FALSE(Events.Take(Button(false, 12), 2)); // has to wait
    ASSERT_EQ(Now.Touches.size(), 1u);
    EXPECT_EQ(Now.Touches[0].Phase, TouchPhase::Began);
    EXPECT_EQ(Now.Touches[0].Position.x, 20); // pixels
    EXPECT_TRUE(Now.Held[0] && Now.WentDown[0] && !Now.WentUp[0]);

    Now.NextFrame();
    EXPECT_TRUE(Events.Take(Button(false, 12), 2));
    EXPECT_EQ(Now.Touches[0].Phase, TouchPhase::Ended);
    EXPECT_EQ(Now.Touches[0].Delta.x, 4);
    EXPECT_TRUE(!Now.Held[0] && !Now.WentDown[0] && Now.WentUp[0]);
    Now.NextFrame();
    EXPECT_TRUE(Now.Touches.empty());
}

TEST_F(EventsTest, AQuickDragIsSeenWhereItBegan)
{
    SDL_Event motion{};
    motion.type = SDL_MOUSEMOTION;
    motion.motion.x = 90;
    const std::pair<SDL_Event, SDL_Event> drags[] = {
        {Button(true, 10), motion}, {Finger(SDL_FINGERDOWN, 77, 0.1f), Finger(SDL_FINGERMOTION, 77, 0.9f)}};
    for (const auto& [press, move] : drags) {
        Now = Input();
        EXPECT_TRUE(Events.Take(press, 1));
        const glm::vec2 place = Now.Pointer;
        EXPECT_FALSE(Events.Take(move, 1)); // has to wait
        EXPECT_EQ(Now.Touches[0].Position, place);
        EXPECT_EQ(Now.Pointer, place);
        Now.NextFrame();
        EXPECT_TRUE(Events.Take(move, 1));
        EXPECT_EQ(Now.Touches[0].Phase, TouchPhase::Moved);
        EXPECT_GT(Now.Touches[0].Delta.x, 0);
    }
}

TEST_F(EventsTest, TwoQuickDragsInOneFrameAreNoTwoFingers)
{
    const std::pair<SDL_Event, SDL_Event> touches[] = {
        {Button(true, 10), Button(false, 10)}, {Finger(SDL_FINGERDOWN, 77), Finger(SDL_FINGERUP, 77)}};
    for (const auto& [press, release] : touches) {
        Now = Input();
        Events.Take(press, 1);
        Now.NextFrame();
        EXPECT_TRUE(Events.Take(release, 1));
        EXPECT_FALSE(Events.Take(press, 1)); // has to wait
        EXPECT_EQ(Now.Touches.size(), 1u);
        Now.NextFrame();
        EXPECT_TRUE(Events.Take(press, 1));
        EXPECT_EQ(Now.Touches.size(), 1u);
    }
}

TEST_F(EventsTest, LettersAreFoundOnEveryKeyboard)
{
    const struct {
        SDL_Keysym pressed;
        Key key;
    } cases[] = {
        {{SDL_SCANCODE_V, SDLK_v}, Key::V},
        {{SDL_SCANCODE_Q, SDLK_a}, Key::A}, // French
        {{SDL_SCANCODE_V, 0x43C}, Key::V}, // Russian
        {{SDL_SCANCODE_SEMICOLON, 0xF6}, Key::None}, // German
        {{SDL_SCANCODE_ESCAPE, SDLK_ESCAPE}, Key::Back},
    };
    for (const auto& c : cases) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym = c.pressed;
        Now.NextFrame();
        Events.Take(event, 1);
        EXPECT_EQ(Now.Keys.empty() ? Key::None : Now.Keys[0].Key, c.key) << c.pressed.sym;
    }
}

TEST_F(EventsTest, LosingTheWindowLetsGoOfEverything)
{
    Events.Take(Button(true, 10), 1);
    Events.Take(Finger(SDL_FINGERDOWN, 77), 1);
    ASSERT_EQ(Now.Touches.size(), 2u);
    EXPECT_NE(Now.Touches[0].Id, Now.Touches[1].Id);
    SDL_Event lost{};
    lost.type = SDL_WINDOWEVENT;
    lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    Events.Take(lost, 1);
    EXPECT_EQ(Now.Touches[0].Phase, TouchPhase::Canceled);
    EXPECT_FALSE(Now.Held[0]);
    Now.NextFrame();
    EXPECT_TRUE(Events.Take(Finger(SDL_FINGERUP, 77), 1)); // of a touch that is over
    EXPECT_TRUE(Now.Touches.empty());
}

}
}
