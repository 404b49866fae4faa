#include "ui/over_world/UIPatternPreview.h"

#include "engine/draw/MeshRenderer.h"

namespace ui {

const engine::Table UIPatternPreview::kTable = engine::Describe<UIPatternPreview, UIGameEntityView>("UIPatternPreview");

void UIPatternPreview::Init(const engine::Ref<engine::Texture>& patternTexture)
{
    Model().SetActive(true);
    Model().GetBelow<engine::MeshRenderer>(engine::Inactive::Include)->OwnMaterial().Texture = patternTexture;
}

void UIPatternPreview::DeInit() { Model().SetActive(false); }

}
