#include "club/AvatarModule.h"
#include "club/Figure.h"
#include "engine/scene/Component.h"
#include "park/agents/ColorSchemeModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

namespace club {
namespace {

// Dresses the figure of an entity as its AvatarModule says. Colours of its ColorSchemeModule go over those of
// the parts, which is how a keeper gets his own shirt.
class AvatarComponent final : public engine::Component, public park_view::IEntityView {
public:
    void BindEntity(world::GameEntity& entity) override
    {
        const engine::Handle<AvatarModule> avatar = entity.GetModule<AvatarModule>();
        if (!avatar)
            return;
        const VOAvatar plain;
        const engine::Ref<engine::Material> material =
            Dress(GetObject(), avatar->PlayerAvatar ? *avatar->PlayerAvatar : plain,
                avatar->TeamAvatar ? *avatar->TeamAvatar : plain, Seen::Far);
        if (const auto colours = entity.GetModule<park::ColorSchemeModule>())
            colours->SetColorableMaterial(material);
    }

    static const engine::Table kTable;
};

const engine::Table AvatarComponent::kTable =
    engine::Describe<AvatarComponent, engine::Component>("AvatarComponent");

}
}
