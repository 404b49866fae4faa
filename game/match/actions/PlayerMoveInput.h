#pragma once

#include "match/actions/GameInput.h"
#include "match/pieces/PlayerDataProvider.h"

namespace park_view {
struct PlayerArrow;
}

namespace match {

// A footballer who takes the ball along does not get as far.
enum class Carrying { Nothing, Ball };

// A run to a point. Its preview is an arrow and a ghost of the footballer at the end of it.
class PlayerMoveInput final : public GameInput {
public:
    // A target that was pushed away from a team-mate may lie this far beyond the range.
    static constexpr Fixed kOverreach = 2;

    explicit PlayerMoveInput(BasePlayerDataProvider& player, Carrying carrying = Carrying::Nothing);

    static Fixed CalcMaxDistance(const club::VOPlayer& player, Carrying carrying);
    Fixed MaxDistance() const;
    bool CarriesBall() const { return _carrying == Carrying::Ball; }

    FixedVector2 Position;
    FixedVector2 Target;
    bool IsDemonstration = false; // Its ghost is only a picture.

    BasePlayerDataProvider& Player() const { return *_player; }
    const core::MongoId& PlayerId() const { return _player->Id(); }
    // Returns null while the run is not previewed.
    engine::Handle<BasePlayerDataProvider> GetPlayerGhost() const { return _ghost; }

    // Limits the target to his range and his area, and turns him towards it.
    void SetMove(FixedVector2 position, FixedVector2 target);
    void UpdateBallPossession();

    std::string_view Type() const override { return "PlayerMoveInput"; }
    void Execute(Callback callback) override;
    void StartPreview() override;
    void StopPreview() override;
    void Reset() override;
    engine::Ref<GameInput> Copy() const override;

private:
    void MovePreview();

    engine::Handle<BasePlayerDataProvider> _player;
    Carrying _carrying;
    Fixed _originalRotation;
    engine::Ref<park_view::PlayerArrow> _arrow;
    engine::Handle<BasePlayerDataProvider> _ghost;
    engine::Handle<world::GameEntity> _previewBallEntity;
};

}
