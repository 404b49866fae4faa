#include "engine/input/Input.h"
#include "feedback/sound/AudioSources.h"
#include "feedback/sound/Sounds.h"
#include "match/Game.h"
#include "match_flow/GameManager.h"
#include "support/Visitor.h"

namespace feedback {
namespace {

using Names = std::vector<std::string>;

struct MusicJourney : testing::Test, test::Visitor {
    // Returns the music and the ambience that are heard once all fading is over.
    Names Loops()
    {
        Game.Frames(20, 0.25);
        Names names;
        for (const FadingAudioSource* source : Game.Runtime.Root().GetAllBelow<FadingAudioSource>()) {
            if (source->IsPlaying())
                names.push_back(source->ClipName());
        }
        return names;
    }

    void ExpectSilenceWhileMinimised()
    {
        const auto sounds = Game.Get<ISoundManager>();
        engine::WindowNotices::Current().Minimised(true);
        EXPECT_EQ(sounds->MasterVolume(), -80);
        engine::WindowNotices::Current().Minimised(false);
        EXPECT_EQ(sounds->MasterVolume(), 0);
    }
};

TEST_F(MusicJourney, TheMenusGoOnWhereTheyWereLeftAndAMinimisedGameIsSilent)
{
    const auto& music =
        *Game.Runtime.Root().GetAllBelow<FadingAudioSource>().front()->GetObject().Get<engine::SoundSource>();
    Loops();
    Loops();
    const double left = music.Time();
    ClickWhenShown("Packs");
    EXPECT_EQ(Loops(), Names{"lr_booster_loop"});
    Hand.Press(engine::Key::Back);
    EXPECT_EQ(Loops(), Names{"lr_menu_loop"});
    EXPECT_GT(music.Time(), left);

    ExpectSilenceWhileMinimised();
}

TEST_F(MusicJourney, EachPlaceHasItsSoundAndTheMenuGetsItsOwnBack)
{
    EXPECT_EQ(Loops(), Names{"lr_menu_loop"});
    ClickWhenShown("Packs");
    EXPECT_EQ(Loops(), Names{"lr_booster_loop"});
    Hand.Press(engine::Key::Back);
    EXPECT_EQ(Loops(), Names{"lr_menu_loop"});

    ClickWhenShown("Training");
    const auto games = Game.Get<match_flow::IGameManager>();
    WaitUntil([&] { return games->GetCurrentGame() && games->GetCurrentGame()->TurnActive(); });
    EXPECT_EQ(Loops(), Names{SoundList::BG_STADIUM_AMBIENCE});
    ExpectSilenceWhileMinimised();
    PlayMatch();
    ClickWhenShown("Continue");
    WaitFor("MainWindow");
    EXPECT_EQ(Loops(), Names{"lr_menu_loop"});
}

}
}
