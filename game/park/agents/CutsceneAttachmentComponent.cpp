#include "engine/scene/Object.h"
#include "park/agents/Attachments.h"
#include "resources/GameObjectPool.h"

#include <optional>

namespace park {
namespace {

// Lets a figure that is no entity carry props at the points below its object. They are not animated.
class CutsceneAttachmentComponent final : public engine::Component {
public:
    // A level is there before the services are, so it waits for the pool.
    void Update(float) override
    {
        if (_attachments || !_gameObjectPool.Ensured())
            return;
        _attachments.emplace(_gameObjectPool.Service());
        _attachments->InitAttachmentContollers(
            GetObject().GetAllBelow<AttachmentController>(engine::Inactive::Include));
        for (const std::string& assetId : _props)
            Attach(assetId);
    }

    static const engine::Table kTable;

private:
    void Attach(const std::string& assetId)
    {
        if (_attachments)
            _attachments->Attach(assetId);
    }

    void Detach(const std::string& assetId)
    {
        if (_attachments)
            _attachments->Detach(assetId);
    }

    std::vector<std::string> _props; // It holds these from the start, each at its own target.
    std::optional<Attachments> _attachments;
    core::EnsuredService<resources::IGameObjectPool> _gameObjectPool;
};

const engine::Table CutsceneAttachmentComponent::kTable =
    engine::Describe<CutsceneAttachmentComponent, engine::Component>("CutsceneAttachmentComponent",
        {{"Props", &CutsceneAttachmentComponent::_props}},
        {{"Attach", &CutsceneAttachmentComponent::Attach}, {"Detach", &CutsceneAttachmentComponent::Detach}});

}
}
