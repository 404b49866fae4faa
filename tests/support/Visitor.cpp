/*
 * Drives a running game through what a player sees: it finds objects by path or by name, clicks
 * them with the pointer and lets frames pass until something appears. Lookups start at Screen,
 * which is the open popup if there is one and the current window otherwise, so a popup hides the
 * window from At, Find and Click. Clicks by path end with a wait for their effect, while
 * ClickWhenShown leaves that to its caller.
 */
#include "support/Visitor.h"

#include "engine/base/Text.h"
#include "engine/canvas/Label.h"
#include "feedback/popups/BaseNotification.h"
#include "match/Game.h"
#include "match/opponent/GameKI.h"
#include "match_flow/GameManager.h"
#include "support/Pictures.h"
#include "support/Weather.h"
#include "ui/Navigator.h"

#include <cmath>

namespace test {
namespace {

constexpr double kFrame = 0.05;

engine::Object* ChildOf(const engine::Object& parent, std::string_view step)
{
    if (!step.starts_with('#'))
        return parent.FindChild(step);
    int before = std::stoi(std::string(step.substr(1)));
    for (const auto& child : parent.Children()) {
        // Inactive children do not use up the count: for "#1" with A inactive, B and C active, B
        // lowers it from 1 to 0 and C is returned.
        if (child->IsActiveSelf() && before-- == 0)
            return child.get();
    }
    return nullptr;
}

engine::Object* FindShown(const engine::Object& parent, const std::string& name)
{
    // Goes depth first, so a child's descendants come before its next sibling. A hidden child is
    // skipped with everything below it.
    for (const auto& child : parent.Children()) {
        if (!child->IsActive())
            continue;
        if (engine::Object* const found = child->Name == name ? child.get() : FindShown(*child, name))
            return found;
    }
    return nullptr;
}

}

Visitor::Visitor(LocalGame::Run run, server::Beginning beginning)
    : Game(MakeWeather, run, beginning)
{
    Game.RunUntil(
        [this] { return !Window().empty() || Game.Get<match_flow::IGameManager>()->GetCurrentGame(); });
    Game.Frames(10, 0.2); // The loading screen fades.
    UsePictureSize();
}

void Visitor::Open(const std::string& window)
{
    ui::Navigate destination{this, window};
    destination.Mode = ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance;
    Game.Get<core::IMessageBus>()->Publish(destination);
    Wait(0.6);
}

std::string Visitor::Window() const
{
    const std::optional<ui::Navigate>& shown = Game.Get<ui::INavigator>()->CurrentNavigate();
    return shown ? shown->ScreenType : "";
}

feedback::BaseNotification* Visitor::Popup() const
{
    return Game.Runtime.FindFirst<feedback::BaseNotification>();
}

std::string Visitor::PopupType() const { return Popup() ? Popup()->PopupType() : ""; }

engine::Object& Visitor::Screen() const
{
    // Without a popup there must be a window, or value() throws. Find checks this beforehand and
    // returns null instead.
    return Popup() ? Popup()->GetObject()
                   : Game.Get<ui::INavigator>()->CurrentNavigate().value().WindowInstance->GetObject();
}

engine::Object* Visitor::Find(const std::string& name) const
{
    return Popup() || !Window().empty() ? FindShown(Screen(), name) : nullptr;
}

engine::Object& Visitor::At(const std::string& path) const
{
    engine::Object* object = &Screen();
    for (const std::string_view step : engine::Split(path, '/')) {
        if (!ChildOf(*object, step))
            throw engine::Error(object->Path() + " has no " + std::string(step));
        object = ChildOf(*object, step);
    }
    return *object;
}

std::string Visitor::TextAt(const std::string& path) const
{
    return engine::Handle(At(path).Get<engine::Label>())->Text();
}

// Rounds to whole frames: 0.6 seconds make 12, and less than 0.025 seconds make none.
void Visitor::Wait(double seconds) { Game.Frames(static_cast<int>(std::lround(seconds / kFrame)), kFrame); }

void Visitor::Click(const std::string& path, double thenWait)
{
    Hand.Click(At(path));
    Wait(thenWait);
}

void Visitor::Answer(int button, double thenWait)
{
    Click("Body/Panel/Buttons/#" + std::to_string(button), thenWait);
}

void Visitor::WaitUntil(const std::function<bool()>& condition)
{
    // The condition is tested before the first frame, so one that already holds costs no time.
    // Each round adds 0.1 seconds, which allows about 600 rounds before the throw.
    for (double waited = 0; !condition(); waited += 2 * kFrame) {
        if (waited > 60)
            throw engine::Error("the player waits in vain before " + Window() + " " + PopupType());
        Game.Save(); // The server takes real time, which must not count as the game's.
        Game.Frames(1, 2 * kFrame);
    }
}

void Visitor::WaitFor(const std::string& window)
{
    WaitUntil([&] { return Window() == window; });
}

void Visitor::ClickWhenShown(const std::string& name)
{
    WaitUntil([&] { return Find(name); });
    Wait(0.5);
    // Looked up again, because the frames since the first sight may have replaced the object.
    Hand.Click(*engine::Handle(Find(name)));
}

void Visitor::Type(const std::string& text)
{
    engine::Input::Current().Typed = text;
    Hand.Hover(engine::Input::Current().Pointer);
}

void Visitor::PlayMatch()
{
    const auto games = Game.Get<match_flow::IGameManager>();
    WaitUntil([&] { return static_cast<bool>(games->GetCurrentGame()); });
    const engine::Ref<match::Game> match = games->GetCurrentGame();
    match->SetPlanner(match::Side::User, engine::MakeRef<match::GameKI>(3, 1));
    WaitUntil([&] {
        // Up to 500 turns run within one check of the condition. If the match is still going,
        // WaitUntil runs a frame and the next check carries on. While the turn is 0, nothing is
        // ended.
        for (int step = 0; step < 500 && match->CurrentTurn() > 0 && !match->IsEnded(); ++step) {
            match->EndOwnTurn();
            match->Update();
        }
        return match->IsEnded();
    });
}

void Visitor::Look(const std::string& name) { TakePicture(Game.Runtime, name); }

}
