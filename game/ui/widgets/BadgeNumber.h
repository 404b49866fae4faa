#pragma once

#include "engine/canvas/Label.h"

namespace ui {

// How much is new, as a number on a coloured disc.
class BadgeNumber final : public engine::Component {
public:
    void SetCount(int count) { _counter->SetText(std::to_string(count)); }
    void SetActive(bool isActive);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _background;
    engine::Handle<engine::Label> _counter;
};

}
