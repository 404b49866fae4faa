#include "core/ParkMessage.h"
#include "engine/base/Files.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/draw/Camera.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/sound/SoundSource.h"
#include "feedback/effects/EffectComponents.h"
#include "feedback/effects/EffectManager.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/effects/PlacedEffects.h"
#include "feedback/effects/ScrollingMessageStateProvider.h"
#include "feedback/effects/ScrollingMessages.h"
#include "feedback/sound/AudioSources.h"
#include "feedback/sound/SoundEmitter.h"
#include "feedback/sound/Sounds.h"
#include "model/park/ParkSwitchedMessage.h"
#include "resources/GameObjectPool.h"
#include "support/Program.h"
#include "ui/LoadingScreenMessages.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

namespace feedback {
namespace {

using Texts = std::vector<std::string>;

// The scene that shows all effects, with its real services but without its own tour.
struct Effects : testing::Test {
    Effects()
    {
        Program.Frames(1);
        Scene.FindChild("Sample")->Components().front()->StopAllRoutines();
        Scene.FindChild("UI/Left")->Destroy();
        Scene.FindChild("UI/Right")->Destroy();
        Wait(3);
    }

    void Wait(double seconds) { Program.Frames(static_cast<int>(seconds * 20 + 0.5), 0.05); }

    Texts Sounding() const
    {
        Texts names;
        for (const SimpleAudioSource* source : Scene.GetAllBelow<SimpleAudioSource>()) {
            if (source->IsPlaying())
                names.push_back(source->ClipName());
        }
        return names;
    }

    Texts TextsBelow(std::string_view path) const
    {
        Texts texts;
        for (const engine::Label* label : Scene.FindChild(path)->GetAllBelow<engine::Label>())
            texts.push_back(label->Text());
        return texts;
    }

    test::Program Program;
    engine::Object& Scene = Program.Runtime.LoadScene(*engine::Prefab::Load("scenes/effects"), "Sample");
    engine::Object& Overlay = *Scene.FindChild("Overlay");
    core::IMessageBus& Bus = *core::EnsuredService<core::IMessageBus>().Service();
    core::EnsuredService<ISoundManager> Sound;
    core::EnsuredService<IMusicManager> Music;
};

TEST_F(Effects, AreAllowedOnceTheGroundsStand)
{
    const core::Service<core::IMessageBus> bus =
        core::ServiceLocator::Instance()->GetService<core::IMessageBus>();
    std::vector<bool> told;
    const auto token =
        bus->Subscribe<ToggleEffectsMessage>([&](auto& message) { told.push_back(message.EnableEffects); });
    bus->Publish(ui::ShowLoadingScreenMessage{this});
    bus->Publish(core::ParkMessage{this});
    bus->Publish(core::ParkMessage{this});
    EXPECT_EQ(told.back(), true);
    EXPECT_TRUE(EffectManager::Instance()->Visible());
    EXPECT_LE(told.size(), 2U);
}

TEST_F(Effects, RewardsFlyAndCallBackOnce)
{
    const struct {
        int amount;
        const char* prefab;
        Drop drop;
        size_t objects;
        Texts texts;
    } cases[] = {
        {3, "DroppedResourceEffect", Drop::No, 3, {}},
        {4, "XPSparcleEffect", Drop::Yes, 4, {}},
        {5, "DroppedResourceEffect", Drop::No, 1, {"5"}},
        {0, "DroppedResourceEffect", Drop::No, 0, {}},
        {-20, "DroppedResourceEffect", Drop::No, 0, {}},
        {2, "NoSuchEffect", Drop::No, 0, {}},
    };
    const glm::vec3 target(4, 3, 0);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.amount);
        int done = 0;
        const auto arrived = [&] {
            ++done;
            for (const auto& flown : Overlay.Children())
                EXPECT_LT(glm::distance(flown->Transform().Position(), target), 0.01f);
        };
        EffectsHelper::PlayMove(Bus, "icon_key", c.amount, kScreenMiddle, target, arrived, c.prefab, c.drop);
        EXPECT_TRUE(Overlay.Children().empty());
        Program.Frames(1);
        EXPECT_EQ(Overlay.Children().size(), c.objects);
        EXPECT_EQ(TextsBelow("Overlay"), c.texts);
        EXPECT_EQ(done, c.objects == 0 ? 1 : 0);
        Wait(3);
        EXPECT_EQ(done, 1);
        EXPECT_TRUE(Overlay.Children().empty());
    }
    EXPECT_EQ(Program.Log.TakeErrors().size(), 2U) << "one for each piece of the unknown effect";
}

