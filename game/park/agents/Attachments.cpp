#include "park/agents/Attachments.h"

#include "engine/scene/Object.h"
#include "engine/scene/Runtime.h"
#include "resources/GameObjectPool.h"
#include "resources/SafeName.h"

#include <algorithm>

namespace park {

const engine::Table AttachmentController::kTable = engine::Describe<AttachmentController, engine::Component>(
    "AttachmentController", {{"AttachmentId", &AttachmentController::AttachmentId}});

const engine::Table AttachmentTarget::kTable =
    engine::Describe<AttachmentTarget, engine::Component>("AttachmentTarget",
        {{"TargetId", &AttachmentTarget::TargetId}, {"TargetParent", &AttachmentTarget::TargetParent}});

std::vector<std::string> AttachmentController::AttachedAssetIds() const
{
    std::vector<std::string> names;
    for (const auto& [name, object] : _attachments)
        names.push_back(name);
    return names;
}

bool AttachmentController::Attach(const std::string& name, engine::Object& object)
{
    return _attachments.emplace(name, &object).second;
}

bool AttachmentController::Attach(const engine::Object& attachedObject, engine::Object& object)
{
    return Attach(attachedObject.Name, object);
}

engine::Handle<engine::Object> AttachmentController::Detach(const std::string& name)
{
    const auto entry = _attachments.extract(name);
    return entry ? entry.mapped() : nullptr;
}

void AttachmentController::LateUpdate(float)
{
    for (const auto& [name, object] : _attachments) {
        if (object) {
            object->Transform().SetPosition(Transform().Position());
            object->Transform().SetRotation(Transform().Rotation());
        }
    }
}

void Attachments::InitAttachmentContollers(const std::vector<AttachmentController*>& controllers)
{
    DetachAll();
    _attachmentControllers.clear();
    for (AttachmentController* const point : controllers) {
        const auto [known, isNew] = _attachmentControllers.emplace(point->AttachmentId, point);
        if (!isNew)
            throw engine::Error(known->second->GetObject().Path() + " and " + point->GetObject().Path()
                + " are both the attachment point '" + point->AttachmentId + "'");
    }
}

engine::Handle<engine::Object> Attachments::GetAttachmentPosition(const std::string& targetId) const
{
    const auto found = _attachmentControllers.find(targetId);
    return found != _attachmentControllers.end() && found->second ? &found->second->GetObject() : nullptr;
}

engine::Handle<engine::Object> Attachments::Attach(const std::string& assetId, const std::string& targetId)
{
    if (!resources::IsSafeName(assetId))
        return nullptr;
    engine::Object* const instance =
        _gameObjectPool->GetPrefabInstance(assetId, engine::Runtime::Current().Root());
    if (!instance)
        return nullptr;
    const auto* const target = instance->GetBelow<AttachmentTarget>(engine::Inactive::Include);
    const auto place = GetAttachmentPosition(targetId.empty() && target ? target->TargetId : targetId);
    const Prop prop{assetId, target && target->TargetParent ? target->TargetParent->Name : assetId,
        place ? place->Get<AttachmentController>() : nullptr, instance};
    if (!place || !prop.Point->Attach(prop.Name, target ? target->GetObject() : *instance)) {
        instance->SetActive(false);
        _gameObjectPool->ReturnPrefabInstanceToPool(*instance);
        return nullptr;
    }
    // Below its point a prop has its carrier's size, is hidden with him and goes with him.
    instance->SetParent(*place);
    _props.push_back(prop);
    OnAttached(prop);
    return instance;
}

engine::Handle<engine::Object> Attachments::Detach(
    const std::string& assetId, const std::string& targetId, Detached then)
{
    const auto found = std::ranges::find_if(_props, [&](const Prop& prop) {
        return (prop.AssetId == assetId || prop.Name == assetId)
            && (targetId.empty() || (prop.Point && prop.Point->AttachmentId == targetId));
    });
    if (found == _props.end())
        return nullptr;
    const Prop prop = *found;
    _props.erase(found);
    const engine::Handle<engine::Object> held = prop.Point ? prop.Point->Detach(prop.Name) : nullptr;
    OnDetached(prop);
    if (prop.Instance && then == Detached::Kept) {
        prop.Instance->SetParent(engine::Runtime::Current().Root(), engine::Keep::WorldPose);
    } else if (prop.Instance && !prop.Instance->IsDestroyed()) {
        prop.Instance->SetActive(false);
        _gameObjectPool->ReturnPrefabInstanceToPool(*prop.Instance);
    }
    return held;
}

void Attachments::DetachAll()
{
    while (!_props.empty())
        Detach(std::string(_props.front().AssetId));
}

}
