#include "match/actions/PlayerMoveInput.h"

#include "match/Game.h"
#include "match/GamePieces.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park_view/marks/PreviewMessages.h"
#include "world/GameEntity.h"

namespace match {

PlayerMoveInput::PlayerMoveInput(BasePlayerDataProvider& player, Carrying carrying)
    : Position(player.Real().Position())
    , Target(Position)
    , _player(&player.Real())
    , _carrying(carrying)
    , _originalRotation(_player->Transform().Rotation())
{
}

Fixed PlayerMoveInput::CalcMaxDistance(const club::VOPlayer& player, Carrying carrying)
{
    const float range = static_cast<float>(StatOf(player, club::PlayerStat::Pace)) / kMaxStat * 5.4f + 7.8f;
    return Fixed(carrying == Carrying::Ball ? range * 0.55f : range);
}

Fixed PlayerMoveInput::MaxDistance() const { return CalcMaxDistance(*_player->Data().Player, _carrying); }

void PlayerMoveInput::SetMove(FixedVector2 position, FixedVector2 target)
{
    const Fixed limit = MaxDistance();
    BasePlayerBehaviourModule& behaviour = _player->PhysicsModule();
    Position = position;
    Target = behaviour.RestrictToPlayArea(RestrictDistance(target, position, limit), position, limit);
    if (!_player->IsGoalkeeper()) {
        Target = RestrictDistance(Target, position, limit + kOverreach);
        behaviour.LookAt(Target);
    }
    MovePreview();
}

void PlayerMoveInput::UpdateBallPossession()
{
    const Carrying carrying =
        _player->HasBallPossession() && !_player->KicksFirst() ? Carrying::Ball : Carrying::Nothing;
    if (std::exchange(_carrying, carrying) == carrying)
        return;
    SetMove(Position, Target);
    if (_ghost)
        StartPreview();
}

void PlayerMoveInput::Execute(Callback callback)
{
    _player->PhysicsModule().MoveToPosition(Target, std::move(callback));
}

void PlayerMoveInput::StartPreview()
{
    Game& game = _player->Game();
    if (!_arrow)
        _arrow = engine::MakeRef<park_view::PlayerArrow>(park_view::PlayerArrow{.MoveArrow = true});
    if (!_ghost)
        _ghost = game.Pieces().AddGhost(*_player, Target, IsDemonstration);
    if (!_previewBallEntity && _carrying == Carrying::Ball)
        _previewBallEntity = game.Pieces().AddGhostBall(Target);
    else if (_carrying == Carrying::Nothing)
        game.Pieces().RemoveGhost(std::exchange(_previewBallEntity, nullptr));
    MovePreview();
    game.Bus().Publish(park_view::ShowArrowMessage{this, _arrow});
}

void PlayerMoveInput::MovePreview()
{
    if (!_ghost)
        return;
    _arrow->Position = ToWorld(Position);
    _arrow->Target = ToWorld(Target);
    FixedPointPositionModule& ghost = _ghost->Transform();
    ghost.SetPosition(Target);
    if (_player->IsGoalkeeper())
        ghost.SetRotation(_player->Transform().Rotation());
    else
        _ghost->PhysicsModule().LookAtFromPosition(Position, Target);
    if (_previewBallEntity)
        _previewBallEntity->GetModule<BallBehaviourModule>()->MoveInFrontOfPlayer(ghost);
}

void PlayerMoveInput::StopPreview()
{
    if (!_ghost)
        return;
    Game& game = _player->Game();
    game.Bus().Publish(park_view::HideArrowMessage{this, _arrow});
    game.Pieces().RemoveGhost(std::exchange(_ghost, nullptr)->Owner());
    game.Pieces().RemoveGhost(std::exchange(_previewBallEntity, nullptr));
}

void PlayerMoveInput::Reset() { _player->PhysicsModule().SetRotation(_originalRotation); }

engine::Ref<GameInput> PlayerMoveInput::Copy() const
{
    const auto copy = engine::MakeRef<PlayerMoveInput>(*_player, _carrying);
    copy->Position = Position;
    copy->Target = Target;
    copy->_originalRotation = _originalRotation;
    return copy;
}

}
