#include "ui/widgets/BadgeNumber.h"

#include "engine/scene/Object.h"

namespace ui {

const engine::Table BadgeNumber::kTable = engine::Describe<BadgeNumber, engine::Component>(
    "BadgeNumber", {{"Background", &BadgeNumber::_background}, {"Counter", &BadgeNumber::_counter}});

void BadgeNumber::SetActive(bool isActive)
{
    _background->SetActive(isActive);
    _counter->GetObject().SetActive(isActive);
}

}
