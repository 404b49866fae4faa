#pragma once

#include "core/Localization.h"
#include "engine/canvas/Label.h"
#include "engine/scene/Object.h"

#include <string>

namespace economy {

// Shows a text that only some offers and packages have. Without the key, the plate that bears it is hidden.
inline void ShowOptionalText(engine::Label& label, engine::Object& plate, const std::string& key)
{
    plate.SetActive(core::Loca::Exists(key));
    if (plate.IsActiveSelf())
        label.SetText(core::Loca::Get(key));
}

}
