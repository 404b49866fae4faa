#pragma once

#include "engine/base/Asset.h"
#include "engine/canvas/Events.h"
#include "engine/canvas/Part.h"
#include "engine/scene/Operations.h"

#include <optional>

namespace engine {

NAMED_ENUM(ControlState, Normal, Highlighted, Pressed, Disabled)

// Base of what is used with pointer and keys. It shows its state by the picture that Face has for it, else by
// shading Face; what cannot be used is faded unless it has such a picture.
class Control : public Part, public IPress, public IHover, public ISelect {
public:
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);
    // No group above forbids it either.
    bool IsUsable() const { return _isInteractable && _isAllowed && IsActiveAndEnabled(); }
    ControlState State() const { return _state; }
    bool IsSelected() const { return _isSelected; }
    // Those without are passed over by the Tab key.
    bool HasFrame() const { return static_cast<bool>(_frame); }
    void Select();

    void Change(CanvasState& state, const Box& area) const override;
    void Enabled() override;
    void Disabled() override;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;

    static const Table kTable;

protected:
    // The looks of a state; `isSudden` when there is nothing to be seen changing.
    virtual void ShowState(ControlState state, bool isSudden);
    void UpdateState(bool isSudden = false);

private:
    const Ref<Sprite>& PictureOf(ControlState state) const;
    void ShowPicture(const Ref<Sprite>& picture);
    Routine Fade(float from, float to);

    Handle<Graphic> _face; // its own graphic when none is named
    Asset<Sprite> _highlighted, _pressed, _disabled; // of Face in these states, where it is an Image
    std::optional<Ref<Sprite>> _usual; // what Face shows else, while it shows one of these
    Handle<Object> _frame; // shown while the keys belong to it
    bool _isInteractable = true;
    mutable bool _isAllowed = true; // as the canvas was told last
    bool _isPressed = false, _isHovered = false, _isSelected = false;
    ControlState _state = ControlState::Normal;
    float _light = 1;
    RoutineHandle _fading;
};

// Calls OnClick when it is pressed and released, or submitted with the keys.
class Button : public Control, public IClick, public ISubmit {
public:
    Binding OnClick;

    void Click(); // as the player would: nothing when it cannot be used

    void OnPointerClick(PointerEvent&) override { Click(); }
    void OnSubmit() override { Click(); }

    static const Table kTable;
};

}
