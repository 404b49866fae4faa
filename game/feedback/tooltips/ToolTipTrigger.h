#pragma once

#include "engine/canvas/Events.h"
#include "engine/scene/Component.h"

#include <optional>
#include <string>

namespace feedback {

// Shows a tooltip for its object when the mouse rests on it, a finger holds it, or the keys have marked it.
// The object needs something that catches the pointer. Plain words need no code:
//     Help < styles/IconButton + TextToolTipTrigger TitleLocaKey=KEY TextLocaKey=KEY
class BaseToolTipTrigger : public engine::Component, public engine::IHover, public engine::IPress {
public:
    float Delay = 0.5f; // real seconds
    bool HideOnMouseExit = true; // Without it, the tooltip goes one frame after the pointer.
    // The tooltip keeps so far from the middle of the object, and always clear of the object itself.
    float OffsetX = 50, OffsetY = 50;
    engine::Handle<engine::Object> Subject; // When it is set, the tooltip stands by this part of the object.

    bool Displayed() const { return _displayed; }
    int Triggered() const { return _triggered; } // Returns how often it has shown its tooltip.
    void HideToolTip();

    void OnPointerEnter(engine::PointerEvent& event) override;
    void OnPointerExit(engine::PointerEvent& event) override;
    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& event) override;

    // A derived class that overrides these calls them.
    void Update(float) override;
    void Disabled() override;

    static const engine::Table kTable;

protected:
    virtual bool MayTrigger() const { return true; }
    // Calls `ToolTipManager::Instance().ShowToolTip` with its content and this position of the screen.
    virtual void CreateToolTip(const glm::vec2& position) = 0;

private:
    void Wait(const glm::vec2& position);
    void FollowKeys();

    std::optional<float> _waited; // seconds, while a tooltip is about to be shown
    std::optional<int64_t> _leftInFrame; // while a tooltip outlasts the pointer
    glm::vec2 _currentPosition{0};
    bool _isPointedAt = false, _isMarked = false;
    bool _displayed = false, _dragging = false;
    int _triggered = 0;
};

// What a tooltip says, when the object that it belongs to knows better than the prefab.
class ITextToolTipProvider {
public:
    virtual ~ITextToolTipProvider() = default;
    virtual std::string ToolTipTitle() const = 0;
    virtual std::string ToolTipText() const = 0;
};

}
