#pragma once

#include "engine/draw/Texture.h"
#include "ui/over_world/UIGameEntityView.h"

namespace ui {

// Shows a pattern on the tilted model of its stage, Prefabs/UI/PatternStage.
class UIPatternPreview final : public UIGameEntityView {
public:
    void Init(const engine::Ref<engine::Texture>& patternTexture);
    void DeInit(); // The stage is empty until the next Init.

    static const engine::Table kTable;
};

}
