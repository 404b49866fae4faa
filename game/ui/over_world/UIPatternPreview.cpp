#include "ui/over_world/UIPatternPreview.h"

#include "engine/draw/MeshRenderer.h"

namespace ui {

const engine::Table UIPatternPreview::kTable =
    engine::Describe<UIPatternPreview, UIGameEntityView>("UIPatternPreview");

void UIPatternPreview::Init(const engine::Ref<engine::Texture>& patternTexture)
{
    Model().SetActive(true);
    engine::MeshRenderer& renderer = *Model().GetBelow<engine::MeshRenderer>(engine::Inactive::Include);
    renderer.OwnMaterial().Texture = patternTexture;
    if (renderer.Mesh->Parts
            .empty()) { // A plain shape has no part that could take the material's two colours.
        renderer.Mesh = engine::MakeRef<engine::Mesh>(*renderer.Mesh);
        renderer.Mesh->Parts = {"_Color"};
    }
}

void UIPatternPreview::DeInit() { Model().SetActive(false); }

}