TEST_F(Effects, AnUnknownSoundIsToldOnceAndHoldsUpNoOther)
{
    for (const char* name : {"no_such_sound", "no_such_sound", Sounds::WINNER})
        Sounds::PlaySound(name);
    Program.Frames(3);
    EXPECT_EQ(Sounding(), Texts{Sounds::WINNER});
    EXPECT_EQ(Program.Log.TakeErrors().size(), 1U);
}

TEST_F(Effects, NobodyWaitsForEver)
{
    int done = 0;
    const auto count = [&] { ++done; };
    EffectsHelper::PlayDropProduct(Bus, {}, EffectsHelper::Store::Parts, kScreenMiddle, Drop::No, count);
    EXPECT_EQ(done, 1) << "without the main screen";

    EffectsHelper::PlayMove(Bus, "icon_key", 1, {}, {1, 1, 0}, count);
    Program.Frames(2);
    Overlay.DestroyChildren();
    Wait(2);
    EXPECT_EQ(done, 2) << "destroyed on its way";

    const auto early = EffectsHelper::PlayParticles(Bus, "RewardEffect", {});
    early->SetOnDoneCallback(count);
    early->Remove();
    EffectsHelper::PlayParticles(Bus, "RewardEffect", {})->SetOnDoneCallback(count);
    Wait(4);
    EXPECT_EQ(done, 3) << "particles that were removed before their start stay silent";

    EffectsHelper::PlayMove(Bus, "icon_key", 1, {}, {1, 1, 0}, count);
    Program.Frames(2);
    Scene.Destroy();
    Program.Frames(1);
    EXPECT_EQ(done, 3) << "the scene took the callback's owner along";
}

TEST_F(Effects, AHundredAtOnceLeaveNothingBehind)
{
    const Texts flying{"DroppedResourceEffect", "XPSparcleEffect", "CollectGlows", "MoveHandEffect"};
    const Texts bursting{"RewardEffect", "OpenBoosterEffect", "LevelUp3DEffect", "PinBurstEffect_Blue"};
    for (const std::string& path : engine::content::List("Prefabs/Effects"))
        engine::Prefab::Load(path.substr(0, path.rfind('.'))); // Templates stay, and count as alive too.
    const size_t before = engine::HandleBase::All().size();
    int done = 0;
    for (size_t i = 0; i < 50; ++i) {
        EffectsHelper::PlayMove(
            Bus, "icon_key", 9, {}, {1, 1, 0}, [&] { ++done; }, flying[i % 4], Drop::Yes);
        EffectsHelper::PlayParticles(Bus, bursting[i % 4], {})->SetOnDoneCallback([&] { ++done; });
    }
    Program.Frames(45, 0.1);
    EXPECT_EQ(done, 100);
    EXPECT_EQ(engine::HandleBase::All().size(), before);
}

TEST_F(Effects, TextsOverOneCellTakeTurns)
{
    const auto show = [&](const char* text, int x) {
        Bus.Publish(ShowScrollingMessageMessage{this, text, world::Cell::GetCell(x, 12, 0)});
    };
    for (const char* text : {"a", "b", "b", "c"})
        show(text, 0);
    show("beside", 1);
    Wait(0.1);
    EXPECT_EQ(TextsBelow("UI/ScrollingTexts"), (Texts{"a", "beside"}));
    engine::Object& first = *Scene.FindChild("UI/ScrollingTexts")->Children().front();
    const float height = first.Transform().Position().y;
    Wait(0.6);
    EXPECT_EQ(TextsBelow("UI/ScrollingTexts"), (Texts{"a", "beside", "b"}));
    EXPECT_GT(first.Transform().Position().y, height);
    EXPECT_EQ(first.Get<engine::Group>()->Alpha(), 1);

    Bus.Publish(ChangeScrollingTextsVisibilityMessage{this, false});
    Wait(1.2);
    EXPECT_EQ(TextsBelow("UI/ScrollingTexts"), (Texts{"a", "beside", "b", "c"}));
    for (const engine::Group* text : first.Parent()->GetAllBelow<engine::Group>())
        EXPECT_EQ(text->Alpha(), 0);
    Wait(2.5);
    EXPECT_EQ(TextsBelow("UI/ScrollingTexts"), Texts{});
}

