/*
 * Checks the fixed-point numbers, their maths, rotations and random draws against exact raw values
 * or the standard library. Expected results are compared as raw integers where the outcome must be
 * the same bit for bit, and within a small tolerance where a function only approximates.
 */
#include "engine/physics/FixedRandom.h"
#include "engine/physics/FixedVector.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace engine {
namespace {

// The tolerance of the maths tests, 2 to the power of -24, is 256 raw steps, as a raw step is 2 to
// the power of -32.
constexpr double kFine = 1.0 / (1 << 24);
constexpr Fixed kMost = Fixed::FromRaw(std::numeric_limits<int64_t>::max());
constexpr Fixed kLeast = Fixed::FromRaw(std::numeric_limits<int64_t>::min());

}

TEST(Fixed, StopsAtItsEndsAndNeverTraps)
{
    // Results that do not fit stop at the nearer end, just below 2147483648 or at -2147483648. For
    // example 100000 * 100000 is 10000000000 and gives kMost. Division by zero goes to the end
    // with the sign of the number divided, and what has no answer gives 0.
    const struct {
        const char* name;
        Fixed result, expected;
    } cases[] = {
        {"sum", kMost + 1, kMost},
        {"negative sum", kLeast + -1, kLeast},
        {"difference", kLeast - 1, kLeast},
        {"difference from the least", 1 - kLeast, kMost},
        {"negated least", -kLeast, kMost},
        {"product", Fixed(100000) * 100000, kMost},
        {"negative product", Fixed(100000) * -100000, kLeast},
        {"quotient", kLeast / -1, kMost},
        {"by zero", Fixed(3) / 0, kMost},
        {"negative by zero", Fixed(-3) / 0, kLeast},
        {"zero by zero", Fixed(0) / 0, 0},
        {"large whole number", Fixed(int64_t{1} << 40), kMost},
        {"large float", Fixed(1e300), kMost},
        {"infinity", Fixed(-std::numeric_limits<double>::infinity()), kLeast},
        {"not a number", Fixed(std::nan("")), 0},
        {"root of less than nothing", Sqrt(-1), 0},
        {"arc cosine beyond 1", Acos(2), 0},
        {"length of zero", Normalized(FixedVector2()).X, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.result.Raw, c.expected.Raw) << c.name;
}

TEST(Fixed, CutsOffWhatIsTooFine)
{
    // 0.1 * 2^32 is 429496729.6; the rest is cut off towards zero for both signs. The loss stays
    // in later sums: five tenths are 2147483645, three short of a half. Floor, however, goes down.
    EXPECT_EQ(Fixed(0.1).Raw, 429496729);
    EXPECT_EQ(Fixed(-0.1).Raw, -429496729);
    EXPECT_EQ(Fixed(0.1f).Raw, 429496736);
    EXPECT_EQ((Fixed::Tenth * 5).Raw, 2147483645);
    EXPECT_EQ(Fixed(-2.25).Floor(), -3);
}

TEST(Fixed, MathsIsRightOverTheWholeRange)
{
    for (double x = -400000; x < 400000; x += 123.456) {
        // The angle is read back from the Fixed, so that cutting off the input does not count as
        // an error of the function.
        const double angle = static_cast<double>(Fixed(x));
        ASSERT_NEAR(static_cast<double>(Sin(Fixed(x))), std::sin(angle), kFine) << x;
        ASSERT_NEAR(static_cast<double>(Cos(Fixed(x))), std::cos(angle), kFine) << x;
    }
    // The range stops short of a quarter turn, about 1.5708, where the tangent has no bound. It is
    // steep near there, hence the wider tolerance.
    for (double x = -1.5; x <= 1.5; x += 0.001)
        ASSERT_NEAR(static_cast<double>(Tan(Fixed(x))), std::tan(static_cast<double>(Fixed(x))), kFine * 8)
            << x;
    for (double x = -1; x <= 1; x += 0.0001)
        ASSERT_NEAR(static_cast<double>(Acos(Fixed(x))), std::acos(static_cast<double>(Fixed(x))), kFine)
            << x;
    for (const double size : {0.00001, 0.1, 7.0, 2e9})
        for (double turn = -3.14; turn < 3.14; turn += 0.01) {
            const Fixed x(size * std::cos(turn)), y(size * std::sin(turn));
            const double exact = std::atan2(static_cast<double>(y), static_cast<double>(x));
            ASSERT_NEAR(static_cast<double>(Atan2(y, x)), exact, kFine) << size << " " << turn;
            // AngleBetween gives degrees without a sign, so it is turned into radians and compared
            // with the absolute angle.
            ASSERT_NEAR(static_cast<double>(AngleBetween({1, 0}, {x, y})) * std::numbers::pi / 180,
                std::abs(exact), kFine);
            ASSERT_NEAR(static_cast<double>(Length(FixedVector2{x, y})) / size, 1, 0.0001);
        }
}

TEST(Fixed, RootIsTheLargestWhoseSquareFits)
{
    using Wide = unsigned __int128;
    FixedRandom random(5);
    for (int i = 0; i < 100000; ++i) {
        Wide value = 0;
        for (int part = 0; part < 4; ++part)
            value = value << 32 | static_cast<uint64_t>(random.Value().Raw);
        // Shifting by 0 to 127 tries numbers of every size and not just those near the top.
        value >>= i % 128;
        const Wide root = SquareRoot(value);
        ASSERT_LE(root * root, value);
        // If root + 1 is 2^64, its square would wrap round to 0, so that case is accepted before
        // multiplying.
        ASSERT_TRUE((root + 1) >> 64 || (root + 1) * (root + 1) > value);
    }
    const Wide largest = std::numeric_limits<uint64_t>::max();
    EXPECT_EQ(SquareRoot(~Wide()), largest);
    EXPECT_EQ(SquareRoot(largest * largest), largest);
    EXPECT_EQ(SquareRoot(largest * largest - 1), largest - 1);
}

TEST(FixedRotation, FacesUpAtZeroAndTurnsClockwise)
{
    const struct {
        Fixed degrees;
        FixedVector2 forward;
        Fixed fromUp;
    } cases[] = {{0, {0, 1}, 0}, {90, {1, 0}, 90}, {180, {0, -1}, 180}, {-90, {-1, 0}, 90}, {450, {1, 0}, 90},
        {-3600, {0, 1}, 0}};
    for (const auto& c : cases) {
        EXPECT_EQ(FixedRotation::FromDegrees(c.degrees).Forward(), c.forward)
            << static_cast<double>(c.degrees);
        // The factor 3 shows that the length of a vector does not matter to the angle.
        EXPECT_EQ(AngleBetween({0, 1}, c.forward * 3), c.fromUp) << static_cast<double>(c.degrees);
    }
}

TEST(FixedRandom, SameSeedSameNumbersOneDrawACall)
{
    FixedRandom random(42), other(43);
    FixedRandom same(42);
    int counts[10] = {}, differences = 0;
    Fixed lowest = 1, highest = 0;
    for (int i = 0; i < 100000; ++i) {
        const Fixed value = random.Value();
        EXPECT_EQ(value, same.Value());
        differences += value != other.Value();
        lowest = std::min(lowest, value);
        highest = std::max(highest, value);
        // The upper end is left out, as counts has no place for a 10. A whole or a fixed range
        // takes one draw like Value does, which keeps the two generators in step.
        ++counts[same.Range(0, 10)];
        random.Range(Fixed(0), 1);
    }
    EXPECT_LT(lowest, Fixed(0.001));
    EXPECT_GT(highest, Fixed(0.999));
    EXPECT_GT(differences, 99990);
    for (const int count : counts)
        EXPECT_NEAR(count, 10000, 500);
    EXPECT_EQ(random.Draws(), 200000u);
    // A range with a single possible answer still uses up a draw, hence 200002 below.
    EXPECT_EQ(random.Range(7, 7), 7);
    EXPECT_EQ(random.Range(0, 1), 0);
    EXPECT_EQ(random.Draws(), 200002u);
}

}
