#pragma once

#include "engine/canvas/Label.h"
#include "feedback/tooltips/ToolTipTrigger.h"

#include <string>

namespace ui {

// Shows only the first characters of the label beside it, whoever sets its text. A click asks the components
// above, by "OnLimitedLengthTextClick", what to do; they may call ToggleLimited.
class LimitedLengthText final : public engine::Component, public feedback::ITextToolTipProvider {
public:
    int MaxLength = 5;

    void ToggleLimited();
    void OnClick();

    std::string ToolTipTitle() const override { return _fullText; }
    std::string ToolTipText() const override { return _toolTipText; }
    void SetToolTipText(const std::string& text) { _toolTipText = text; }

    static const engine::Table kTable;

private:
    void Created() override;
    void LateUpdate(float) override;
    void Redraw();

    engine::Handle<engine::Label> _label;
    std::string _fullText, _shownText, _toolTipText;
    bool _isLimited = true;
};

}
