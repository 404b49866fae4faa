#pragma once

#include "match/actions/GameInput.h"
#include "match/pieces/PlayerDataProvider.h"

#include <optional>

namespace park_view {
struct ImpactZoneData;
struct PlayerArrow;
}

namespace match {

// The kind of kick that moves the ball.
enum class ActiveBallInput { None, Pass, Shoot, Kickoff };

// The common part of a pass, a shot and a keeper's long kick. A kick that is made for a ghost is that of the
// ghost's footballer, and starts where the ghost stands.
class BallInput : public GameInput {
public:
    // The ball comes to rest this many times as far away as the target.
    static constexpr float EstBallDistanceFactor = 1.7f;
    static constexpr Fixed MinDistanceGoalkeeper = Fixed::Tenth * 39;

    explicit BallInput(BasePlayerDataProvider& player);

    FixedVector2 Target; // As planned: the error of the aim is drawn at the execution.

    BasePlayerDataProvider& Player() const { return *_player; }
    const core::MongoId& PlayerId() const { return _player->Id(); }
    FixedVector2 Start() const { return _start; }
    Fixed GetDistance() const { return Distance(_start, Target); }
    // A keeper has to part with the ball, whichever kick he takes.
    bool IsTooShort() const { return Player().IsGoalkeeper() && GetDistance() < MinDistanceGoalkeeper; }

    virtual ActiveBallInput Kind() const = 0;
    virtual Fixed MaxDistance() const = 0;
    // Returns how far the kick may stray to either side of its target.
    virtual Fixed GetTargetVariance(FixedVector2 position, FixedVector2 target) const = 0;

    // Limits the target to the range and turns the kicker towards it.
    virtual void SetMove(FixedVector2 target, std::optional<FixedVector2> overridePosition = {});

    void Execute(Callback callback) override;
    void StartPreview() override;
    void StopPreview() override;
    void Reset() override;
    // Shows anew where the ball will come to rest: a team-mate who takes it may run elsewhere by now.
    void UpdatePreview();

protected:
    // Returns the spread of somebody with that skill, from 0 to 10.
    Fixed Spread(FixedVector2 position, FixedVector2 target, int skill) const;
    // Returns the target as he really hits it. The match's random numbers are drawn here.
    virtual FixedVector2 ModifyTargetByVariance(FixedVector2 playerPosition) const;

    template <class Kick>
    engine::Ref<Kick> CopyAs() const
    {
        const auto copy = engine::MakeRef<Kick>(*_player);
        copy->TakeOver(*this);
        return copy;
    }

private:
    void TakeOver(const BallInput& other);
    Fixed ShownCarry() const;
    void MovePreview();

    engine::Handle<BasePlayerDataProvider> _player;
    bool _startsAtGhost;
    FixedVector2 _start;
    Fixed _originalRotation;
    engine::Ref<park_view::PlayerArrow> _arrow; // Only while the preview is shown.
    engine::Handle<world::GameEntity> _previewBallEntity;
};

// A pass to a team-mate follows him when he is told to run elsewhere afterwards. One to a place stays there.
class PassBallInput final : public BallInput {
public:
    using BallInput::BallInput;
    static Fixed CalcMaxDistance(const club::VOPlayer& player);

    void SetMove(FixedVector2 target, std::optional<FixedVector2> overridePosition = {}) override;
    void SetReceiver(BasePlayerDataProvider& teamMate);
    // Aims anew if the receiver's run ends elsewhere by now.
    void FollowReceiver();

    std::string_view Type() const override { return "PassBallInput"; }
    ActiveBallInput Kind() const override { return ActiveBallInput::Pass; }
    Fixed MaxDistance() const override;
    Fixed GetTargetVariance(FixedVector2 position, FixedVector2 target) const override;
    engine::Ref<GameInput> Copy() const override;

private:
    FixedVector2 TargetForReceiver() const;

    engine::Handle<BasePlayerDataProvider> _receiver; // Null for a pass to a place.
};

// Its range grows with Passing; Shooting only makes it surer.
class ShootBallInput final : public BallInput {
public:
    using BallInput::BallInput;
    static Fixed CalcMaxDistance(const club::VOPlayer& player);

    std::string_view Type() const override { return "ShootBallInput"; }
    ActiveBallInput Kind() const override { return ActiveBallInput::Shoot; }
    Fixed MaxDistance() const override;
    Fixed GetTargetVariance(FixedVector2 position, FixedVector2 target) const override;
    engine::Ref<GameInput> Copy() const override { return CopyAs<ShootBallInput>(); }
};

// The keeper's long kick. It flies over everybody and comes down somewhere in a circle, which is its preview.
class KickoffInput final : public BallInput {
public:
    using BallInput::BallInput;
    static Fixed GetPassMaxDistance(int level);

    std::string_view Type() const override { return "KickoffInput"; }
    ActiveBallInput Kind() const override { return ActiveBallInput::Kickoff; }
    Fixed MaxDistance() const override;
    Fixed GetTargetVariance(FixedVector2, FixedVector2) const override { return 0; }
    // While the preview is shown, the circle is also kept inside the pitch.
    void SetMove(FixedVector2 target, std::optional<FixedVector2> overridePosition = {}) override;
    void StartPreview() override;
    void StopPreview() override;
    engine::Ref<GameInput> Copy() const override { return CopyAs<KickoffInput>(); }

private:
    FixedVector2 ModifyTargetByVariance(FixedVector2 playerPosition) const override;
    FixedVector2 RestrictPlayArea(FixedVector2 target) const;
    Fixed ZoneRadius(FixedVector2 start) const;
    void ShowZone();

    engine::Ref<park_view::ImpactZoneData> _impactZone;
};

}
