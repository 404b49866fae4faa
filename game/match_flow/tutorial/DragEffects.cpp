/*
 * Moves a hand across the grass and aims a preview input at each place it passes. Start makes the
 * hand and the tween, whose steps go through OnUpdateTween to the subclass's Aim. Once there is a
 * hand, the tween's end, an interruption and the destructor all finish in Cancel.
 */
#include "match_flow/tutorial/DragEffects.h"

#include "engine/scene/Object.h"
#include "ui/over_world/MoveToGameObject.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <utility>

namespace match_flow {
namespace {

constexpr float kSeconds = 2;
constexpr float kChestHeight = 1.2f;

engine::Ref<match::PlayerMoveInput> ShownRunOf(match::BasePlayerDataProvider& footballer)
{
    const auto run = engine::MakeRef<match::PlayerMoveInput>(
        footballer, footballer.HasBallPossession() ? match::Carrying::Ball : match::Carrying::Nothing);
    run->IsDemonstration = true;
    return run;
}

}

DragEffect::DragEffect(match::BasePlayerDataProvider& piece, engine::Ref<match::GameInput> preview,
    engine::FixedVector2 from, engine::FixedVector2 to, float startHeight)
    : _preview(std::move(preview))
    , _footballer(&piece.Real())
    , _from(match::ToWorld(from, startHeight))
    , _to(match::ToWorld(to))
{
}

void DragEffect::Start()
{
    SetParent(ui::WorldGUIUtils::GetCanvas("UI_Tutorial").GetObject());
    engine::Object* const hand = Instantiate("DragEffectHand");
    // Without a hand Running stays false and Cancel would do nothing, so the end is reported here.
    if (!hand)
        return OnDone();
    _screenHand = hand->Get<ui::MoveToGameObject>();
    _preview->StartPreview();
    OnUpdateTween(_from);
    _tween = engine::Tween::Value(*hand, _from, _to, kSeconds, [this](const glm::vec3& position) {
        OnUpdateTween(position);
    }).With(engine::Ease::SineInOut);
    _tween.OnDone([this] { Cancel(); });
}

void DragEffect::OnUpdateTween(const glm::vec3& position)
{
    // The grass lies in the world's X and Z; the height matters to the hand alone.
    Aim({engine::Fixed(position.x), engine::Fixed(position.z)});
    _screenHand->WorldPosition = position;
    _screenHand->UpdatePosition();
}

void DragEffect::Cancel()
{
    // The handle is emptied first, so a second call, such as the destructor's after the tween's
    // end, stops here and OnDone is not repeated.
    const auto hand = std::exchange(_screenHand, nullptr);
    if (!hand)
        return;
    _tween.Cancel();
    hand->GetObject().SetActive(false);
    hand->GetObject().Destroy();
    // The footballer may be gone before the effect is, and then his preview is left alone.
    if (_footballer) {
        _preview->Reset();
        _preview->StopPreview();
    }
    OnDone();
}

DragPlayerEffect::DragPlayerEffect(match::BasePlayerDataProvider& footballer, engine::FixedVector2 to)
    : DragEffect(footballer, ShownRunOf(footballer), footballer.Position(), to, kChestHeight)
{
}

void DragPlayerEffect::Aim(engine::FixedVector2 target)
{
    const auto run = engine::RefCast<match::PlayerMoveInput>(_preview);
    run->SetMove(run->Position, target);
}

}
