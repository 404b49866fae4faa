/*
 * Builds the common effects, gives each its callback and publishes it; the effect manager starts
 * it later. The moving pictures all go through the sprite version of PlayMove, and PlayDropProduct
 * first looks up its target among the buttons that MenuButtons has registered. When those are
 * missing it publishes nothing and runs the callback itself.
 */
#include "feedback/effects/EffectsHelper.h"

#include "engine/scene/Object.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <utility>

namespace feedback {
namespace {

// Marks the buttons of the main screen that products fly to.
class MenuButtons final : public engine::Component {
public:
    static inline engine::Handle<MenuButtons> Instance;

    engine::Handle<engine::Object> ProductGotoLocation, PartsGotoLocation;

    static const engine::Table kTable;

private:
    // The latest one created takes the place of any earlier one.
    void Created() override { Instance = this; }
};

const engine::Table MenuButtons::kTable = engine::Describe<MenuButtons, engine::Component>("MenuButtons",
    {
        {"ProductGotoLocation", &MenuButtons::ProductGotoLocation},
        {"PartsGotoLocation", &MenuButtons::PartsGotoLocation},
    });

void Play(core::IMessageBus& bus, const engine::Ref<IEffect>& effect, OnEffectDone onDone)
{
    // Set before publishing, so that the effect cannot start, or end, without its callback.
    effect->SetOnDoneCallback(std::move(onDone));
    bus.Publish(EffectMessage{&bus, effect});
}

}

void EffectsHelper::PlayMove(core::IMessageBus& bus, const engine::Ref<engine::Sprite>& sprite, int amount,
    const glm::vec3& from, const glm::vec3& to, OnEffectDone onDone, const std::string& effectPrefab,
    Drop drop)
{
    Play(
        bus, engine::MakeRef<CollectEffect>(sprite, from, to, amount, drop, effectPrefab), std::move(onDone));
}

void EffectsHelper::PlayMove(core::IMessageBus& bus, const std::string& icon, int amount,
    const glm::vec3& from, const glm::vec3& to, OnEffectDone onDone, const std::string& effectPrefab,
    Drop drop)
{
    // The icon is looked up now, not when the effect starts.
    PlayMove(bus, ui::IconUtils::GetIcon(icon), amount, from, to, std::move(onDone), effectPrefab, drop);
}

void EffectsHelper::PlayScrollingText(core::IMessageBus& bus, const std::string& text, const glm::vec3& from,
    const glm::vec3& to, OnEffectDone onDone)
{
    // The text takes the place of a sprite, and the overlay keeps it above open windows. Shake is
    // off, so the words do not wobble when they arrive.
    const auto effect = engine::MakeRef<MoveSpriteVisualEffect>(
        text, from, to, EffectLayer::Overlay, "ScrollingTextEffect", MoveStyle{.Shake = false});
    Play(bus, effect, std::move(onDone));
}

void EffectsHelper::PlayDropProduct(core::IMessageBus& bus, const engine::Ref<engine::Sprite>& picture,
    Store store, const glm::vec3& from, Drop drop, OnEffectDone onDone)
{
    if (const engine::Handle<MenuButtons> buttons = MenuButtons::Instance) {
        // The button's position is read once, at the call. If the button moves afterwards, the
        // picture still flies to the old place.
        const auto button = store == Store::Parts ? buttons->PartsGotoLocation : buttons->ProductGotoLocation;
        PlayMove(
            bus, picture, 1, from, button->Transform().Position(), std::move(onDone), kDroppedResource, drop);
    } else if (onDone) {
        // Nothing was published, so nobody else would run the callback, and a caller waiting for
        // it would hang.
        onDone();
    }
}

engine::Ref<ParticleVisualEffect> EffectsHelper::PlayParticles(core::IMessageBus& bus,
    const std::string& effectName, const glm::vec3& position, engine::Handle<engine::Object> parent)
{
    const auto effect = engine::MakeRef<ParticleVisualEffect>(position, glm::vec3(0), effectName, parent);
    Play(bus, effect, {});
    // The same effect that was queued. It normally has not started yet, so the caller holds it
    // before its object exists.
    return effect;
}

}
