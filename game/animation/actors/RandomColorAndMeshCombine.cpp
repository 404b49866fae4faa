#include "animation/actors/ActorFactory.h"
#include "animation/actors/MeshCombiner.h"
#include "engine/draw/MeshRenderer.h"
#include "park_view/entities/MeshRenderModule.h"

#include <algorithm>
#include <utility>

namespace animation {
namespace {

// Dresses the figure of its object at random, once, before it is first drawn. The colours go into the own
// material of the first skinned part. The MeshCombiner beside it then merges the parts; without one they are
// baked.
class RandomColorAndMeshCombine final : public engine::Component, public park_view::IEntityView {
public:
    void BindEntity(world::GameEntity&) override { Dress(); }
    void Started() override { Dress(); }

    static const engine::Table kTable;

private:
    using Colours = std::vector<engine::Colour>;

    void Dress()
    {
        auto* const first = GetObject().GetBelow<engine::SkinnedMeshRenderer>(engine::Inactive::Include);
        if (!first || std::exchange(_isDressed, true))
            return;
        const std::vector<std::string> worn = ActorFactory::RandomizeVariants(GetObject(), _without);
        for (const engine::Handle<engine::Object>& extra : _extras)
            extra->SetActive(std::ranges::count(worn, extra->Tag) > 0);

        engine::Material& material = first->OwnMaterial();
        for (const auto& [name, colours] : {std::pair("_ColorSkin", &SkinColors), {"_ColorHair", &HairColors},
                 {"_ColorClothUpper", &ClothUpperColors}, {"_ColorClothLower", &ClothLowerColors},
                 {"_ColorShoe", &ShoeColors}, {"_ColorMisc", &MiscColors}}) {
            if (const std::optional<engine::Colour> colour = ActorFactory::PickRandom(*colours))
                material.Colours[name] = *colour;
        }
        if (auto* const combiner = GetObject().Get<MeshCombiner>())
            combiner->Combine(first->Material.Get());
        else
            ActorFactory::MeshBake(GetObject(), first->Material.Get());
    }

    Colours SkinColors, HairColors, ClothUpperColors, ClothLowerColors, ShoeColors, MiscColors;
    std::vector<std::string> _without; // the variants that he never wears
    std::vector<engine::Handle<engine::Object>>
        _extras; // Each is shown only with the variant that its tag names.
    bool _isDressed = false;
};

const engine::Table RandomColorAndMeshCombine::kTable =
    engine::Describe<RandomColorAndMeshCombine, engine::Component>("RandomColorAndMeshCombine",
        {
            {"SkinColors", &RandomColorAndMeshCombine::SkinColors},
            {"HairColors", &RandomColorAndMeshCombine::HairColors},
            {"ClothUpperColors", &RandomColorAndMeshCombine::ClothUpperColors},
            {"ClothLowerColors", &RandomColorAndMeshCombine::ClothLowerColors},
            {"ShoeColors", &RandomColorAndMeshCombine::ShoeColors},
            {"MiscColors", &RandomColorAndMeshCombine::MiscColors},
            {"Without", &RandomColorAndMeshCombine::_without},
            {"Extras", &RandomColorAndMeshCombine::_extras},
        });

}
}
