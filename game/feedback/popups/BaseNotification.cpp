#include "feedback/popups/BaseNotification.h"

#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "feedback/popups/PopupManager.h"

namespace feedback {

const engine::Table BaseNotification::kTable = engine::Describe<BaseNotification, ui::ViewModelBehavior>(
    "BaseNotification", {}, {{"Close", &BaseNotification::Close}, {"OnClosed", &BaseNotification::OnClosed}});

void BaseNotification::OnAwake()
{
    ViewModelBehavior::OnAwake();
    _frame = GetObject().Get<NotificationFrame>();
    _animator = GetObject().Get<engine::Animator>();
    if (_animator)
        _animator->IsInRealTime = true;
}

void BaseNotification::Init()
{
    ViewModelBehavior::Init();
    _bus->Publish(PopupOpenedMessage{this, PopupType()});
}

void BaseNotification::Open(PopupManager& manager, const NotificationConfig& config)
{
    _manager = &manager;
    _data = config.Data;
    _onClose = nullptr;
    _frame->SetTitle(_data->Title);
    _frame->SetText(_data->Content);
    _frame->SetIcon("");
    ReadData(*_data);
    _frame->FitMore();
    _state = State::Open;
    _frame->SetButtons(config.Buttons, [this](const NotificationButton& button) { Press(button); });
    _frame->SetClose(_data->MayUseCloseButton ? [this] { Close(); } : std::function<void()>());
    GetObject().SetActive(true);
    _frame->TakeKeys();
}

void BaseNotification::Hide()
{
    _state = State::Hidden;
    ++_showing;
    GetObject().SetActive(false);
    _frame->ReturnKeys();
    _frame->SetButtons({}, {});
    _onClose = nullptr;
    _data = nullptr;
}

void BaseNotification::Press(const NotificationButton& button)
{
    if (_state != State::Open)
        return;
    _state = State::Answered;
    if (Run(button.OnClick))
        Close();
}

void BaseNotification::Close()
{
    if (_state != State::Open && _state != State::Answered)
        return;
    _state = State::Closing;
    if (!Run(_onClose))
        return;
    if (_animator)
        _animator->SetBool("IsOpen", false);
    else
        OnClosed();
}

void BaseNotification::OnClosed() { _manager->CloseCurrentPopup(); }

// False when it led to the end of this showing; another may have begun already. A failure keeps no popup
// open.
bool BaseNotification::Run(NotificationDelegate action)
{
    const int showing = _showing;
    if (action)
        engine::Guard([&] { action(*this); });
    return showing == _showing;
}

}
