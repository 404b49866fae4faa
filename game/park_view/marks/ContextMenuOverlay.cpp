#include "park_view/marks/ContextMenuOverlay.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/scene/Prefab.h"
#include "park_view/entities/MeshRenderModule.h"
#include "ui/over_world/WorldGUIUtils.h"

namespace park_view {
namespace {

// Stands beside a second camera that sees only its own layer, and is drawn over the world. It takes a model
// into that layer, and draws a veil far behind the model.
class ContextMenuOverlay final : public engine::ShapeRenderer {
public:
    void Lift(engine::Object& model)
    {
        _lifted = &model;
        _oldLayer = model.Layer();
        model.SetLayer(GetObject().Layer());
    }

    void Disabled() override
    {
        ShapeRenderer::Disabled();
        if (_lifted)
            _lifted->SetLayer(_oldLayer);
    }

    void LateUpdate(float) override
    {
        GetObject().Get<engine::Camera>()->FieldOfView =
            GetObject().Parent()->Get<engine::Camera>()->FieldOfView;
    }

    void Shape(const engine::Camera& camera, engine::Mesh& mesh) const override
    {
        for (const glm::vec2& corner :
            {glm::vec2(-1, -1), glm::vec2(2, -1), glm::vec2(2, 2), glm::vec2(-1, 2)}) {
            mesh.Vertices.push_back({camera.ScreenToWorld(corner * camera.PixelSize(), camera.Far / 2),
                {0, 1, 0}, {0, 0}, engine::ToPixel(_colour)});
        }
        mesh.AddTriangle(0, 1, 2);
        mesh.AddTriangle(0, 2, 3);
    }

    const engine::Material& Look() const override
    {
        static const engine::Material look{.Blend = engine::Blend::Mixed, .Shines = true};
        return look;
    }

    static const engine::Table kTable;

private:
    engine::Colour _colour;
    engine::Handle<engine::Object> _lifted;
    std::string _oldLayer;
};

const engine::Table ContextMenuOverlay::kTable = engine::Describe<ContextMenuOverlay, engine::ShapeRenderer>(
    "ContextMenuOverlay", {{"Colour", &ContextMenuOverlay::_colour}});

}

engine::Object& DimAllBut(const world::GameEntity& entity)
{
    engine::Object& overlay = engine::Instantiate(
        *engine::Prefab::Load("Prefabs/ContextMenuCamera"), ui::WorldGUIUtils::MainCamera().GetObject());
    if (const engine::Handle<engine::Object> model = ModelOf(entity))
        overlay.Get<ContextMenuOverlay>()->Lift(*model);
    return overlay;
}

}
