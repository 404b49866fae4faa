/*
 * Draws the angle first and then the length from the same generator, and joins them into one
 * vector.
 */
#include "geometry/Rnd.h"

#include "geometry/Angle.h"

namespace geometry::Rnd {

Vector2D V2D(float minLength, float maxLength)
{
    std::uniform_real_distribution<float> share;
    const float angle = share(core::CosmeticRandom()) * Angle::TwoPI;
    const float length = share(core::CosmeticRandom()) * maxLength + minLength;
    return Vector2D::FromPolarRadian(length, angle);
}

}
