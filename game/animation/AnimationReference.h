#pragma once

#include "animation/Curve.h"
#include "engine/base/Vectors.h"

namespace animation {

// How the root of an actor moves while one of his animations plays. Times are seconds.
struct AnimationReference {
    Curve pos_x, pos_y, pos_z;
    Curve rot_x, rot_y, rot_z; // The older format has degrees, and its x axis points the other way.
    bool newFormat = false;
    Curve qRot_x, qRot_y, qRot_z, qRot_w;

    bool Exists() const { return pos_x.HasKeys(); }
    float Length() const { return pos_x.Length(); }

    glm::vec3 GetReferencePosition(float time) const;
    glm::quat GetReferenceRotation(float time) const;
    glm::vec3 GetNormalizedReferencePosition(float share) const
    {
        return GetReferencePosition(share * Length());
    }
    glm::quat GetNormalizedReferenceRotation(float share) const
    {
        return GetReferenceRotation(share * Length());
    }
};

}
