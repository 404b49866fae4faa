#include "ui/BaseWindow.h"

#include "engine/canvas/Pointers.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Object.h"
#include "feedback/popups/PopupManager.h"
#include "ui/Navigator.h"

namespace ui {

const engine::Table BaseWindow::kTable = engine::Describe<BaseWindow, ViewModelBehavior>("BaseWindow",
    {
        {"MayNotClose", &BaseWindow::MayNotClose},
        {"OpenScaleEffectObjects", &BaseWindow::_openScaleEffectObjects},
    },
    {
        {"OnBackClicked", &BaseWindow::OnBackClicked},
        {"OnCloseClicked", &BaseWindow::OnCloseClicked},
        {"OnClosed", &BaseWindow::OnClosed},
    });

void BaseWindow::OnAwake()
{
    ViewModelBehavior::OnAwake();
    _animator = GetObject().Get<engine::Animator>();
    _animator->IsInRealTime = true;
}

void BaseWindow::LateInit()
{
    ViewModelBehavior::LateInit();
    _animator->SetBool("Animate", Animate);
    _animator->SetBool("IsOpen", true);
    _bus->Publish(WindowOpenedMessage{this, WindowType()});
    for (const auto& object : _openScaleEffectObjects) {
        if (!engine::Tween::IsAnyRunning(*object)) // else it has not swung back to its own size yet
            engine::Tween::PunchScale(*object, {0, 0.05f, 0}, 0.75f);
    }
}

void BaseWindow::MarkForReturn(engine::Object& control)
{
    if (!core::EnsuredService<feedback::PopupManager>()->GetActiveNotification())
        engine::Pointers::Current().Mark(control);
    _returnMark.Stop();
    _returnMark = StartRoutine(KeepMarked(engine::Handle(&control)));
}

engine::Routine BaseWindow::KeepMarked(engine::Handle<engine::Object> control)
{
    const core::EnsuredService<feedback::PopupManager> popups;
    engine::Pointers& pointers = engine::Pointers::Current();
    while (control) {
        if (control->IsActive() && !pointers.Selected() && !popups->GetActiveNotification())
            pointers.Mark(*control);
        co_await engine::NextFrame();
    }
}

void BaseWindow::OnBackClicked()
{
    if (!GoBack())
        OnCloseClicked();
}

void BaseWindow::OnCloseClicked()
{
    if (HasAny(MayNotClose, CloseRestriction::Message))
        return;
    _animator->SetBool("Animate", true);
    _animator->SetBool("IsOpen", false);
}

void BaseWindow::OnClosed() { _bus->Publish(Navigate{this, WindowType(), NavigateAction::Close}); }

}