TEST_F(Effects, EachPlacedEffectStandsByItsOwnRuleAndCallsBackOnce)
{
    using engine::MakeRef;
    const glm::vec3 place(2, 0, 9), bone(1, 1.5f, 8);
    const struct {
        engine::Ref<AbstractPlacedEffect> effect;
        const char* name;
        glm::vec3 position;
    } cases[] = {
        {MakeRef<CompleteItemEffect>(place), "CompleteItemEffect", place},
        {MakeRef<EntityPlacementEffect>(place, 6.f, "EntityPlacementEffect"), "EntityPlacementEffect",
            {2, 0.25f, 9}},
        {MakeRef<HarvestVisualEffect>(place, bone, "HarvestEffect_grass", "mower"), "HarvestEffect_grass",
            {2.5f, 0, 8.5f}},
        {MakeRef<HarvestVisualEffect>(place, bone, "HarvestEffect_water", "can"), "HarvestEffect_water",
            bone},
        {MakeRef<AnimatedEffect>(place, "BouncingBallEffect"), "BouncingBallEffect", place},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        int done = 0;
        c.effect->SetOnDoneCallback([&] { ++done; });
        Bus.Publish(EffectMessage{this, c.effect});
        Program.Frames(2);
        const engine::Handle object = Program.Runtime.FindObject(c.name);
        EXPECT_EQ(object->Transform().Position(), c.position);
        if (c.name == std::string("EntityPlacementEffect")) {
            const engine::ParticleSystem& dust = *object->Get<engine::ParticleSystem>();
            EXPECT_EQ(std::pair(dust.Radius, dust.Size.x), std::pair(3.f, 4.5f));
        }
        EXPECT_EQ(done, 0);
        Wait(2);
        EXPECT_EQ(done, 1);
        EXPECT_FALSE(object);
    }
}

TEST_F(Effects, AHarvestTurnsItsWorkerAndAMissingOrRemovedOneCallsBackToo)
{
    engine::Object& worker = Program.Add("Worker");
    int done = 0;
    for (const char* const name : {"CompleteItemEffect", "NoSuchEffect"}) {
        HarvestVisualEffect effect({5, 0, 0}, {0, 1, 0}, name, "rake", &worker);
        effect.SetOnDoneCallback([&] { ++done; });
        effect.Start();
        effect.Remove();
    }
    EXPECT_EQ(worker.Children().size(), 1U);
    EXPECT_NEAR(worker.Transform().Forward().x, 1, 1e-4);
    Wait(2);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(Program.Log.TakeErrors().size(), 1U);
    EXPECT_THROW(
        core::EnsuredService<resources::IGameObjectPool>()->DestroyPrefabPool("NoSuchEffect"), engine::Error);
}

TEST_F(Effects, ATextFollowsItsStateEndsInItsColourAndCanBeKilled)
{
    struct Moving final : IScrollingMessageStateProvider {
        std::string Words = "one";
        glm::vec3 Place{0, 0, 12};

        std::string Text() const override { return Words; }
        world::Cell Cell() const override { return world::Cell::GetCell(0, 12, 0); }
        glm::vec3 WorldPosition() const override { return Place; }
    };
    const auto shown = engine::MakeRef<Moving>(), waiting = engine::MakeRef<Moving>();
    waiting->Words = "never";
    for (const auto& state : {shown, waiting}) {
        ShowScrollingMessageMessage message{this, "", {}};
        message.EndColor = engine::Colour{1, 0, 0, 1};
        message.State = state;
        Bus.Publish(message);
    }
    Wait(0.1);
    const engine::Handle text = Scene.FindChild("UI/ScrollingTexts")->Children().front().get();
    const float x = text->Transform().Position().x;
    waiting->Kill();
    shown->Words = "two";
    shown->Place.x += 2;
    Wait(2.8);
    EXPECT_EQ(TextsBelow("UI/ScrollingTexts"), Texts{"two"});
    EXPECT_GT(text->Transform().Position().x, x + 1);
    EXPECT_LT(text->GetBelow<engine::Label>()->Colour().G, 0.05f);
    EXPECT_EQ(text->Get<engine::Group>()->Alpha(), 1);

    Bus.Publish(park::ParkSwitchedMessage{this, false});
    Program.Frames(1, 0.001);
    EXPECT_EQ(text->Get<engine::Group>()->Alpha(), 0);
    shown->Kill();
    Program.Frames(1, 0.001);
    EXPECT_FALSE(text);
}

