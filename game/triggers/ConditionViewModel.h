#pragma once

#include "engine/canvas/Label.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "triggers/Condition.h"
#include "ui/ViewModelBehavior.h"
#include "ui/widgets/ProgressButton.h"

namespace triggers {

// One condition as a row with its text and its progress (styles/ConditionRow). Every part may be missing.
class ConditionViewModel final : public ui::ViewModelBehavior, public feedback::ITextToolTipProvider {
public:
    struct Look {
        bool ShowClock; // It belongs to a challenge that runs out.
        bool DisplayAsFinished; // The bar is full whatever the progress.
    };

    void SetData(engine::Ref<triggers::Condition> condition, Look look = {}); // An empty one hides the row.
    const engine::Ref<triggers::Condition>& Condition() const { return _condition; }
    void Refresh();

    std::string ToolTipTitle() const override { return {}; }
    std::string ToolTipText() const override;

    static const engine::Table kTable;

private:
    void UpdateProgress();

    engine::Handle<engine::Label> _conditionText, _count;
    engine::Handle<engine::Object> _buttonBackground, _buttonBackgroundTimeChallenge, _checkMark, _clock;
    engine::Handle<ui::ProgressButton> _progressButton;
    engine::Ref<triggers::Condition> _condition;
    engine::Subscription _following;
    Look _look{};
};

}
