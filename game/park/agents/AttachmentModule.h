#pragma once

#include "park/agents/AnimationModule.h"
#include "park/agents/Attachments.h"
#include "park_view/entities/MeshRenderModule.h"

namespace park {

struct AttachMessage : core::MessageBase {
    engine::Handle<park::AttachmentController> AttachmentController;
    engine::Handle<engine::Object> AttachedGameObject;
};

// Lets an entity carry props at the points of its model, until the model or the entity goes. A prop whose
// root has an "AnimatedProp" and an Animator plays the animations of the actor that is named like its prefab.
// It follows its carrier, and is stepped right after him.
class AttachmentModule final : public world::IGameEntityModule,
                               public Attachments,
                               public park_view::IRenderListenerModule,
                               public IAnimationStepListener {
public:
    AttachmentModule(
        core::Service<resources::IGameObjectPool> gameObjectPool, core::Service<core::IMessageBus> messageBus)
        : Attachments(gameObjectPool)
        , _messageBus(messageBus)
    {
    }

    void OnRendererInit() override;
    void OnRendererDeInit() override { InitAttachmentContollers({}); }
    void OnAnimationStep() override;
    void Dispose() override { InitAttachmentContollers({}); }

private:
    void OnAttached(const Prop& prop) override;
    void OnDetached(const Prop& prop) override;

    core::Service<core::IMessageBus> _messageBus;
    animation::Listeners<animation::AutoAnimationController> _followers;
};

}
