#pragma once

#include "engine/canvas/Image.h"

namespace club {

struct VOEmblemInfo;

// Draws a club's emblem on the three images of styles/Emblem.
class EmblemViewModel final : public engine::Component {
public:
    // Without an emblem the object is hidden.
    void SetEmblem(const engine::Ref<VOEmblemInfo>& emblem);
    const engine::Ref<VOEmblemInfo>& Emblem() const { return _emblem; }
    // A transparent emblem stands for a club that has left.
    void SetTransparent(bool isTransparent);
    bool IsTransparent() const { return _alpha < 1; }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _emblemBase, _emblemIcon, _emblemOverlay;
    engine::Ref<VOEmblemInfo> _emblem;
    float _alpha = 1;
};

}
