#include "engine/scene/Object.h"
#include "park/agents/Attachments.h"
#include "resources/GameObjectPool.h"

#include <optional>

namespace park {
namespace {

// Reads "Cup hand", which is a prop and the point that holds it. Without a point it is the prop's own target.
std::pair<std::string, std::string> ReadProp(const std::string& text)
{
    const size_t blank = text.find(' ');
    return {text.substr(0, blank), blank == text.npos ? "" : text.substr(blank + 1)};
}

// Lets a figure that is no entity carry props at the points below its object. They are not animated. Clips
// call its operations: "at 0.4 Attach(Cup hand)".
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
        for (const std::string& prop : _props)
            Attach(prop);
    }

    static const engine::Table kTable;

private:
    void Attach(const std::string& prop)
    {
        const auto [assetId, targetId] = ReadProp(prop);
        if (_attachments)
            _attachments->Attach(assetId, targetId);
    }

    void Detach(const std::string& prop)
    {
        const auto [assetId, targetId] = ReadProp(prop);
        if (_attachments)
            _attachments->Detach(assetId, targetId);
    }

    void DetachAll()
    {
        if (_attachments)
            _attachments->DetachAll();
    }

    std::vector<std::string> _props; // It holds these from the start.
    std::optional<Attachments> _attachments;
    core::EnsuredService<resources::IGameObjectPool> _gameObjectPool;
};

const engine::Table CutsceneAttachmentComponent::kTable =
    engine::Describe<CutsceneAttachmentComponent, engine::Component>("CutsceneAttachmentComponent",
        {{"Props", &CutsceneAttachmentComponent::_props}},
        {
            {"Attach", &CutsceneAttachmentComponent::Attach},
            {"Detach", &CutsceneAttachmentComponent::Detach},
            {"DetachAll", &CutsceneAttachmentComponent::DetachAll},
        });

}
}
