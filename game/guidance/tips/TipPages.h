#pragma once

#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"
#include "model/guidance/VOTip.h"
#include "ui/lists/SwipeList.h"

namespace guidance {

// The pages of one tip, which are turned by swiping or with two arrows. The style TipPages brings one.
class TipPages final : public engine::Component {
public:
    engine::Event<> OnPageChanged;

    void Show(const VOTip& tip);
    bool IsOnLastPage() const { return StepIndex() == _steps; }
    engine::Object& NextButton() const { return _next->GetObject(); }

    static const engine::Table kTable;

private:
    int StepIndex() const; // of the page in sight, counted from 1
    void Refresh();

    engine::Handle<ui::SwipeListConfig> _list;
    engine::Handle<engine::Object> _pager;
    engine::Handle<engine::Button> _previous, _next;
    engine::Handle<engine::Label> _stepPositionText;
    float _pictureHeight = 0, _textHeight = 0; // of the list, for the two types of tips

    int _steps = 0;
    engine::Subscription _turning;
};

}
