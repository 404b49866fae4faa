#include "match/GamePieces.h"

#include "animation/AnimationRepository.h"
#include "club/TeamFormationHelper.h"
#include "match/pieces/FootballerAnimations.h"
#include "match/pieces/MatchFactories.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "park/InstanceManager.h"
#include "park/entities/FactoryManager.h"

#include <algorithm>

namespace match {
namespace {

std::vector<FixedVector2> FormationOf(const GameTeam& team)
{
    std::vector<FixedVector2> places;
    for (const world::Cell cell :
        club::TeamFormationHelper::GetIngamePositions(team.Formation(), team.IsHomeTeam))
        places.push_back({cell.X(), cell.Y()});
    return places;
}

Fixed FacingOf(const GameTeam& team) { return team.IsHomeTeam ? 0 : 180; }

std::string DefinitionOf(const club::VOPlayer& player, const char* variant)
{
    return (player.PlayerType == club::PlayerType::Goalkeeper ? "goalkeeper" : "player")
        + std::string(variant);
}

}

GamePieces::GamePieces(Game& game, core::ServiceManager& services)
    : _game(game)
    , _factories(services.GetService<park::IFactoryManager>())
    , _instances(services.GetService<park::IInstanceManager>())
{
    const auto footballers = _factories->GetFactory<PlayerFactory>();
    for (const std::string id : {"player", "goalkeeper"}) {
        // The other client shows our footballers as opponents, and must count the same frames.
        const std::string actor = footballers->GetGameObjectDefinition(id)->AnimationActor();
        if (actor != footballers->GetGameObjectDefinition(id + "_opponent")->AnimationActor())
            throw engine::ArgumentError("the opponent's " + id + " has other animations");
        CheckFootballerAnimations(*services.GetService<animation::AnimationRepository>()->GetConfig(actor));
    }
}

void GamePieces::Create()
{
    const auto ball = _factories->GetFactory<BallFactory>()->CreateEntity("ball", {.Game = &_game});
    AddPiece(ball, DrawBallPosition(*_game.GetTeams().front()), 0);
    _ball = ball->GetModule<BallBehaviourModule>();

    for (const engine::Ref<GameTeam>& team : _game.GetTeams()) {
        const std::vector<FixedVector2> places = FormationOf(*team);
        const char* const variant = team.Get() == &_game.UserTeam() ? "" : "_opponent";
        Footballers& side = _sides[!team->IsHomeTeam];
        for (const engine::Ref<club::VOPlayer>& player : team->GetPlayers()) {
            const auto entity = _factories->GetFactory<PlayerFactory>()->CreateEntity(
                DefinitionOf(*player, variant), {.Player = player, .Team = team, .Game = &_game});
            AddPiece(entity, places[side.size()], FacingOf(*team));
            side.push_back(entity->GetModule<BasePlayerDataProvider>());
            _footballers.push_back(side.back());
        }
    }
    for (const engine::Ref<GameTeam>& team : _game.GetTeams()) {
        const auto goal = _factories->GetFactory<GoalFactory>()->CreateEntity("goal", {team, &_game});
        AddPiece(goal, team->IsHomeTeam ? kHomeGoalPosition : kAwayGoalPosition, FacingOf(*team));
        _goals[!team->IsHomeTeam] = goal->GetModule<GoalBehaviourModule>();
    }
}

// The ball goes to one of the three field players behind the two forwards.
FixedVector2 GamePieces::DrawBallPosition(const GameTeam& team) const
{
    const std::vector<FixedVector2> places = FormationOf(team);
    return places[static_cast<size_t>(_game.Pitch().Random.Range(1, static_cast<int>(places.size()) - 2))];
}

void GamePieces::Add(const engine::Ref<world::GameEntity>& entity, FixedVector2 position, Fixed rotation)
{
    const auto transform = entity->GetModule<FixedPointPositionModule>();
    transform->SetPosition(position);
    transform->SetRotation(rotation);
    entity->Spatial->MoveTo(static_cast<float>(position.X), static_cast<float>(position.Y), 0);
    entity->Spatial->SetRotation(static_cast<float>(rotation));
    _instances->Current().EntityManager->AddEntity(entity);
}

void GamePieces::AddPiece(const engine::Ref<world::GameEntity>& entity, FixedVector2 position, Fixed rotation)
{
    Add(entity, position, rotation);
    PhysicsListenerModule& piece = *entity->GetModule<PhysicsListenerModule>();
    piece.RootPosition().SetBody(
        _game.Pitch(), _game.Pitch().Join(piece, position, rotation, piece.Shapes()));
    _entities.push_back(entity.Get());
}

void GamePieces::ResetTeams(const GameTeam& kickingOff)
{
    _game.ChangeBallPossession(nullptr);
    for (const engine::Ref<GameTeam>& team : _game.GetTeams()) {
        const std::vector<FixedVector2> places = FormationOf(*team);
        for (size_t i = 0; const auto& player : _game.GetEntitesForTeam(*team)) {
            BasePlayerBehaviourModule& behaviour = player->PhysicsModule();
            behaviour.Interrupt();
            behaviour.SnapToPosition(places[i++]);
            behaviour.SetRotation(FacingOf(*team));
        }
    }
    _ball->SnapToPosition(DrawBallPosition(kickingOff));
    _ball->ResetForce();
    _ball->RootPosition().ForgetContacts();
}

void GamePieces::ThrowIn(const GameTeam& team, FixedVector2 position)
{
    const Footballers& side = _game.GetEntitesForTeam(team);
    const auto thrower = *std::ranges::min_element(side.begin() + 1, side.end(), {},
        [&](const auto& player) { return ExactSquare(player->Position() - position); });
    const Fixed left = PitchDimension.Min().X, right = PitchDimension.Max().X;
    const bool isRight = position.X - left > right - position.X;
    // A ball over the goal line is thrown in at the corner. From behind that line it would be out again at
    // once.
    const Fixed y = std::clamp(position.Y, PitchDimension.Min().Y, PitchDimension.Max().Y);
    thrower->PhysicsModule().SnapToPosition({isRight ? right : left, y});
    thrower->PhysicsModule().SetRotation(isRight ? -90 : 90);
    _game.ChangeBallPossession(thrower);
}

void GamePieces::RemoveAll()
{
    for (const auto& player : _footballers)
        player->RemoveInput();
    for (const auto& ghost : world::Entities(_ghosts))
        RemoveGhost(ghost);
    for (const auto& entity : _entities)
        entity->EntityManager().RemoveEntity(entity);
    ForgetIfGone();
}

void GamePieces::ForgetIfGone()
{
    if (!_entities.empty() && _entities.front())
        return;
    _entities.clear();
    _ghosts.clear();
    _footballers.clear();
    _ball = nullptr;
    _sides = {};
}

engine::Handle<BasePlayerDataProvider> GamePieces::AddGhost(
    const BasePlayerDataProvider& of, FixedVector2 position, bool isPicture)
{
    VOPlayerData data = of.Data();
    data.IsGhost = true;
    data.IsPicture = isPicture;
    const auto ghost = _factories->GetFactory<PlayerFactory>()->CreateEntity(
        DefinitionOf(*data.Player, "_ghost_clickable"), data);
    Add(ghost, position, 0);
    _ghosts.push_back(ghost.Get());
    return ghost->GetModule<BasePlayerDataProvider>();
}

engine::Handle<world::GameEntity> GamePieces::AddGhostBall(FixedVector2 position)
{
    const auto ghost =
        _factories->GetFactory<BallFactory>()->CreateEntity("ball_ghost", {.IsGhost = true, .Game = &_game});
    Add(ghost, position, 0);
    return _ghosts.emplace_back(ghost.Get());
}

void GamePieces::RemoveGhost(engine::Handle<world::GameEntity> ghost)
{
    if (!ghost)
        return;
    std::erase(_ghosts, ghost);
    ghost->EntityManager().RemoveEntity(ghost);
}

}
