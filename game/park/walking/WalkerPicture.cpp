#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "park/walking/WalkerModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

#include <glm/gtc/quaternion.hpp>

#include <cmath>

namespace park {
namespace {

constexpr float kAgility = 16; // How fast the picture catches up, in shares of the way a second.
constexpr float kLongestGlide = 2; // A walker who is farther away has been put there.

// Makes the top object of a model follow its entity's WalkerModule, smoothly between the fixed steps.
class WalkerPicture final : public engine::Component, public park_view::IEntityView {
public:
    void BindEntity(world::GameEntity& entity) override
    {
        _walker = entity.GetModule<WalkerModule>();
        _walker->Size = _size;
        _shownChanged = _walker->ShownChanged.Subscribe([this] { Appear(); });
        Appear();
    }

    void Update(float seconds) override
    {
        if (_walker)
            Follow(_walker->DistanceTo(_lead) > kLongestGlide ? 1 : 1 - std::exp(-kAgility * seconds));
    }

    static const engine::Table kTable;

private:
    void Appear()
    {
        Follow(1);
        GetObject().SetActive(_walker->IsShown());
    }

    // The picture follows a point that follows the walker, so that its speed has no jumps either.
    void Follow(float catchUp)
    {
        _lead = glm::mix(_lead, _walker->Position(), catchUp);
        _shown = glm::mix(_shown, _lead, catchUp);
        Transform().SetPosition(_shown);
        const glm::quat heading = glm::angleAxis(_walker->Heading(), glm::vec3(0, 1, 0));
        Transform().SetRotation(glm::slerp(Transform().Rotation(), heading, catchUp));
    }

    float _size = 1;
    engine::Handle<WalkerModule> _walker;
    engine::Subscription _shownChanged;
    glm::vec3 _lead{0}, _shown{0};
};

const engine::Table WalkerPicture::kTable =
    engine::Describe<WalkerPicture, engine::Component>("WalkerPicture", {{"Size", &WalkerPicture::_size}});

}
}
