#include "engine/draw/ParticleSystem.h"

#include "support/Program.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(ParticleSystem, TakesThoseBelowWithIt)
{
    test::Program program;
    Object& effect =
        program.Add("Effect\n"
                    "    + ParticleSystem PlaysAtOnce=false Burst=5 Rate=0 Duration=0.1 Life=0.5\n"
                    "    Sparks + ParticleSystem PlaysAtOnce=false Rate=100 Duration=60 Life=0.5\n");
    ParticleSystem& burst = *effect.Get<ParticleSystem>();
    const ParticleSystem& sparks = *effect.FindChild("Sparks")->Get<ParticleSystem>();
    program.Frames(10);
    EXPECT_FALSE(burst.IsAlive() || sparks.IsAlive());

    burst.Play();
    program.Frames(10); // 0.2 s
    EXPECT_TRUE(!burst.IsPlaying() && burst.IsAlive() && sparks.IsPlaying());
    program.Frames(30);
    EXPECT_TRUE(!burst.IsAlive() && sparks.IsAlive());

    burst.Pause();
    program.Frames(100);
    EXPECT_TRUE(!sparks.IsPlaying() && sparks.IsAlive()); // they hang in the air
    burst.Stop();
    program.Frames(10);
    EXPECT_TRUE(sparks.IsAlive()); // the last ones fly on
    program.Frames(30);
    EXPECT_FALSE(sparks.IsAlive());

    burst.Play();
    program.Frames(5);
    burst.Stop();
    burst.Clear();
    EXPECT_FALSE(burst.IsAlive() || sparks.IsAlive());
}

}
}
