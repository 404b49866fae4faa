#include "match_flow/MatchByHand.h"

#include "devtools/matches/SampleMatch.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/draw/Window.h"
#include "match/GameSimulator.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match_flow/GameManager.h"
#include "model/app/GetUserResponse.h"
#include "model/match_flow/VOGame.h"
#include "ui/Navigator.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <cstdlib>

namespace test {

void MatchByHand::Start(Seat seat, const engine::Ref<match::IGameKI>& opponent, int seed)
{
    RunUntil([this] { return Match || Get<ui::INavigator>()->CurrentNavigate(); });
    const engine::Ref<match_flow::VOGame> record =
        devtools::SampleRecord({.Seed = seed, .UserId = Club().User->Id});
    if (seat == Seat::Away)
        std::swap(record->Teams[0], record->Teams[1]);
    const auto games = Get<match_flow::IGameManager>();
    games->SetGame(record, opponent);
    Match = games->GetCurrentGame();
    games->StartGame();
    WaitForPlanning();
}

MatchByHand::Footballer& MatchByHand::Own(size_t number) const
{
    return *Match->GetEntitesForTeam(Match->UserTeam()).at(number);
}

void MatchByHand::GiveBall(Footballer& footballer, const glm::vec2& place)
{
    footballer.PhysicsModule().SnapToPosition({engine::Fixed(place.x), engine::Fixed(place.y)});
    Match->ChangeBallPossession(&footballer);
    footballer.PhysicsModule().LookAt(Match->GetGoalForTeam(Match->OpponentTeam()).Position());
    Match->Simulator().SaveTurnStart();
    Hand.Wait(0.5);
}

park_view::Pin* MatchByHand::BallPinOf(Footballer& piece) const
{
    for (park_view::Pin* const pin : Runtime.FindObject("Pins")->GetAllBelow<park_view::Pin>()) {
        const auto config = engine::RefCast<park_view::DragPinConfig>(pin->Config());
        if (config && config->Entity == piece.Owner() && pin->Clicked)
            return pin;
    }
    return nullptr;
}

engine::Object& MatchByHand::Control(const std::string& path)
{
    return *engine::Handle(Runtime.FindObject("UI")->FindChild("Match/" + path));
}

glm::vec2 MatchByHand::PlaceOf(const Footballer& piece) { return match::ToVector2(piece.Position()); }

glm::vec2 MatchByHand::Pixels(const glm::vec2& place, float height)
{
    return ui::WorldGUIUtils::MainCamera().WorldToScreen({place.x, height, place.y});
}

glm::vec2 MatchByHand::PointerFor(const glm::vec2& target) const
{
    const float offset = engine::Input::Current().IsByFinger ? 2 : 0;
    return Pixels(target + glm::vec2(Match->UserTeam().IsHomeTeam ? offset : -offset, 0));
}

void MatchByHand::Drag(const glm::vec2& from, const glm::vec2& to)
{
    Hand.Down(from);
    Hand.MoveBy({0, 15});
    Hand.MoveBy(to - engine::Input::Current().Pointer, 2);
}

void MatchByHand::DragFootballer(Footballer& piece, const glm::vec2& target)
{
    Drag(Pixels(PlaceOf(piece), 1.5f), PointerFor(target));
}

void MatchByHand::DragBall(Footballer& piece, const glm::vec2& target)
{
    DragBallOnto(piece, PointerFor(target));
}

void MatchByHand::DragBallOnto(Footballer& piece, const glm::vec2& pixels)
{
    Hand.Wait(0.2);
    Drag(Hand::MiddleOf(engine::Handle(BallPinOf(piece))->GetObject()), pixels);
}

void MatchByHand::Tap(const glm::vec2& pixels)
{
    Hand.Down(pixels);
    Hand.Up();
}

// A throw-in is set up behind a dark screen, after its turn has begun.
void MatchByHand::WaitForPlanning()
{
    const auto mayPlan = [this] {
        return Match->TurnActive() && !Match->HasFlag(match::TurnFlags::ExecutingThrowIn);
    };
    for (int frame = 0; frame < 1000 && !mayPlan() && !Match->IsEnded(); ++frame)
        Frames(1, 0.1);
    ASSERT_TRUE(mayPlan() || Match->IsEnded());
    Frames(7, 0.1); // The view glides back.
}

std::string MatchByHand::PlanOf(const Footballer& footballer)
{
    const std::map<std::string_view, std::string> words{{"PlayerMoveInput", "run"}, {"PassBallInput", "pass"},
        {"ShootBallInput", "shot"}, {"KickoffInput", "kick"}};
    std::vector<std::string> steps;
    for (const auto& step : footballer.GetInput() ? footballer.GetInput()->Inputs() : match::Actions())
        steps.push_back(words.at(step->Type()));
    return engine::Join(steps, " ");
}

void MatchByHand::Picture(const std::string& name)
{
    const char* const folder = std::getenv("TOUCHLINE_PICTURES");
    if (!folder)
        return;
    engine::Window surface(Runtime, name, engine::Screen::Current().Size, engine::Display::None);
    surface.GetRenderer().Draw();
    engine::WriteFile(
        std::filesystem::path(folder) / (name + ".png"), surface.GetRenderer().Picture()->ToPng());
}

}
