#pragma once

#include "devtools/view/AbstractDebugMode.h"
#include "devtools/view/SharedOverlay.h"
#include "engine/scene/Component.h"

namespace devtools {

// The developers' panel at the left of the screen, which displays one of its pages at a time. F11, button 9
// of a controller and four fingers show and hide it; Escape hides it. A development run has one, on the
// object of Bootstrap, which stays for the whole run.
class DebugView final : public engine::Component {
public:
    static constexpr int WIDTH = 500; // pixels

    static inline engine::Handle<DebugView> Instance;
    // Returns false too when there is no view. Marks in the world are drawn while it is true.
    static bool IsShown() { return Instance && Instance->_overlay && Instance->_overlay->IsShown(); }

    const std::vector<std::unique_ptr<AbstractDebugMode>>& Modes() const { return _modes; }
    AbstractDebugMode& CurrentMode() const { return *_modes[_currentMode]; }
    void SetMode(const AbstractDebugMode& page);
    void NextMode() { GoTo((_currentMode + 1) % _modes.size()); }
    void PreviousMode() { GoTo((_currentMode + _modes.size() - 1) % _modes.size()); }
    void ToggleEnable();

    static const engine::Table kTable;

private:
    void Created() override;
    void Update(float) override;
    void Destroyed() override;

    void CreateViews();
    void GoTo(size_t place);
    bool UseKey(const engine::KeyPress& press);
    void Draw();
    void DrawHeader();

    std::vector<std::unique_ptr<AbstractDebugMode>> _modes; // in the order of display; the index is first
    size_t _currentMode = 0;
    glm::vec2 _scrollPos{0}; // one for all pages
    std::optional<SharedOverlay> _overlay;
    bool _hadFourFingers = false;
    engine::Subscription _controllers;
};

}
