/*
 * Reduces the flags for pressed, hovered and interactable to one state and shows it on the face,
 * by a picture or by a tint that fades. Pointer events set a flag and call UpdateState, which
 * passes on to ShowState only what differs, unless the change is sudden. Change hands the limits
 * down to what lies below and remembers whether those above allow use, which IsUsable reads before
 * a button's click goes through.
 */
#include "engine/canvas/Control.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Pointers.h"
#include "engine/scene/Runtime.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float kDisabledAlpha = 0.4f;
constexpr float kFadeSeconds = 0.15f;

// Disabled is as light as Normal because Change already fades it through alpha.
float LightOf(ControlState state)
{
    switch (state) {
    case ControlState::Normal:
    case ControlState::Disabled:
        return 1;
    case ControlState::Highlighted:
        return 0.9f;
    case ControlState::Pressed:
        return 0.75f;
    }
    return 1;
}

}

void Control::SetInteractable(bool isInteractable)
{
    if (isInteractable == _isInteractable)
        return;
    _isInteractable = isInteractable;
    // What Change does to the state below depends on the flag, so a new tint alone would not be
    // enough.
    MarkForPaint();
    UpdateState();
}

void Control::Select() { Pointers::Current().Select(&GetObject()); }

void Control::Change(CanvasState& state, const Box&) const
{
    // Noted before this control adds its own limit, so it tells only of what lies above.
    _isAllowed = state.IsInteractable;
    if (_isInteractable && state.IsInteractable)
        return;
    if (!state.IsFaded && !_disabled)
        state.Alpha *= kDisabledAlpha;
    // Set even where a picture replaces the fading. A disabled control inside another is thus
    // faded once, to 0.4 and not to 0.16.
    state.IsFaded = true;
    state.IsInteractable = false;
}

// Sudden, so that the look is set even when the state is the same as before.
void Control::Enabled() { UpdateState(true); }

void Control::Disabled()
{
    _isPressed = _isHovered = false;
    if (!_isSelected)
        return;
    OnDeselect(); // what is not active any more is not told
    if (Pointers::Find())
        Pointers::Find()->Select(nullptr);
}

void Control::OnPointerDown(PointerEvent&)
{
    _isPressed = true;
    UpdateState();
}

void Control::OnPointerUp(PointerEvent&)
{
    _isPressed = false;
    UpdateState();
}

void Control::OnPointerEnter(PointerEvent&)
{
    _isHovered = true;
    UpdateState();
}

void Control::OnPointerExit(PointerEvent&)
{
    _isHovered = false;
    UpdateState();
}

void Control::OnSelect()
{
    _isSelected = true;
    if (_frame && Pointers::Current().IsKeyboardUsed())
        _frame->SetActive(true);
}

void Control::OnDeselect()
{
    _isSelected = false;
    if (_frame)
        _frame->SetActive(false);
}

void Control::UpdateState(bool isSudden)
{
    // The order decides: a control that is held stays Pressed when the pointer leaves it, until
    // the release. A limit from above does not count here.
    const ControlState state = !_isInteractable ? ControlState::Disabled
        : _isPressed                            ? ControlState::Pressed
        : _isHovered                            ? ControlState::Highlighted
                                                : ControlState::Normal;
    if (state == _state && !isSudden)
        return;
    _state = state;
    ShowState(state, isSudden || !IsActiveAndEnabled());
}

void Control::ShowState(ControlState state, bool isSudden)
{
    // Two fades must not write the light at once. A stopped one leaves _light where it was, and
    // the next starts from there.
    _fading.Stop();
    if (!_face)
        _face = GetObject().Get<Graphic>();
    const Ref<Sprite>& picture = PictureOf(state);
    ShowPicture(picture);
    // A picture is shown unshaded, so the light goes back to 1 with it.
    const float light = picture ? 1 : LightOf(state);
    if (isSudden) {
        _light = light;
        if (_face)
            _face->SetTint({light, light, light, 1});
    } else if (light != _light) {
        _fading = StartRoutine(Fade(_light, light));
    }
}

const Ref<Sprite>& Control::PictureOf(ControlState state) const
{
    // The result is a reference, so the empty picture has to outlive the call.
    static const Ref<Sprite> none;
    switch (state) {
    case ControlState::Normal:
        break;
    case ControlState::Highlighted:
        return _highlighted.Get();
    case ControlState::Pressed:
        return _pressed.Get();
    case ControlState::Disabled:
        return _disabled.Get();
    }
    return none;
}

void Control::ShowPicture(const Ref<Sprite>& picture)
{
    Image* const image = dynamic_cast<Image*>(_face.Get());
    if (!image || (!picture && !_usual))
        return;
    // Kept only on the first change, so going from Highlighted to Pressed does not take the
    // highlighted picture for the usual one. The optional tells "nothing kept" from a usual
    // picture that is itself empty.
    if (!_usual)
        _usual = image->Sprite();
    image->SetSprite(picture ? picture : *_usual);
    if (!picture)
        _usual.reset();
}

Routine Control::Fade(float from, float to)
{
    for (float time = 0; time < kFadeSeconds;) {
        co_await NextFrame();
        time += Runtime::Current().Time().RealDelta;
        const float left = 1 - std::min(time / kFadeSeconds, 1.0f);
        // Fast at first, then slower. From 1 to 0.75, half the time leaves 0.75 + 0.25 * 0.25 =
        // 0.8125, and at the end left is 0, which gives exactly the target.
        _light = to + (from - to) * left * left;
        if (_face)
            _face->SetTint({_light, _light, _light, 1});
    }
}

void Button::Click()
{
    if (IsUsable())
        OnClick();
}

const Table Control::kTable = Describe<Control, Part>("Control",
    {
        {"IsInteractable", &Control::_isInteractable},
        {"Face", &Control::_face},
        {"Highlighted", &Control::_highlighted},
        {"Pressed", &Control::_pressed},
        {"Disabled", &Control::_disabled},
        {"Frame", &Control::_frame},
    },
    {{"Select", &Control::Select}});

const Table Button::kTable =
    Describe<Button, Control>("Button", {{"OnClick", &Button::OnClick}}, {{"Click", &Button::Click}});

}
