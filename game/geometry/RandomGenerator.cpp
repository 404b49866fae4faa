/*
 * Steps the two halves of the state on each draw and shapes the joined 32 bits into whole numbers
 * or vectors.
 */
#include "geometry/RandomGenerator.h"

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "geometry/Angle.h"

namespace geometry {

RandomGenerator::RandomGenerator()
    : RandomGenerator(static_cast<int>(engine::Clock::Current().UnixMilliseconds() % 1000))
{
}

uint32_t RandomGenerator::InternalNext()
{
    Z = 36969 * (Z & 0xFFFF) + (Z >> 16);
    W = 18000 * (W & 0xFFFF) + (W >> 16);
    return (Z << 16) + W;
}

int RandomGenerator::Next(int max)
{
    if (max == 0)
        throw engine::ArgumentError("an empty range has no number to draw");
    // The 64-bit step keeps the draw from turning negative: 7 % -5 and 7 % 5 both give 2.
    return static_cast<int>(int64_t{InternalNext()} % max);
}

Vector2D RandomGenerator::NextVector(float minLength, float maxLength)
{
    const float angle = NextFloat(Angle::TwoPI);
    const float length = NextFloat(minLength, maxLength);
    return Vector2D::FromPolarRadian(length, angle);
}

}
