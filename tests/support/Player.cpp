/*
 * Plays a local game as a person with a mouse would: it asks which window or popup is open, looks
 * up shown objects by name and clicks them. Lookups read the scene as it stands, so a pointer from
 * Find should not be kept across frames. A popup takes precedence over the window behind it.
 * Waiting for something goes through WaitUntil, which saves and runs one long frame between two
 * checks of its condition.
 */
#include "support/Player.h"

#include "feedback/PopupManager.h"
#include "match/Game.h"
#include "match/opponent/GameKI.h"
#include "match_flow/GameManager.h"
#include "ui/Navigator.h"

namespace test {
namespace {

constexpr double kLongFrame = 0.1; // seconds

feedback::BaseNotification* OpenPopupOf(const LocalGame& game)
{
    const engine::Object* scene = &dynamic_cast<engine::Component&>(*game.Get<ui::INavigator>()).GetObject();
    while (scene->Parent())
        scene = scene->Parent();
    // The cast turns a notification of some other type into null, which callers read as no popup.
    return dynamic_cast<feedback::BaseNotification*>(
        scene->GetBelow<feedback::PopupManager>()->GetActiveNotification());
}

engine::Object* FindShown(const engine::Object& parent, const std::string& name)
{
    for (const auto& child : parent.Children()) {
        // A hidden object hides its whole subtree, so the search does not go below it.
        if (!child->IsActive())
            continue;
        if (engine::Object* const found = child->Name == name ? child.get() : FindShown(*child, name))
            return found;
    }
    return nullptr;
}

}

std::string Player::Window() const
{
    const std::optional<ui::Navigate>& shown = _game.Get<ui::INavigator>()->CurrentNavigate();
    return shown ? shown->ScreenType : "";
}

std::string Player::Popup() const { return OpenPopupOf(_game) ? OpenPopupOf(_game)->PopupType() : ""; }

engine::Object* Player::Screen() const
{
    if (feedback::BaseNotification* const popup = OpenPopupOf(_game))
        return &popup->GetObject();
    const std::optional<ui::Navigate>& shown = _game.Get<ui::INavigator>()->CurrentNavigate();
    return shown ? &shown->WindowInstance->GetObject() : nullptr;
}

engine::Object* Player::Find(const std::string& name) const
{
    return Screen() ? FindShown(*Screen(), name) : nullptr;
}

void Player::WaitUntil(const std::function<bool()>& condition)
{
    for (double waited = 0; !condition(); waited += kLongFrame) {
        // This is game time: at 0.1 seconds a frame, it gives up after about 600 frames.
        if (waited > 60)
            throw engine::Error("the player waits in vain before " + Window() + " " + Popup());
        _game.Save(); // The server takes real time, which must not count as the game's.
        _game.Frames(1, kLongFrame);
    }
}

void Player::WaitFor(const std::string& window)
{
    WaitUntil([&] { return Window() == window; });
}

void Player::Click(const std::string& name)
{
    WaitUntil([&] { return Find(name); });
    _game.Frames(5, kLongFrame);
    // Looked up again, because the five frames may have replaced the object that was found before.
    Hand.Click(*engine::Handle(Find(name)));
}

void Player::Type(const std::string& text)
{
    engine::Input::Current().Typed = text;
    Hand.Hover(engine::Input::Current().Pointer);
}

void Player::PlayMatch()
{
    const auto games = _game.Get<match_flow::IGameManager>();
    WaitUntil([&] { return static_cast<bool>(games->GetCurrentGame()); });
    const engine::Ref<match::Game> match = games->GetCurrentGame();
    match->SetPlanner(match::Side::User, engine::MakeRef<match::GameKI>(3, 1));
    WaitUntil([&] {
        // Without a running turn the loop ends at once, and WaitUntil lets a frame pass before the
        // next try.
        for (int step = 0; step < 500 && match->CurrentTurn() > 0 && !match->IsEnded(); ++step) {
            match->EndOwnTurn();
            match->Update();
        }
        return match->IsEnded();
    });
}

}
