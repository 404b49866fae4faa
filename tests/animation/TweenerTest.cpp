/*
 * Checks the easing curves against a table of values and then every function of the enumeration
 * for its behaviour at the ends. A curve takes the time, the start, the change and the duration,
 * in that order. The table holds shares of the whole change, which the test scales to a movement
 * from 10 to 110.
 */
#include "animation/Tweener.h"

#include <gtest/gtest.h>

#include <cmath>

namespace animation {

TEST(Tweener, CurvesPassTheirEndsAndMiddles)
{
    const struct {
        Ease curve;
        double quarter, middle, threeQuarters; // of a movement from 0 to 1
    } cases[] = {
        {Tweener::Linear, 0.25, 0.5, 0.75},
        {Tweener::ExpoEaseOut, 0.823223, 0.96875, 0.994476},
        {Tweener::ExpoEaseIn, 0.005524, 0.03125, 0.176777},
        {Tweener::ExpoEaseInOut, 0.015625, 0.5, 0.984375},
        {Tweener::CircEaseOut, 0.661438, 0.866025, 0.968246},
        {Tweener::CircEaseIn, 0.031754, 0.133975, 0.338562},
        {Tweener::QuadEaseOut, 0.4375, 0.75, 0.9375},
        {Tweener::QuadEaseIn, 0.0625, 0.25, 0.5625},
        {Tweener::QuadEaseInOut, 0.125, 0.5, 0.875},
        {Tweener::QuadEaseOutIn, 0.375, 0.5, 0.625},
        {Tweener::SineEaseOut, 0.382683, 0.707107, 0.923880},
        {Tweener::SineEaseInOut, 0.146447, 0.5, 0.853553},
        {Tweener::CubicEaseInOut, 0.0625, 0.5, 0.9375},
        {Tweener::QuartEaseIn, 0.003906, 0.0625, 0.316406},
        {Tweener::QuintEaseOut, 0.762695, 0.96875, 0.999023},
        {Tweener::ElasticEaseOut, 0.911612, 1.015625, 1.005524},
        {Tweener::ElasticEaseIn, -0.005524, -0.015625, 0.088388},
        {Tweener::ElasticEaseInOut, 0.011969, 0.5, 0.988031},
        {Tweener::BounceEaseOut, 0.472656, 0.765625, 0.972656},
        {Tweener::BounceEaseIn, 0.027344, 0.234375, 0.527344},
        {Tweener::BounceEaseInOut, 0.117188, 0.5, 0.882812},
        {Tweener::BackEaseOut, 0.817410, 1.087698, 1.064137},
        {Tweener::BackEaseIn, -0.064137, -0.087698, 0.182590},
        {Tweener::BackEaseInOut, -0.099682, 0.5, 1.099682},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        // A time of 0.5 out of 2 is the first quarter. For QuadEaseIn that is 0.0625, so 16.25 is
        // expected. Back and elastic curves may leave the range: -0.064137 gives about 3.59.
        EXPECT_NEAR(c.curve(0.5, 10, 100, 2), 10 + 100 * c.quarter, 1e-4);
        EXPECT_NEAR(c.curve(1, 10, 100, 2), 10 + 100 * c.middle, 1e-4);
        EXPECT_NEAR(c.curve(1.5, 10, 100, 2), 10 + 100 * c.threeQuarters, 1e-4);
    }

    for (const TweenerFunction function : engine::AllOf<TweenerFunction>()) {
        const std::string name = engine::NameOf(function);
        SCOPED_TRACE(name);
        const Ease curve = Tweener::GetTweener(function);
        // An exponential curve starts at 2 to the power of -10, not at 0, so the start may be off
        // by 1/1024 of the change. The end has no such allowance.
        EXPECT_NEAR(curve(0, 10, -4, 3), 10, 4.0 / 1024);
        EXPECT_NEAR(curve(3, 10, -4, 3), 6, 1e-12);
        EXPECT_EQ(curve(0, 10, -4, 0), 6) << "no time: at its end at once";
        if (name.ends_with("OutIn")) {
            // Two halves that meet must do so midway: 10 - 4 / 2 = 8.
            EXPECT_NEAR(curve(1.5, 10, -4, 3), 8, 4.0 / 1024);
        }
    }
    // The number behind a function must stay the same, and numbers outside the enumeration fall
    // back to the linear curve.
    EXPECT_EQ(Tweener::GetTweener(TweenerFunction(37)), Tweener::BackEaseOut);
    EXPECT_EQ(Tweener::GetTweener(TweenerFunction(41)), Tweener::Linear);
    EXPECT_EQ(Tweener::GetTweener(TweenerFunction(-1)), Tweener::Linear);
}

}
