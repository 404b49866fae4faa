#pragma once

#include "engine/base/Errors.h"
#include "geometry/Vector2D.h"

#include <algorithm>
#include <cmath>
#include <concepts>
#include <ranges>
#include <type_traits>

// Interpolation and clamping, named after the functions of shader languages. The last argument decides
// whether a number is computed as float or as double.
namespace geometry::CgMath {

template <class T>
using As = std::type_identity_t<T>;

// NaN when either is NaN, unlike std::min and std::max.
template <std::floating_point T>
T Min(As<T> a, T b)
{
    return a < b || a != a ? a : b;
}

template <std::floating_point T>
T Max(As<T> a, T b)
{
    return a > b || a != a ? a : b;
}

template <std::floating_point T>
int Sign(T v)
{
    if (v != v)
        throw engine::ArgumentError("NaN has no sign");
    return static_cast<int>(v > 0) - static_cast<int>(v < 0);
}

template <std::floating_point T>
T Clamp(As<T> x, As<T> min, T max)
{
    return Max(min, Min(max, x));
}

template <std::floating_point T>
T Frac(T v)
{
    return v - std::floor(v);
}

template <std::floating_point T>
T Saturate(T v)
{
    return Max(0, Min(1, v));
}

template <std::floating_point T>
T SaturateSigned(T v)
{
    return Max(-1, Min(1, v));
}

// Wraps the value into the range, its end excluded.
template <std::floating_point T>
T Normalize(T value, As<T> range_min, As<T> range_max)
{
    const T offset = value - range_min;
    const T range = range_max - range_min;
    return (offset + range_min) - range * std::floor(offset / range);
}

template <std::floating_point T>
T Lerp(As<T> from, As<T> to, T weight)
{
    return (to - from) * weight + from;
}

template <std::floating_point T>
T Smerp(As<T> from, As<T> to, T t)
{
    return (to - from) * (t * t * (t * -2 + 3)) + from;
}

template <std::floating_point T>
T Towards(As<T> from, As<T> to, T max)
{
    return max <= 0 ? from : from + Sign(to - from) * Min(std::abs(to - from), max);
}

template <std::floating_point T>
T Step(As<T> edge, T v)
{
    return v >= edge ? 1 : 0;
}

template <std::floating_point T>
T Linstep(As<T> edge0, As<T> edge1, T v)
{
    return Saturate((v - edge0) / (edge1 - edge0));
}

template <std::floating_point T>
T Smoothstep(As<T> edge0, As<T> edge1, T v)
{
    const T t = Linstep(edge0, edge1, v);
    return t * t * (t * -2 + 3);
}

// The share of a trapezoid's area left of v: it rises up to edge1, is flat up to edge2 and falls up to edge3.
template <std::floating_point T>
T LinstepInOut(As<T> edge0, As<T> edge1, As<T> edge2, As<T> edge3, T v)
{
    const T a1 = Max(0, Min(edge1 - edge0, v - edge0));
    const T a2 = Max(0, Min(edge2 - edge1, v - edge1));
    const T a3 = Max(0, Min(edge3 - edge2, v - edge2));
    const T area = (edge2 - edge1) * 2 + ((edge1 - edge0) + (edge3 - edge2));
    T result = (2 / area) * a2;
    if (a1 > 0)
        result = a1 * a1 / ((edge1 - edge0) * area) + result;
    if (a3 > 0)
        result = (2 / area) * a3 - a3 * a3 / ((edge3 - edge2) * area) + result;
    return result;
}

// The neighbouring float toward minus and plus infinity.
float NextSmaller(float value);
float NextGreater(float value);

template <std::ranges::forward_range Values>
auto Max(const Values& values)
{
    if (std::ranges::empty(values))
        throw engine::ArgumentError("no elements");
    return *std::ranges::max_element(values);
}

template <std::ranges::forward_range Values>
auto Min(const Values& values)
{
    if (std::ranges::empty(values))
        throw engine::ArgumentError("no elements");
    return *std::ranges::min_element(values);
}

template <std::ranges::forward_range Values>
float Average(const Values& values)
{
    if (std::ranges::empty(values))
        throw engine::ArgumentError("no elements");
    double sum = 0;
    for (const float value : values)
        sum += value;
    return static_cast<float>(sum / static_cast<double>(std::ranges::distance(values)));
}

// The sign that all values share, else 0.
template <std::ranges::forward_range Values>
int Sign(const Values& values)
{
    if (std::ranges::empty(values))
        throw engine::OutOfRange("no elements");
    const int first = Sign(double(*std::ranges::begin(values)));
    return std::ranges::all_of(values, [&](double v) { return Sign(v) == first; }) ? first : 0;
}

// Of vectors, by component unless said otherwise.
Vector2D Abs(Vector2D v);
Vector2D Min(Vector2D a, Vector2D b); // the shorter; b when both are as long
Vector2D Max(Vector2D a, Vector2D b); // the longer; b when both are as long
Vector2D Sign(Vector2D v);
Vector2D Round(Vector2D v);
Vector2D Floor(Vector2D v);
Vector2D Ceil(Vector2D v);
Vector2D Trunc(Vector2D v);
Vector2D Clamp(Vector2D x, Vector2D a, Vector2D b);
Vector2D Frac(Vector2D v);
Vector2D Saturate(Vector2D v);
Vector2D SaturateSigned(Vector2D v);
Vector2D Towards(Vector2D from, Vector2D to, float maxDistance); // a step of at most maxDistance
Vector2D Lerp(Vector2D from, Vector2D to, float weight);
Vector2D LerpDirection(Vector2D from, Vector2D to, float weight); // turns toward to and keeps the length
Vector2D Smerp(Vector2D from, Vector2D to, float t);
Vector2D Step(Vector2D edge, Vector2D v);
Vector2D Smoothstep(Vector2D edge0, Vector2D edge1, Vector2D v);
Vector2D Linstep(Vector2D edge0, Vector2D edge1, Vector2D v);

}
