#pragma once

#include "core/Services.h"
#include "engine/scene/Component.h"

#include <map>
#include <string>
#include <vector>

namespace resources {
class IGameObjectPool;
}

namespace park {

// A point of a model that carries things. In each frame it puts them where it is, after it was animated.
class AttachmentController final : public engine::Component {
public:
    std::string AttachmentId;

    std::vector<std::string> AttachedAssetIds() const;
    bool IsGameObjectAttached(const std::string& name) const { return _attachments.contains(name); }
    // Both return false, and keep the first, when that name is taken. The second takes the name of an object.
    bool Attach(const std::string& name, engine::Object& object);
    bool Attach(const engine::Object& attachedObject, engine::Object& object);
    engine::Handle<engine::Object> Detach(const std::string& name); // Returns null when there is none.

    void LateUpdate(float) override;

    static const engine::Table kTable;

private:
    std::map<std::string, engine::Handle<engine::Object>> _attachments;
};

// Marks the object of a prop by which it is held.
class AttachmentTarget final : public engine::Component {
public:
    std::string TargetId; // the point that holds it, unless the caller names another
    engine::Handle<engine::Object>
        TargetParent; // If set, the point knows the prop by the name of this object.

    static const engine::Table kTable;
};

// Whether a prop that is taken off goes back to the pool, or stays in the scene and belongs to the caller.
enum class Detached { Disabled, Kept };

// The props at the points of one model. It takes them from the pool and gives back exactly those.
class Attachments {
public:
    explicit Attachments(core::Service<resources::IGameObjectPool> gameObjectPool)
        : _gameObjectPool(gameObjectPool)
    {
    }
    virtual ~Attachments() = default;

    // Takes off all props and learns the points anew. Two points with one id throw.
    void InitAttachmentContollers(const std::vector<AttachmentController*>& controllers);
    // Returns null for an unknown point.
    engine::Handle<engine::Object> GetAttachmentPosition(const std::string& targetId) const;

    // Returns the prop, or null when there is no such prefab or point, or when the point holds one already.
    engine::Handle<engine::Object> Attach(const std::string& assetId, const std::string& targetId = {});
    // Returns the object by which the prop was held, or null when it is not attached. An empty target means
    // any.
    engine::Handle<engine::Object> Detach(
        const std::string& assetId, const std::string& targetId = {}, Detached then = Detached::Disabled);
    void DetachAll();

protected:
    struct Prop {
        std::string AssetId;
        std::string Name; // by which its point knows it
        engine::Handle<AttachmentController> Point;
        engine::Handle<engine::Object> Instance;
    };

    virtual void OnAttached(const Prop&) { }
    virtual void OnDetached(const Prop&) { }

private:
    core::Service<resources::IGameObjectPool> _gameObjectPool;
    std::map<std::string, engine::Handle<AttachmentController>> _attachmentControllers; // by their ids
    std::vector<Prop> _props;
};

}
