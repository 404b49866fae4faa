/*
 * Pins the number sources and the filters built on running state to values that can be recomputed
 * by hand. The generator tests follow one seed through the kinds of draw and then look at the
 * state words Z and W. Rnd is checked by what many draws have in common, while ContinuousFloat and
 * the Functor filters are fed step by step, since each result depends on the ones before.
 */
#include "engine/base/Clock.h"
#include "geometry/ContinuousFloat.h"
#include "geometry/Functor.h"
#include "geometry/RandomGenerator.h"
#include "geometry/Rnd.h"

#include <gtest/gtest.h>

#include <set>

namespace geometry {

TEST(RandomGenerator, ASeedFixesEveryKindOfDraw)
{
    // The seed 1 gives 2423556384 first.
    const auto seeded = [] { return RandomGenerator(1); };
    // The draws reduce that first number: modulo INT_MAX it is 276072737, modulo 1000 it is 384,
    // and modulo 100 it is 84, which counted from -50 gives 34.
    EXPECT_EQ(seeded().Next(), 276072737);
    EXPECT_EQ(seeded().Next(1000), 384);
    EXPECT_EQ(seeded().Next(-1000), 384);
    EXPECT_EQ(seeded().Next(-50, 50), 34);
    EXPECT_EQ(seeded().PickOne(std::vector{5, 6, 7, 8, 9}), 9);
    // 2423556384 / 2^31 = 1.128556, and NextFloat() scales this to 10 + 10 * 1.128556. NextBool()
    // is true if the draw lies below its argument.
    EXPECT_NEAR(seeded().NextDouble(), 1.128556, 1e-6);
    EXPECT_NEAR(seeded().NextFloat(10, 20), 21.28556, 1e-5);
    EXPECT_FALSE(seeded().NextBool(1.12));
    EXPECT_TRUE(seeded().NextBool(1.13));

    RandomGenerator random = seeded(), copy(99);
    random.Next();
    EXPECT_EQ(random.Z, 36969u);
    EXPECT_EQ(random.W, 756000u);
    copy.Reseed(random.Z, random.W);
    const double second = copy.NextDouble();
    // The low 16 bits are multiplied and the high ones added. 756000 is 11 * 65536 + 35104, hence
    // the 35104 and the 11 in W.
    EXPECT_EQ(copy.Z, 36969u * 36969);
    EXPECT_EQ(copy.W, 18000u * 35104 + 11);
    // The first draw sets the angle, of which the whole turn falls away, and the second sets the
    // length.
    const Vector2D vector = seeded().NextVector(2, 5);
    EXPECT_NEAR(vector.Length(), 2 + 3 * second, 1e-5);
    EXPECT_NEAR(std::atan2(vector.Y, vector.X), 0.128556 * 2 * M_PI, 1e-5);

    engine::ManualClock clock;
    const engine::ClockScope scope(clock);
    clock.Advance(7.25);
    // Without a seed the clock supplies one: 7.25 leaves 250, the thousandths past the whole 7.
    EXPECT_EQ(RandomGenerator().Z, 250u);
    EXPECT_EQ(RandomGenerator(-1).Z, UINT32_MAX);
}

TEST(RandomGenerator, RefusesEmptyRangesWithoutADraw)
{
    RandomGenerator random(1);
    EXPECT_THROW(random.Next(0), engine::ArgumentError);
    EXPECT_THROW(random.Next(4, 4), engine::ArgumentError);
    EXPECT_THROW(random.PickOne(std::array<int, 0>()), engine::ArgumentError);
    // An empty vector gives a default value, whereas an empty array throws. Z is unchanged after
    // all of these calls.
    EXPECT_EQ(random.PickOne(std::vector<int>()), 0);
    EXPECT_EQ(random.Z, 1u);
}

TEST(Rnd, DrawsEveryElementAndLengthsUpToTheSum)
{
    core::CosmeticRandom().seed(1);
    std::set<int> drawn, lengths;
    Vector2D sum;
    for (int i = 0; i < 1000; ++i) {
        drawn.insert(Rnd::Draw(std::set{3, 5, 8}));
        const Vector2D vector = Rnd::V2D(2, 3);
        // The second argument is added to the first, so the lengths run from 2 up to 5 and not to
        // 3.
        lengths.insert(static_cast<int>(vector.Length()));
        sum = sum + vector;
    }
    EXPECT_EQ(drawn, (std::set{3, 5, 8}));
    EXPECT_EQ(lengths, (std::set{2, 3, 4}));
    EXPECT_LT(sum.Length(), 500);
    EXPECT_EQ(Rnd::Draw(std::vector<const char*>()), nullptr);
}

TEST(ContinuousFloat, MovesAtItsRateWithinItsBounds)
{
    ContinuousFloat free, bounded(0, 5, 0, 8);
    for (const auto& [freely, within] : {std::pair{5, 5}, {10, 8}, {10, 8}}) {
        free.Change(10, 1);
        bounded.Change(10, 1);
        EXPECT_EQ(free.Value(), freely);
        EXPECT_EQ(bounded.Value(), within);
    }
    // A third argument replaces the rate of 5 for this call: 10 - 3 * 0.5 = 8.5.
    free.Change(-10, 0.5f, 3);
    EXPECT_EQ(free.Value(), 8.5f);
    // Set() ignores the bounds, and the refused NaN leaves the value as it was.
    bounded.Set(20);
    EXPECT_THROW(bounded.Change(NAN, 1), engine::ArgumentError);
    EXPECT_EQ(bounded.Value(), 20);
}

TEST(Functor, FiltersGiveTheSequencesWorkedOutByHand)
{
    using namespace Functor;
    const struct {
        Filter filter;
        std::vector<float> fed, returned;
    } cases[] = {
        {Identity(), {3, -1}, {3, -1}},
        {SimpleExponentialSmoothing(0.25f), {4, 4}, {1, 1.75f}},
        {DoubleExponentialSmoothing(0.5f, 0.25f, 2), {10, 10, 10}, {6, 8.5f, 9.9375f}},
        {DoubleExponentialSmoothingUnitBounded(0.25f, 0.5f), {-1, -1}, {-0.25f, -0.5078125f}},
        {DoubleExponentialSmoothingUnitGaussBounded(0.25f, 0.5f), {1, 1}, {0.25f, 0.490234375f}},
        {SimpleMovingAverage(3, 0), {3, 3, 3, 6}, {1, 2, 3, 4}},
        {SimpleMovingAverage(2, 8), {0, 2}, {4, 1}},
        {Towards(1, 0), {5, 5, 2.5f, -9}, {1, 2, 2.5f, 1.5f}},
    };
    for (const auto& c : cases) {
        std::vector<float> returned;
        std::ranges::transform(c.fed, std::back_inserter(returned), c.filter);
        EXPECT_EQ(returned, c.returned) << &c - cases;
    }
    EXPECT_THROW(SimpleMovingAverage(0, 0), engine::ArgumentError);
}

}
