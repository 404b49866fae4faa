#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "park_view/entities/MeshRenderModule.h"

#include <string>
#include <vector>

namespace park_view {

// An entity module that knows named flags, such as "selected", on which parts of the entity's model depend.
class IVisualStateProvider {
public:
    virtual ~IVisualStateProvider() = default;
    virtual bool HasVisualState(const std::string& state) const = 0;

    engine::Event<> OnStateChanged;
};

// Stands on the top object of a model and keeps the parts below it in step with the flags of an entity. The
// binding ends by itself when the model is destroyed.
class VisualGameEntityBinding final : public engine::Component, public IEntityView {
public:
    const engine::Handle<world::GameEntity>& Entity() const { return _entity; }
    void SetEntity(engine::Handle<world::GameEntity> entity); // Throws while another one is bound.
    void ClearEntity();

    bool HasStateFlag(const std::string& stateFlag) const;
    void OnVisualStateChanged();

    static const engine::Table kTable;

private:
    void BindEntity(world::GameEntity& entity) override { SetEntity(&entity); }
    void Enabled() override { OnVisualStateChanged(); }

    engine::Handle<world::GameEntity> _entity;
    std::vector<engine::Handle<IVisualStateProvider>> _visualStateModules;
    std::vector<engine::Subscription> _changes;
};

// A part of a model that depends on the flags of its entity.
class IVisualStateComponent {
public:
    virtual ~IVisualStateComponent() = default;
    virtual void UpdateVisibility(const VisualGameEntityBinding& entityBinding) = 0;
};

}
