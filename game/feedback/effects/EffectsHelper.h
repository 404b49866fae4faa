#pragma once

#include "feedback/effects/VisualEffects.h"

#include <string>

// Each of these publishes one of the common effects. Places are in world space. A callback runs exactly once,
// also when there is nothing to show; its screen may be gone by then, so it captures a Handle.
namespace feedback::EffectsHelper {

inline constexpr const char* kDroppedResource = "DroppedResourceEffect";

// Flies so many pictures from one place to another.
void PlayMove(core::IMessageBus& bus, const engine::Ref<engine::Sprite>& sprite, int amount,
    const glm::vec3& from, const glm::vec3& to, OnEffectDone onDone = {},
    const std::string& effectPrefab = kDroppedResource, Drop drop = Drop::No);
void PlayMove(core::IMessageBus& bus, const std::string& icon, int amount, const glm::vec3& from,
    const glm::vec3& to, OnEffectDone onDone = {}, const std::string& effectPrefab = kDroppedResource,
    Drop drop = Drop::No);

void PlayScrollingText(core::IMessageBus& bus, const std::string& text, const glm::vec3& from,
    const glm::vec3& to, OnEffectDone onDone = {});

// Flies the picture of a product to the button of the main screen behind which it is kept.
enum class Store { Warehouse, Parts };
void PlayDropProduct(core::IMessageBus& bus, const engine::Ref<engine::Sprite>& picture, Store store,
    const glm::vec3& from = kScreenMiddle, Drop drop = Drop::No, OnEffectDone onDone = {});

// Returns the effect, for a caller that wants to move or remove it.
engine::Ref<ParticleVisualEffect> PlayParticles(core::IMessageBus& bus, const std::string& effectName,
    const glm::vec3& position, engine::Handle<engine::Object> parent = {});

}
