#include "feedback/popups/NotificationFrame.h"

#include "engine/canvas/Arranger.h"
#include "engine/canvas/Pointers.h"
#include "engine/scene/Object.h"
#include "engine/scene/Prefab.h"
#include "feedback/popups/BaseNotification.h"
#include "ui/Pieces.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <algorithm>

namespace feedback {
namespace {

constexpr float kCaptions = 500; // room for those of buttons side by side, else they stand below each other

// Return presses the first button of the highest rank.
int RankOf(const NotificationButton& button)
{
    return button.Type == NotificationButtonType::Primary ? 2
        : button.Type == NotificationButtonType::Positive ? 1
                                                          : 0;
}

}

const engine::Table NotificationFrame::kTable =
    engine::Describe<NotificationFrame, engine::Component>("NotificationFrame",
        {
            {"Title", &NotificationFrame::_title},
            {"Text", &NotificationFrame::_text},
            {"Scroll", &NotificationFrame::_scroll},
            {"IconContainer", &NotificationFrame::_iconContainer},
            {"Icon", &NotificationFrame::_icon},
            {"CloseButton", &NotificationFrame::_closeButton},
            {"MarksClose", &NotificationFrame::_marksClose},
            {"More", &NotificationFrame::_more},
            {"ButtonGroup", &NotificationFrame::_buttonGroup},
            {"PrimaryTemplate", &NotificationFrame::_primaryTemplate},
            {"ButtonTemplate", &NotificationFrame::_buttonTemplate},
            {"GreenButtonTemplate", &NotificationFrame::_greenButtonTemplate},
            {"NegativeButtonTemplate", &NotificationFrame::_negativeButtonTemplate},
        });

void NotificationFrame::SetTitle(const std::string& title)
{
    _title->SetText(title);
    _title->GetObject().SetActive(!title.empty());
}

void NotificationFrame::SetText(const std::string& text)
{
    _text->SetText(text);
    _scroll->GetObject().SetActive(!text.empty());
    _scroll->SetOffset(0);
}

void NotificationFrame::SetIcon(const std::string& sprite)
{
    const engine::Ref<engine::Sprite> icon = ui::IconUtils::GetIcon(sprite);
    _icon->SetSprite(icon);
    _iconContainer->SetActive(static_cast<bool>(icon));
}

void NotificationFrame::FitMore()
{
    _more->SetActive(
        std::ranges::any_of(_more->Children(), [](const auto& child) { return child->IsActiveSelf(); }));
}

void NotificationFrame::SetButtons(
    const NotificationButtons& buttons, std::function<void(const NotificationButton&)> onClick)
{
    _clicks.clear();
    _primary = nullptr;
    for (const engine::Handle<engine::Object>& old : std::exchange(_buttons, {})) {
        old->SetActive(false); // the next popup may show in this very frame
        old->Destroy();
    }
    _buttonGroup->SetActive(!buttons.empty());
    const auto primary = std::ranges::max_element(buttons, {}, &RankOf);
    float widest = 0;
    for (const NotificationButton& button : buttons) {
        engine::Object& made =
            Instantiate(TemplateFor(button, &button == &*primary), *_buttonGroup, engine::Start::Hidden);
        engine::Label& caption = *made.GetBelow<engine::Label>(engine::Inactive::Include);
        caption.SetText(button.Label);
        widest = std::max(widest, caption.WantedWidth());
        _clicks.push_back(
            made.Get<engine::Button>()->OnClick.Subscribe([onClick, button] { onClick(button); }));
        made.SetActive(true);
        if (&button == &*primary)
            _primary = &made;
        _buttons.emplace_back(&made);
    }
    const float number = static_cast<float>(buttons.size());
    _buttonGroup->Get<engine::Grid>()->Columns = widest * number <= kCaptions ? static_cast<int>(number) : 1;
}

void NotificationFrame::SetButtonsShown(bool areShown)
{
    _buttonGroup->SetActive(areShown && !_buttons.empty());
}

void NotificationFrame::SetClose(std::function<void()> onClick)
{
    _closeButton->GetObject().SetActive(static_cast<bool>(onClick));
    _closeClick = onClick ? _closeButton->OnClick.Subscribe(std::move(onClick)) : engine::Subscription();
}

void NotificationFrame::TakeKeys()
{
    engine::Pointers* const pointers = engine::Pointers::Find();
    if (!pointers || pointers->SelectedWithin(GetObject()))
        return; // The popup has chosen for itself, perhaps a text input.
    _markedBefore = pointers->IsKeyboardUsed() ? pointers->Selected() : nullptr;
    if (_marksClose && _closeButton->GetObject().IsActive())
        pointers->Mark(_closeButton->GetObject());
    else if (engine::Object* const button = _primary ? _primary.Get() : OwnPrimary())
        pointers->Mark(*button);
}

// A click leaves the mark on its button, as long as the popup stays open, and unless it has met something
// that the keys fill or set, such as a text input. A button in a list is not marked again: that would scroll
// the list back.
void NotificationFrame::LateUpdate(float)
{
    engine::Pointers* const pointers = engine::Pointers::Find();
    if (!pointers)
        return;
    if (pointers->IsKeyboardUsed()) {
        engine::Object* const selected = pointers->SelectedWithin(GetObject());
        const bool isKept =
            selected && selected->Get<engine::Button>() && !selected->GetAbove<engine::ScrollView>();
        _marked = isKept ? selected : nullptr;
        return;
    }
    const engine::Object* const clicked = pointers->Selected();
    if (clicked && !clicked->Get<engine::Button>() && !clicked->Get<engine::ScrollView>())
        _marked = nullptr;
    const bool isHeld = pointers->FindDown(pointers->Main().Id);
    if (_marked && _marked->IsActive() && !isHeld && GetObject().Get<BaseNotification>()->IsOpen())
        pointers->Mark(*_marked);
}

void NotificationFrame::ReturnKeys()
{
    engine::Pointers* const pointers = engine::Pointers::Find();
    _marked = nullptr;
    const engine::Handle<engine::Object> before = std::exchange(_markedBefore, nullptr);
    if (pointers && pointers->IsKeyboardUsed() && !pointers->Selected() && before && before->IsActive())
        pointers->Select(before.Get());
}

// Returns the yellow one among the buttons of the popup's prefab, or else the cross, which is always
// harmless.
engine::Object* NotificationFrame::OwnPrimary() const
{
    for (const engine::Button* const button : GetObject().GetAllBelow<engine::Button>()) {
        const engine::Image* const face = button->GetObject().Get<engine::Image>();
        if (button->IsInteractable() && face && face->Colour() == ui::StyleColour("primary"))
            return &button->GetObject();
    }
    return _closeButton->GetObject().IsActive() ? &_closeButton->GetObject() : nullptr;
}

engine::Object& NotificationFrame::TemplateFor(const NotificationButton& button, bool isPrimary) const
{
    switch (button.Type) {
    case NotificationButtonType::Standard:
    case NotificationButtonType::Primary:
        return isPrimary ? *_primaryTemplate : *_buttonTemplate;
    case NotificationButtonType::Positive:
        return *_greenButtonTemplate;
    case NotificationButtonType::Negative:
        return *_negativeButtonTemplate;
    }
    return *_buttonTemplate;
}

}
