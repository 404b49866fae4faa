#pragma once

#include "engine/scene/Component.h"
#include "park_view/marks/PinConfig.h"

#include <functional>

namespace engine {
class Image;
class Label;
}

namespace park_view {

// The view of a pin: an icon, and perhaps a badge with the number of new things. It is the child of the
// holder that keeps it above its place in the world.
class Pin : public engine::Component {
public:
    std::function<void(Pin&)> Clicked; // The manager sets it.

    const engine::Ref<PinConfig>& Config() const { return _config; }
    void SetConfig(const engine::Ref<PinConfig>& config);

    void OnClick();
    void OnPress();

    static const engine::Table kTable;

protected:
    virtual void Refresh();

private:
    engine::Handle<engine::Image> _iconImage;
    engine::Handle<engine::Object> _newIndicator;
    engine::Handle<engine::Label> _newIndicatorCount;
    engine::Ref<PinConfig> _config;
};

}
