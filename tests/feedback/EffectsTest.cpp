#include "engine/base/Files.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Label.h"
#include "engine/sound/SoundSource.h"
#include "feedback/effects/EffectComponents.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/effects/ScrollingMessages.h"
#include "feedback/sound/AudioSources.h"
#include "feedback/sound/Sounds.h"
#include "support/Program.h"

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
