#pragma once

#include "engine/scene/Component.h"

namespace park_view {

// Turns its object about the upright axis towards an angle, by a tenth of the way in each frame. Angles are
// degrees within the object's parent.
class SlerpRotator final : public engine::Component {
public:
    float StartRotation() const { return _rotation; }
    void SetStartRotation(float degrees) { _rotation = degrees; }
    void SetRotation(float degrees); // The object jumps to the angle before, and starts from there.
    void Remove();

    static const engine::Table kTable;

private:
    void Update(float) override;

    float _rotation = 0;
};

}
