#pragma once

#include "geometry/Vector2D.h"

namespace geometry::Angle {

inline constexpr float HalfPI = 1.5707964f;
inline constexpr float PI = 3.1415927f;
inline constexpr float TwoPI = 6.2831855f;
inline constexpr float Deg2Rad = 0.017453292f;
inline constexpr float Rad2Deg = 57.29578f;

inline float RadToDeg(float radians) { return radians * Rad2Deg; }
inline float DegToRad(float degrees) { return degrees * Deg2Rad; }

float NormalizeRad(float angle); // into half a turn to either side of 0
float NormalizeDeg(float angle);
float NormalizeRad2(float angle); // into one turn from 0 on
float NormalizeDeg2(float angle);

// Both bounds are outside, and min must be below max.
bool IsEnclosedRad(float angle, float min, float max);

float PolarAngleRadian(Vector2D a);
float PolarAngleDegree(Vector2D a);

// The signed angle that turns b onto a. Only the radian form answers 0 for a zero vector.
float ConeAngleRadian(Vector2D a, Vector2D b);
float ConeAngleDegree(Vector2D a, Vector2D b);

}
