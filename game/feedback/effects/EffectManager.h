#pragma once

#include "feedback/effects/EffectMessages.h"
#include "ui/ViewModelBehavior.h"

#include <deque>

namespace feedback {

// Starts the effects that are published, in their order, once a frame. It lives in the start scene.
class EffectManager final : public ui::ViewModelBehavior {
public:
    static engine::Handle<EffectManager> Instance(); // Null in a scene without one.

    engine::Handle<engine::Object> RootCanvasRect; // The parent of the effects of the game.
    engine::Handle<engine::Object> OverlayParent; // The parent of those above everything.

    bool ShowEffectsOverride = false; // Nothing reads it yet.

    bool Visible() const { return _visible; }

    void Update(float) override;

    static const engine::Table kTable;

private:
    void OnAwake() override;
    void Init() override;
    void SetVisible(bool visible);

    std::deque<engine::Ref<IEffect>> _effects;
    bool _visible = false, _windowOpen = false, _loadingScreenActive = false;
};

}
