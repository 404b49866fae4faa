/*
 * Does the match's arithmetic on whole numbers alone, so that no floating-point rounding enters a
 * sum, product, quotient or comparison. Each operator works on Raw and clamps instead of wrapping:
 * sums and differences through the overflow builtins, products and quotients through 128 bits and
 * Saturate. Doubles come in by an explicit conversion, through FromScaled.
 */
#pragma once

#include <algorithm>
#include <compare>
#include <concepts>
#include <cstdint>
#include <limits>

namespace engine {

// A number of the match: 64 bits, 32 of them fraction, the same on every machine. What leaves the range stops
// at its end, and so does a division by zero.
struct Fixed {
    int64_t Raw = 0;

    constexpr Fixed() = default;

    // Implicit, so that whole numbers can stand beside a Fixed, as in value < 0. From 2147483648
    // up they stop at the highest number.
    template <std::integral T>
    constexpr Fixed(T value)
        : Raw(Saturate(static_cast<__int128>(value) * kOne))
    {
    }

    // What is finer than a fixed-point number is cut off.
    constexpr explicit Fixed(double value)
        : Raw(FromScaled(value * kOne))
    {
    }

    static constexpr Fixed FromRaw(int64_t raw)
    {
        Fixed result;
        result.Raw = raw;
        return result;
    }

    constexpr explicit operator double() const { return static_cast<double>(Raw) / kOne; }
    constexpr explicit operator float() const { return static_cast<float>(static_cast<double>(*this)); }

    // Towards minus infinity.
    constexpr int64_t Floor() const { return Raw >> 32; }

    friend constexpr auto operator<=>(const Fixed&, const Fixed&) = default;

    friend constexpr Fixed operator+(Fixed a, Fixed b)
    {
        int64_t sum = 0;
        // A sum overflows only when both numbers have the same sign, so the sign of either tells
        // which end was passed.
        return FromRaw(__builtin_add_overflow(a.Raw, b.Raw, &sum) ? End(a.Raw) : sum);
    }

    friend constexpr Fixed operator-(Fixed a, Fixed b)
    {
        int64_t difference = 0;
        // A difference overflows only when the signs differ, so it ends on the side away from b.
        // The complement gives that side for every b, where negating the lowest number would
        // itself overflow.
        return FromRaw(__builtin_sub_overflow(a.Raw, b.Raw, &difference) ? End(~b.Raw) : difference);
    }

    friend constexpr Fixed operator*(Fixed a, Fixed b)
    {
        // The product has 64 fraction bits and the shift drops 32 of them, rounding down: the
        // smallest step times -0.5 gives minus the smallest step, not 0.
        return FromRaw(Saturate(static_cast<__int128>(a.Raw) * b.Raw >> 32));
    }

    friend constexpr Fixed operator/(Fixed a, Fixed b)
    {
        if (b.Raw == 0)
            return FromRaw(a.Raw == 0 ? 0 : End(a.Raw));
        // Scaling up first keeps the fraction: 1 / 3 gives the raw value 1431655765. The quotient
        // is cut towards zero, unlike a product.
        return FromRaw(Saturate(static_cast<__int128>(a.Raw) * kOne / b.Raw));
    }

    constexpr Fixed operator-() const { return Fixed() - *this; }
    constexpr Fixed& operator+=(Fixed other) { return *this = *this + other; }
    constexpr Fixed& operator-=(Fixed other) { return *this = *this - other; }
    constexpr Fixed& operator*=(Fixed other) { return *this = *this * other; }
    constexpr Fixed& operator/=(Fixed other) { return *this = *this / other; }

    static const Fixed Tenth, Hundredth, HundredThousandth;
    static const Fixed Pi, DegreesToRadians, RadiansToDegrees;

private:
    static constexpr int64_t kOne = int64_t{1} << 32;

    static constexpr int64_t End(int64_t sign)
    {
        return sign < 0 ? std::numeric_limits<int64_t>::min() : std::numeric_limits<int64_t>::max();
    }

    static constexpr int64_t Saturate(__int128 value)
    {
        const auto narrow = static_cast<int64_t>(value);
        return narrow == value ? narrow : End(value < 0 ? -1 : 1);
    }

    static constexpr int64_t FromScaled(double scaled)
    {
        constexpr double kEnd = 9223372036854775808.0;
        // The upper test is strict because 2^63 no longer fits, while -2^63 does.
        if (scaled >= -kEnd && scaled < kEnd)
            return static_cast<int64_t>(scaled);
        // NaN differs from itself and becomes 0; infinities go to the ends.
        return scaled == scaled ? End(scaled < 0 ? -1 : 1) : 0;
    }
};

// Defined after the struct, which is incomplete inside its own body. The rest is cut off: a tenth
// would be 429496729.6, so ten of them fall just short of 1.
inline constexpr Fixed Fixed::Tenth = FromRaw(429496729);
inline constexpr Fixed Fixed::Hundredth = FromRaw(42949672);
inline constexpr Fixed Fixed::HundredThousandth = FromRaw(42949);
inline constexpr Fixed Fixed::Pi = FromRaw(13493037704);
inline constexpr Fixed Fixed::DegreesToRadians = FromRaw(74961320);
inline constexpr Fixed Fixed::RadiansToDegrees = FromRaw(246083499207);

constexpr Fixed Abs(Fixed value) { return value < 0 ? -value : value; }
constexpr int Sign(Fixed value) { return (value > 0) - (value < 0); }

// Angles are in radians.
Fixed Sin(Fixed angle);
Fixed Cos(Fixed angle);
Fixed Tan(Fixed angle);
Fixed Atan2(Fixed y, Fixed x);
Fixed Acos(Fixed cosine); // beyond -1 and 1: as at the end

Fixed Sqrt(Fixed value); // 0 for what has none

// The whole part of the root.
uint64_t SquareRoot(unsigned __int128 value);

}
