#include "park_view/marks/PinConfig.h"

namespace park_view {

engine::Ref<PinConfig> PinConfig::GetCopy() const
{
    const auto copy = engine::MakeRef<PinConfig>(PinType, PinBaseType, LifeTime);
    copy->Depth = Depth;
    copy->IconName = IconName;
    copy->ShowOffSceen = ShowOffSceen;
    copy->ShowOnScreen = ShowOnScreen;
    copy->RemoveOnClick = RemoveOnClick;
    copy->PinProvider = PinProvider;
    copy->Data = Data;
    return copy;
}

engine::Ref<PinConfig> PinTemplate::PIN_FINISH()
{
    const auto pin = engine::MakeRef<PinConfig>("fertig", PinBaseType::StandardPin);
    pin->IconName = "icon_check";
    pin->Depth = 2;
    pin->RemoveOnClick = false;
    return pin;
}

}
