#include "feedback/tooltips/ToolTipTrigger.h"

#include "engine/canvas/Pointers.h"
#include "engine/scene/Runtime.h"
#include "feedback/tooltips/ToolTipManager.h"
#include "ui/drag/DragDropManager.h"
#include "ui/text/LocalizedLabel.h"

#include <utility>

namespace feedback {
namespace {

constexpr float kTremble = 4; // A pointer that moves fewer pixels is still at rest.

bool IsItemDragged() { return ui::DragDropManager::ItemBeingDragged().has_value(); }

}

const engine::Table BaseToolTipTrigger::kTable =
    engine::Describe<BaseToolTipTrigger, engine::Component>("BaseToolTipTrigger",
        {
            {"Delay", &BaseToolTipTrigger::Delay},
            {"HideOnMouseExit", &BaseToolTipTrigger::HideOnMouseExit},
            {"OffsetX", &BaseToolTipTrigger::OffsetX},
            {"OffsetY", &BaseToolTipTrigger::OffsetY},
            {"Subject", &BaseToolTipTrigger::Subject},
        });

void BaseToolTipTrigger::HideToolTip()
{
    _waited.reset();
    _leftInFrame.reset();
    _dragging = false;
    if (std::exchange(_displayed, false) && ToolTipManager::Find())
        ToolTipManager::Instance().HideToolTip(*this);
}

void BaseToolTipTrigger::Disabled()
{
    _isPointedAt = _isMarked = false;
    HideToolTip();
}

void BaseToolTipTrigger::Wait(const glm::vec2& position)
{
    _currentPosition = position;
    if (!_displayed)
        _waited = 0;
}

void BaseToolTipTrigger::OnPointerEnter(engine::PointerEvent& event)
{
    _isPointedAt = true;
    _leftInFrame.reset();
    Wait(event.Position);
}

void BaseToolTipTrigger::OnPointerExit(engine::PointerEvent&)
{
    _isPointedAt = false;
    if (_dragging)
        return;
    if (_displayed && !HideOnMouseExit)
        _leftInFrame = engine::Runtime::Current().Time().Frame;
    else
        HideToolTip();
}

void BaseToolTipTrigger::OnPointerDown(engine::PointerEvent& event) { Wait(event.Position); }

void BaseToolTipTrigger::OnPointerUp(engine::PointerEvent& event)
{
    _currentPosition = event.Position;
    _dragging = _displayed && event.IsDragging && IsItemDragged();
    if (!_dragging)
        HideToolTip();
}

void BaseToolTipTrigger::FollowKeys()
{
    const engine::Pointers& pointers = engine::Pointers::Current();
    const bool isMarked = pointers.IsKeyboardUsed() && pointers.Selected() == &GetObject();
    if (std::exchange(_isMarked, isMarked) == isMarked)
        return;
    if (isMarked)
        Wait(engine::Rect::Of(GetObject()).ToScreen());
    else if (!_isPointedAt)
        HideToolTip();
}

void BaseToolTipTrigger::Update(float)
{
    if (!engine::Pointers::Find() || !ToolTipManager::Find())
        return;
    if (_leftInFrame && *_leftInFrame < engine::Runtime::Current().Time().Frame)
        HideToolTip();
    FollowKeys();
    const engine::PointerEvent& pointer = engine::Pointers::Current().Main();
    if (_dragging) {
        if (IsItemDragged())
            ToolTipManager::Instance().RepositionToolTip(pointer.Position);
        else
            HideToolTip();
        return;
    }
    if (_isPointedAt && glm::distance(pointer.Position, _currentPosition) > kTremble)
        Wait(pointer.Position);
    if (!_waited || (*_waited += engine::Runtime::Current().Time().RealDelta) < Delay)
        return;
    _waited.reset();
    if (pointer.IsDragging || !MayTrigger())
        return;
    _displayed = true;
    ++_triggered;
    CreateToolTip(_currentPosition);
}

namespace {

// Shows a title and a text: those of the `ITextToolTipProvider` beside it, or else those of its two keys.
class TextToolTipTrigger final : public BaseToolTipTrigger {
public:
    static const engine::Table kTable;

private:
    bool MayTrigger() const override { return !Title().empty() || !Text().empty(); }

    void CreateToolTip(const glm::vec2& position) override
    {
        ToolTipManager::Instance().ShowToolTip(ToolTipConfig(Title(), Text(), this), position);
    }

    std::string Title() const { return Provider() ? Provider()->ToolTipTitle() : Translated(_titleLocaKey); }
    std::string Text() const { return Provider() ? Provider()->ToolTipText() : Translated(_textLocaKey); }
    const ITextToolTipProvider* Provider() const { return GetObject().Get<ITextToolTipProvider>(); }

    std::string Translated(const std::string& key) const
    {
        if (key.empty())
            return key;
        return core::Loca::Get(key, _tokenProvider ? _tokenProvider->LocaTokens() : core::LocaTokens());
    }

    std::string _titleLocaKey, _textLocaKey;
    engine::Handle<ui::ILocaTokenProvider> _tokenProvider; // optional
};

const engine::Table TextToolTipTrigger::kTable =
    engine::Describe<TextToolTipTrigger, BaseToolTipTrigger>("TextToolTipTrigger",
        {
            {"TitleLocaKey", &TextToolTipTrigger::_titleLocaKey},
            {"TextLocaKey", &TextToolTipTrigger::_textLocaKey},
            {"tokenProvider", &TextToolTipTrigger::_tokenProvider},
        });

}
}
