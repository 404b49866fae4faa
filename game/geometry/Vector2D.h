#pragma once

#include <string>

namespace geometry {

// A direction or place on the plane, y pointing down.
struct Vector2D {
    float X = 0;
    float Y = 0;

    static const Vector2D Zero, Half, One, Up, Left, Right, Down;
    static const Vector2D Void; // stands for a missing vector; unequal even to itself
    static constexpr float EPSILON_SQR = 1e-6f;

    static Vector2D FromPolarRadian(float length, float angle);
    static Vector2D FromInterpolation(Vector2D from, Vector2D to, float ratio);

    bool IsVoid() const { return X != X || Y != Y; }
    bool IsZero() const { return X == 0 && Y == 0; }
    bool IsNonZero() const { return X != 0 || Y != 0; }
    bool IsAlmostZero() const { return LengthSquared() < EPSILON_SQR; }

    float Length() const;
    float LengthSquared() const { return X * X + Y * Y; }
    void SetLength(float value) { *this = Sized(value); }
    void SetLengthSquared(float value);
    Vector2D DominantAxis() const;

    // The getters answer the angle plus half a turn, 0 to a whole turn; the setters take the angle itself.
    float PolarAngleRadian() const;
    float PolarAngleDegree() const;
    void SetPolarAngleRadian(float angle) { *this = FromPolarRadian(Length(), angle); }
    void SetPolarAngleDegree(float angle);

    // A scale of 1 mirrors, one of 0 takes the part along the normal away. The normal is taken as it is.
    Vector2D Reflected(Vector2D normal) const;
    Vector2D Reflected(Vector2D normal, float scale) const;
    Vector2D ProjectedOn(Vector2D direction) const;
    Vector2D Inverted() const { return {-X, -Y}; }
    Vector2D OrthogonalizedClockwise() const { return {-Y, X}; }
    Vector2D OrthogonalizedCounterClockwise() const { return {Y, -X}; }
    Vector2D Normalized() const; // NaN for a zero vector
    Vector2D SafeNormalized() const; // zero for a zero vector
    Vector2D Sized(float newSize) const;
    Vector2D Clamped(float range) const;
    Vector2D Floored() const;
    Vector2D Rounded() const; // halves to the even neighbour
    Vector2D RotatedRadian(float angle) const;
    Vector2D RotatedDegree(float degrees) const;

    void Reflect(Vector2D normal) { *this = Reflected(normal); }
    void Reflect(Vector2D normal, float scale) { *this = Reflected(normal, scale); }
    void Invert() { *this = Inverted(); }
    void OrthogonalizeClockwise() { *this = OrthogonalizedClockwise(); }
    void OrthogonalizeCounterClockwise() { *this = OrthogonalizedCounterClockwise(); }
    void Normalize() { *this = Normalized(); }
    void SafeNormalize() { *this = SafeNormalized(); }
    void Floor() { *this = Floored(); }
    void Round() { *this = Rounded(); }
    void RotateRadian(float angle) { *this = RotatedRadian(angle); }
    void RotateDegree(float degrees) { *this = RotatedDegree(degrees); }

    float Dot(Vector2D b) const { return X * b.X + Y * b.Y; }
    float Cross(Vector2D b) const { return X * b.Y - Y * b.X; }
    float Distance(Vector2D b) const;
    float DistanceSquared(Vector2D b) const;

    bool operator==(const Vector2D&) const = default;
    int CompareTo(Vector2D other) const; // by length; NaN below every number
    int GetHashCode() const;
    std::string ToString() const;
};

inline constexpr Vector2D Vector2D::Zero{0, 0};
inline constexpr Vector2D Vector2D::Half{0.5f, 0.5f};
inline constexpr Vector2D Vector2D::One{1, 1};
inline constexpr Vector2D Vector2D::Up{0, -1};
inline constexpr Vector2D Vector2D::Left{-1, 0};
inline constexpr Vector2D Vector2D::Right{1, 0};
inline constexpr Vector2D Vector2D::Down{0, 1};
inline constexpr Vector2D Vector2D::Void{__builtin_nanf(""), __builtin_nanf("")};

inline Vector2D operator-(Vector2D a) { return a.Inverted(); }
inline Vector2D operator+(Vector2D a, Vector2D b) { return {a.X + b.X, a.Y + b.Y}; }
inline Vector2D operator-(Vector2D a, Vector2D b) { return {a.X - b.X, a.Y - b.Y}; }
inline Vector2D operator*(Vector2D a, Vector2D b) { return {a.X * b.X, a.Y * b.Y}; }
inline Vector2D operator*(Vector2D a, float s) { return {a.X * s, a.Y * s}; }
inline Vector2D operator*(float s, Vector2D a) { return a * s; }
inline Vector2D operator/(Vector2D a, Vector2D b) { return {a.X / b.X, a.Y / b.Y}; }
inline Vector2D operator/(Vector2D a, float s) { return {a.X / s, a.Y / s}; }
inline Vector2D operator/(float s, Vector2D a) { return {s / a.X, s / a.Y}; }

// Order is by length, equality by components: of two unequal vectors both a <= b and b <= a can hold.
inline bool operator<(Vector2D a, Vector2D b) { return a.CompareTo(b) < 0; }
inline bool operator>(Vector2D a, Vector2D b) { return a.CompareTo(b) > 0; }
inline bool operator<=(Vector2D a, Vector2D b) { return a.CompareTo(b) <= 0; }
inline bool operator>=(Vector2D a, Vector2D b) { return a.CompareTo(b) >= 0; }

// A whole-numbered point; sums, products and quotients of points are vectors.
struct Point2D {
    int X = 0;
    int Y = 0;

    bool operator==(const Point2D&) const = default;
    operator Vector2D() const { return {static_cast<float>(X), static_cast<float>(Y)}; }
    int Hash() const { return X ^ (Y << 16); }
};

inline Vector2D operator-(Point2D a) { return Point2D{-a.X, -a.Y}; }
inline Vector2D operator+(Point2D a, Point2D b) { return Point2D{a.X + b.X, a.Y + b.Y}; }
inline Vector2D operator-(Point2D a, Point2D b) { return Point2D{a.X - b.X, a.Y - b.Y}; }
inline Vector2D operator*(Point2D a, Point2D b) { return Point2D{a.X * b.X, a.Y * b.Y}; }
inline Vector2D operator*(Point2D a, float s) { return Vector2D(a) * s; }
inline Vector2D operator/(Point2D a, float s) { return Vector2D(a) / s; }
Vector2D operator/(Point2D a, Point2D b); // truncated toward zero

}
