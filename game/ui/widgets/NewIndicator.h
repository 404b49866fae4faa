#pragma once

#include "engine/canvas/Label.h"
#include "ui/ViewModelBehavior.h"

namespace ui {

// The base of the badges that say how many things are new behind a button. It stands on the button, because
// the badge itself is hidden at 0. A derived class listens to what changes its count.
class NewIndicator : public ViewModelBehavior {
public:
    void Refresh();

    static const engine::Table kTable;

protected:
    void Init() override;

private:
    virtual int CountNew() const = 0;

    engine::Handle<engine::Object> _indicator;
    engine::Handle<engine::Label> _newText;
};

}