TEST_F(Effects, TheHelpersOfTheSceneDoTheirWork)
{
    engine::Object &extras = *Scene.FindChild("Extras"), &camera = *Scene.FindChild("Stadium/Camera");
    EXPECT_TRUE(Scene.FindChild("UI/Tools")->IsActive());
    const engine::ParticleSystem& fountain = *extras.FindChild("Fountain")->Get<engine::ParticleSystem>();
    EXPECT_TRUE(fountain.IsPlaying());
    for (const float turn : {180.f, 0.f}) {
        camera.Transform().SetLocalAngles({0, turn, 0});
        Program.Frames(1);
        EXPECT_EQ(fountain.IsPlaying(), turn == 0);
    }

    extras.Send("PlayParticleSystem");
    EXPECT_TRUE(extras.FindChild("Puff")->Get<engine::ParticleSystem>()->IsPlaying());
    camera.Send("ApplyNow");
    EXPECT_EQ(camera.Get<engine::Camera>()->FieldOfView, 50);
    const engine::Image& delivered = *Program.Runtime.FindObject("Delivered")->Get<engine::Image>();
    const engine::Ref<engine::Sprite> before = delivered.Sprite();
    Scene.FindChild("Sample")->Send("LoadPicture");
    Scene.FindChild("Sample")->Send("CountDown");
    extras.Send("SetTimeScale", 0.25f);
    Program.Frames(2);
    EXPECT_NE(delivered.Sprite(), before);
    EXPECT_EQ(TextsBelow("UI/ScrollingTexts"), Texts{"3"});
    EXPECT_EQ(Program.Runtime.Time().Scale, 0.25f);
}

TEST_F(Effects, ACollectionTakesTurnsAndIsHeardFromItsPlace)
{
    engine::Object& practice = *Scene.FindChild("Extras/Practice");
    practice.SetActive(true);
    EXPECT_EQ(practice.Get<SoundEmitter>()->NextInterval(), 100);
    engine::SoundSource& source = *practice.Get<engine::SoundSource>();
    Texts clips;
    for (bool wasPlaying = false; clips.size() < 8; Program.Frames(1)) {
        if (!std::exchange(wasPlaying, source.IsPlaying()) && wasPlaying)
            clips.push_back(source.Clip->Name);
        ASSERT_LT(Program.Runtime.Time().SinceStart, 60);
    }
    EXPECT_EQ(std::ranges::adjacent_find(clips), clips.end());

    source.Loop = true;
    source.Pitch = 1;
    source.Play();
    const engine::Transform& ears = Scene.FindChild("Stadium/Camera")->Transform();
    const auto heardAt = [&](const glm::vec3& place) {
        practice.Transform().SetPosition(ears.PointToWorld(place));
        Program.Frames(1);
        return source.Heard();
    };
    const float near = heardAt({0, 0, 5}).Gain;
    const engine::SoundDevice::Tone fleeing = heardAt({-32.5f, 0, 0}), resting = heardAt({-32.5f, 0, 0});
    EXPECT_NEAR(resting.Gain, near / 2, 1e-3);
    EXPECT_NEAR(resting.Pan, -1, 1e-3);
    EXPECT_LT(fleeing.Pitch, 1);
    EXPECT_EQ(resting.Pitch, 1);
    EXPECT_EQ(heardAt({0, 0, 70}).Gain, 0);
}

TEST_F(Effects, ACollectionNeverPlaysAClipWithoutAChance)
{
    const engine::Object& practice = Program.Add(
        "Practice + SoundSource + AudioCollectionSource entries=[{clip=pin_click chance=0}, {clip=count}]");
    const engine::SoundSource& source = *practice.Get<engine::SoundSource>();
    int heard = 0;
    for (int frame = 0; frame < 100; ++frame, Program.Frames(1)) {
        if (!source.IsPlaying())
            continue;
        ASSERT_EQ(source.Clip->Name, "count");
        ++heard;
    }
    EXPECT_GT(heard, 0);
}

TEST_F(Effects, SoundsTakeIdleSourcesAndABusyOneDropsItsRequest)
{
    Sounds::PlaySound(Sounds::WINNER);
    Program.Frames(1);
    const engine::Handle<IAudioSource> busy = Scene.FindChild("Sound/Voices/Voice1")->Get<IAudioSource>();
    Sound->PlaySound(Sounds::GLOW, {.Source = busy});
    Sounds::PlaySound(Sounds::UNLOCK);
    Program.Frames(1);
    EXPECT_EQ(Sounding(), Texts{Sounds::WINNER});
    Program.Frames(1);
    EXPECT_EQ(Sounding(), (Texts{Sounds::WINNER, Sounds::UNLOCK}));

    Sound->StopSound(Sounds::UNLOCK, busy); // It plays another one.
    Sound->StopSound(Sounds::WINNER);
    Sound->PlaySound(Sounds::GLOW, {.MaxDelay = 0.01f});
    Program.Frames(1);
    EXPECT_EQ(Sounding(), Texts{Sounds::UNLOCK});
}

