#pragma once

#include "core/Flags.h"
#include "engine/base/Ref.h"
#include "engine/movement/Animator.h"
#include "ui/ViewModelBehavior.h"

#include <string>
#include <vector>

namespace ui {

// What a window opens with. Each window that takes some derives its own.
struct BaseWindowAction {
    virtual ~BaseWindowAction() = default;
};

// The kinds of closing that a window refuses.
NAMED_FLAGS(CloseRestriction, None = 0, HardwareButton = 1, Message = 2)

struct WindowOpenedMessage : core::MessageBase {
    std::string WindowType; // the class of the window
};

struct WindowClosedMessage : core::MessageBase {
    std::string WindowType;
};

// A screen that `Navigate` opens. It is one .cpp with the class and one prefab
// content/Prefabs/UI/Windows/CLASS.prefab that begins with "< styles/Window"; close buttons call
// /:BaseWindow.OnCloseClicked.
class BaseWindow : public ViewModelBehavior {
public:
    bool Animate = true; // as it opens
    CloseRestriction MayNotClose = CloseRestriction::None;

    std::string WindowType() const { return GetTable().Name; }
    // From LateInit on until it is to close.
    bool IsOpen() const { return _animator && _animator->GetBool("IsOpen"); }

    // The way back, which the arrow at the top left and Escape take: a window leaves first what is open
    // inside it, and returns whether there was anything.
    virtual bool GoBack() { return false; }
    void OnBackClicked();

    // The player wants to leave: it fades, and OnClosed ends that.
    virtual void OnCloseClicked();
    virtual void OnClosed();
    virtual void SetWindowAction(const engine::Ref<BaseWindowAction>&) { }

    static const engine::Table kTable;

protected:
    void OnAwake() override;
    void LateInit() override;

    // Marks the control, so that Return presses it however the player has come here. While a popup is open
    // the mark is the popup's; afterwards, and after a click that meets no control, this one has it again.
    void MarkForReturn(engine::Object& control);

private:
    engine::Routine KeepMarked(engine::Handle<engine::Object> control);

    std::vector<engine::Handle<engine::Object>> _openScaleEffectObjects; // they swell a little as it opens
    engine::Handle<engine::Animator> _animator;
    engine::RoutineHandle _returnMark;
};

// A window that opens with a T.
template <class T>
class WindowFor : public BaseWindow {
public:
    void SetWindowAction(const engine::Ref<BaseWindowAction>& action) override
    {
        _windowAction = engine::RefCast<T>(action);
        if (action && !_windowAction)
            throw engine::InvalidCast(WindowType() + " does not open with that");
        if (IsOpen())
            OnWindowActionChanged();
    }

protected:
    virtual void OnWindowActionChanged() { } // while it is open; else Init finds it

    engine::Ref<T> _windowAction; // may be empty
};

}
