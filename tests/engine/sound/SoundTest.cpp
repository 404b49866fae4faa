#include "engine/base/Files.h"
#include "engine/scene/Runtime.h"
#include "engine/sound/SoundSource.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

namespace engine {
namespace {

// A second of silence.
Ref<SoundClip> Second()
{
    const Ref<SoundClip> clip = MakeRef<SoundClip>();
    clip->Name = "second";
    clip->Rate = 100;
    clip->Samples.resize(100);
    return clip;
}

class Sound : public testing::Test {
protected:
    void Pass(double seconds)
    {
        Time.Advance(seconds);
        Program.Step();
    }

    ManualClock Time;
    ClockScope Scope{Time};
    Runtime Program{Time};
    Object& Speaker = Program.Root().AddChild("Speaker");
    SoundSource& Source = Speaker.AddComponent<SoundSource>();
};

// Starts its neighbour while both are being shown, before that had its turn.
class Starter : public Component {
public:
    void Enabled() override { GetObject().Get<SoundSource>()->Play(); }
    static const Table kTable;
};
const Table Starter::kTable = Describe<Starter, Component>("SoundTestStarter");

}

TEST_F(Sound, WithoutADeviceAClipEndsWhenItsTimeIsOver)
{
    Source.Play();
    EXPECT_FALSE(Source.IsPlaying()) << "there is no clip yet";

    Source.Clip = Asset<SoundClip>(Second());
    Source.Play();
    Pass(0.75);
    EXPECT_TRUE(Source.IsPlaying());
    EXPECT_DOUBLE_EQ(Source.Time(), 0.75);
    Pass(0.25);
    EXPECT_FALSE(Source.IsPlaying());
    EXPECT_EQ(Source.Time(), 0);
}

TEST_F(Sound, ChangesWhilePlayingKeepThePlaceInTheClip)
{
    Source.Clip = Asset<SoundClip>(Second());
    Source.Loop = true;
    Source.Play();
    Pass(3.5);
    EXPECT_DOUBLE_EQ(Source.Time(), 0.5);

    Source.Pitch = 0.5f;
    Pass(0);
    Pass(0.5);
    EXPECT_DOUBLE_EQ(Source.Time(), 0.75);

    Source.Loop = false; // the round that has begun is the last
    Pass(0);
    Pass(0.25);
    EXPECT_TRUE(Source.IsPlaying());
    Pass(0.25);
    EXPECT_FALSE(Source.IsPlaying());
}

TEST_F(Sound, PlaysOnlyWhileItsObjectIsShown)
{
    Source.Clip = Asset<SoundClip>(Second());
    Source.Play();
    Speaker.SetActive(false);
    EXPECT_FALSE(Source.IsPlaying());
    Source.Play();
    EXPECT_FALSE(Source.IsPlaying());
    Speaker.SetActive(true);
    EXPECT_FALSE(Source.IsPlaying());

    Object& jukebox = Program.Root().AddChild("Jukebox");
    jukebox.SetActive(false);
    jukebox.AddComponent<Starter>();
    SoundSource& source = jukebox.AddComponent<SoundSource>();
    source.Clip = Source.Clip;
    jukebox.SetActive(true);
    EXPECT_TRUE(source.IsPlaying());
}

TEST_F(Sound, MixerMultipliesAGroupWithThoseAboveIt)
{
    SoundMixer mixer;
    mixer.Set("MasterVolume", -20);
    mixer.Set("MusicVolume", -20);
    EXPECT_FLOAT_EQ(mixer.Get("MusicVolume"), -20);
    EXPECT_NEAR(mixer.Gain(SoundGroup::Music), 0.01, 1e-6);
    EXPECT_NEAR(mixer.Gain(SoundGroup::SFX), 0.1, 1e-6);
    mixer.Set("SFXVolume", -80);
    EXPECT_EQ(mixer.Gain(SoundGroup::Ambience), 0);
    EXPECT_THROW(mixer.Set("TeaVolume", 0), ArgumentError);
    EXPECT_THROW(mixer.TransitionTo("Tea", 1), ArgumentError);
}

TEST_F(Sound, SnapshotsBlendAlsoWhenAskedForInEveryStep)
{
    SoundMixer mixer;
    const float before = mixer.Gain(SoundGroup::Ambience);
    float last = before;
    for (int step = 0; step < 10; ++step) {
        mixer.TransitionTo("Maximum", 0.5f);
        Time.Advance(0.05);
        EXPECT_GT(mixer.Gain(SoundGroup::Ambience), last);
        last = mixer.Gain(SoundGroup::Ambience);
    }
    EXPECT_NEAR(last, 1, 1e-3);

    mixer.TransitionTo("Standard", 0.5f);
    Time.Advance(0.25);
    const float halfWay = mixer.Gain(SoundGroup::Ambience);
    mixer.TransitionTo("Maximum", 0.5f); // turned round on the way: no jump
    EXPECT_NEAR(mixer.Gain(SoundGroup::Ambience), halfWay, 1e-5);
}

// The real back end, with a device that swallows what it is given.
TEST_F(Sound, ADeviceTakesVoicesThatHaveEndedForGranted)
{
    setenv("ALSOFT_DRIVERS", "null", 1);
    SoundDevice device;
    Source.Clip = Asset<SoundClip>("button");
    Source.Play();
    Source.Volume = 0.5f;
    Pass(0.01);
    for (int i = 0; i < 1000; ++i) // more than a device has voices
        device.Play(Source.Clip.Get(), 0, {});
    Pass(5);
    EXPECT_FALSE(Source.IsPlaying());
    Source.Stop();
    Source.Play();
    EXPECT_TRUE(Source.IsPlaying());
    Source.SetTime(0.05);
    EXPECT_DOUBLE_EQ(Source.Time(), 0.05);
}

TEST(SoundClip, EverySoundOfTheGameIsSoundAndNotTooLoud)
{
    const std::vector<std::string> files = content::List("sounds", ".ogg");
    EXPECT_GT(files.size(), 50u);
    for (const std::string& file : files) {
        SCOPED_TRACE(file);
        const Ref<SoundClip> clip = SoundClip::FromOgg(*content::Read(file), file);
        EXPECT_GT(clip->Length(), 0.04);
        EXPECT_LT(clip->Length(), 30);
        const auto [low, high] = std::ranges::minmax(clip->Samples);
        EXPECT_TRUE(low > -30000 && high < 30000) << low << " to " << high;
    }
    EXPECT_FALSE(SoundClip::Load("no such sound"));
    EXPECT_THROW(SoundClip::FromOgg("OggS but no more", "broken"), Error);
}

}
