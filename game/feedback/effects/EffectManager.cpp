/*
 * Queues the effects that arrive as messages and starts them in Update, after giving the visual
 * ones a parent. Apart from that it works out from loading screen, window and popup messages
 * whether the game is in view, and publishes each change. The two do not touch: effects also start
 * while the game is covered.
 */
#include "feedback/effects/EffectManager.h"

#include "core/ParkMessage.h"
#include "engine/scene/Runtime.h"
#include "feedback/popups/PopupManager.h"
#include "feedback/popups/PopupMessages.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"

#include <utility>

namespace feedback {
namespace {

engine::Handle<EffectManager> instance;

}

const engine::Table EffectManager::kTable =
    engine::Describe<EffectManager, ui::ViewModelBehavior>("EffectManager",
        {
            {"RootCanvasRect", &EffectManager::RootCanvasRect},
            {"OverlayParent", &EffectManager::OverlayParent},
        });

engine::Handle<EffectManager> EffectManager::Instance() { return instance; }

void EffectManager::OnAwake() { instance = this; }

void EffectManager::Init()
{
    On<EffectMessage>([this](auto& message) {
        if (message.Effect)
            _effects.push_back(message.Effect);
    });
    On<ui::ShowLoadingScreenMessage>([this](auto&) {
        SetVisible(false);
        _loadingScreenActive = true;
    });
    const auto onWorldShown = [this](auto&) {
        SetVisible(true);
        _loadingScreenActive = false;
    };
    On<core::ParkMessage>(onWorldShown);
    On<ui::HideLoadingScreenMessage>(onWorldShown);
    // The window's state is kept even during loading, when visibility must not change, because the
    // popup handler below asks for it later.
    On<ui::Navigate>([this](auto& message) {
        _windowOpen = message.Action == ui::NavigateAction::Show;
        if (!_loadingScreenActive)
            SetVisible(!_windowOpen);
    });
    On<PopupClosedMessage>([this](auto&) {
        const auto* const popups = engine::Runtime::Current().FindFirst<PopupManager>();
        // With another popup waiting, showing the effects now would make them flash up between the
        // two.
        if (!_loadingScreenActive && !_windowOpen && !(popups && popups->HasNext()))
            SetVisible(true);
    });
}

void EffectManager::Update(float)
{
    while (!_effects.empty()) {
        // Taken out of the queue before Start, so that an effect published meanwhile can join the
        // queue; the loop then starts it too. The local Ref keeps this one alive during the call.
        const engine::Ref<IEffect> effect = std::move(_effects.front());
        _effects.pop_front();
        if (auto* const visual = dynamic_cast<IVisualEffect*>(effect.Get())) {
            // The parent has to be known before Start, where an effect can create its object.
            // Without one the effect starts all the same.
            if (const auto parent = visual->Layer() == EffectLayer::Overlay ? OverlayParent : RootCanvasRect)
                visual->SetParent(*parent);
        }
        effect->Start();
    }
}

void EffectManager::SetVisible(bool visible)
{
    if (std::exchange(_visible, visible) != visible)
        _bus->Publish(ToggleEffectsMessage{this, visible});
}

}