TEST_F(Effects, MusicFadesOverToTheLastWish)
{
    const FadingAudioSource& source = *Scene.FindChild("Sound/Music")->Get<FadingAudioSource>();
    EXPECT_EQ(Music->SetSoundLoop("lr_matchmarking_loop", 1), "");
    Wait(1.2);
    EXPECT_EQ(source.Volume(), 1);
    EXPECT_EQ(Music->SetSoundLoop(Sounds::WINNER, 1), "lr_matchmarking_loop");
    Wait(0.5);
    EXPECT_NEAR(source.Volume(), 0.5f, 0.11f);
    Music->SetSoundLoop(Sounds::GLOW, 1);
    Wait(0.3);
    EXPECT_EQ(Sounding(), Texts{"lr_matchmarking_loop"});
    Wait(5);
    EXPECT_EQ(Sounding(), Texts{Sounds::GLOW});
    EXPECT_EQ(source.Volume(), 1);
}

TEST_F(Effects, MusicMayPlayOnceOrMoreSoftlyAndGoesOnAfterAStop)
{
    Music->SetSoundLoop(Sounds::GLOW, 1, false);
    Program.Frames(3);
    EXPECT_EQ(Sounding(), Texts{Sounds::GLOW});
    Wait(4);
    EXPECT_EQ(Sounding(), Texts{});

    FadingAudioSource& source = *Scene.FindChild("Sound/Music")->Get<FadingAudioSource>();
    source.Fade(engine::SoundClip::Load("lr_matchmarking_loop"), 0.3f, true);
    Wait(2);
    EXPECT_EQ(source.Volume(), 0.3f);
    source.Stop();
    EXPECT_EQ(Sounding(), Texts{});
    source.Play();
    EXPECT_EQ(Sounding(), Texts{"lr_matchmarking_loop"});
}

// Each pattern finds the name of a sound or an effect in the lines that contain its hint.
TEST(EffectNames, AllThatCodeAndDataUseAreInTheContent)
{
    const struct {
        const char* hint;
        std::regex pattern;
        bool isSound;
    } uses[] = {
        {"Sound", std::regex(R"re((?:PlaySound\(|SoundLoop\(|[sS]ound = )"([^"]+)")re"), true},
        {"Sound=", std::regex(R"re(Sound=(\w+))re"), true},
        {"_loop", std::regex(R"re("(\w+_loop)")re"), true},
        {"Glows", std::regex(R"re("(\w+Glows)")re"), false},
        {"Effect", std::regex(R"re("(\w+Effect(?:_\w+)?)"(?!, ?[&{]|,$))re"), false},
    };
    const std::regex anyName(R"re("(\w+)")re");
    std::set<std::string> sounds, effects;
    const std::filesystem::path root = engine::content::Folder().parent_path();
    for (const char* folder : {"game", "content/Prefabs", "content/styles"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(root / folder)) {
            const bool isTable = file.path().filename() == "Sounds.h";
            std::ifstream text(file.path());
            for (std::string line; file.is_regular_file() && std::getline(text, line);) {
                const auto collect = [&](const std::regex& pattern, std::set<std::string>& names) {
                    for (std::sregex_iterator found(line.begin(), line.end(), pattern), end; found != end;
                         ++found)
                        names.insert((*found)[1]);
                };
                if (isTable)
                    collect(anyName, sounds);
                for (const auto& use : uses) {
                    if (line.find(use.hint) != std::string::npos)
                        collect(use.pattern, use.isSound ? sounds : effects);
                }
            }
        }
    }
    const std::string dialogues =
        engine::ReadFile(root / "data/templates/dialogues.getDialogues.json").value();
    const std::regex speaker(R"re("speaker": "(\w+)")re");
    for (std::sregex_iterator found(dialogues.begin(), dialogues.end(), speaker), end; found != end; ++found)
        sounds.insert(found->str(1) + "_hi");
    EXPECT_GT(sounds.size(), 40U);
    for (const std::string& sound : sounds)
        EXPECT_TRUE(engine::SoundClip::Exists(sound)) << sound;
    for (const std::string& effect : effects)
        EXPECT_TRUE(engine::Prefab::Exists("Prefabs/Effects/" + effect) || engine::Table::Find(effect))
            << effect;
}

}
}
