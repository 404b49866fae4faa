#pragma once

#include "feedback/effects/VisualEffects.h"

// Effects at a place of the world, each with a rule of its own for where it appears. Each is done when its
// template ends it, and at once when there is no such template.
namespace feedback {

// An animation has reached the moment at which a tool does its work.
struct AnimationTriggerEffectMessage : core::MessageBase {
    std::string Tool;
    glm::vec3 Position;
};

class AbstractPlacedEffect : public AbstractPrefabVisualEffect {
public:
    void Remove(); // Ends it early.

protected:
    // Returns the effect's object, which stands there in the world and will tell of its end, or else null.
    engine::Object* Place(const std::string& name, const glm::vec3& position);

private:
    engine::Handle<engine::Object> _object;
};

// Something has been finished.
class CompleteItemEffect final : public AbstractPlacedEffect {
public:
    explicit CompleteItemEffect(const glm::vec3& position)
        : _position(position)
    {
    }

    void Start() override { Place("CompleteItemEffect", _position); }

private:
    glm::vec3 _position;
};

// Dust around an object that has been put down. It is as wide as the object.
class EntityPlacementEffect final : public AbstractPlacedEffect {
public:
    EntityPlacementEffect(const glm::vec3& position, float objectSize, std::string effectName);

    void Start() override;

private:
    glm::vec3 _position;
    float _objectSize;
    std::string _effectName;
};

// What flies when a tool is used at a position. Grass flies from there, all else from the tool's bone. The
// particles go along with the parent, who turns to face the position unless they are grass or water.
class HarvestVisualEffect final : public AbstractPlacedEffect {
public:
    HarvestVisualEffect(const glm::vec3& position, const glm::vec3& bonePosition, std::string effectName,
        std::string toolName, engine::Handle<engine::Object> parent = {}, bool isUsedByTool = false);

    const std::string ToolName;
    const bool IsUsedByTool;

    void Start() override;

private:
    glm::vec3 _position, _bonePosition;
    std::string _effectName;
    engine::Handle<engine::Object> _parent;
};

// A template with an AnimationEffectAutoDestroy plays its clip.
class AnimatedEffect final : public AbstractPlacedEffect {
public:
    AnimatedEffect(const glm::vec3& from, std::string effectPrefab);

    void Start() override;

private:
    glm::vec3 _from;
    std::string _effectPrefab;
};

}
