#include "club/PlayerManager.h"
#include "club/TeamManager.h"
#include "core/Localization.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/canvas/Rect.h"
#include "feedback/hints/HintMessages.h"
#include "guidance/Listener.h"
#include "guidance/cutscenes/CutsceneManager.h"
#include "guidance/tips/TipManager.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match_flow/GameManager.h"
#include "match_flow/MatchByHand.h"
#include "match_flow/Pupil.h"
#include "match_flow/tutorial/TutorialPositions.h"
#include "model/app/GetUserResponse.h"
#include "model/app/Settings.h"
#include "model/boosters/BoosterChanges.h"
#include "model/match_flow/VOGameTemplate.h"
#include "net/BatchManager.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "ui/Navigator.h"
#include "ui/UIManager.h"

#include <cstdlib>
#include <random>

namespace match_flow {
namespace {

using engine::Key;
using test::MatchByHand;
using namespace TutorialPositions;

class Newcomer : public test::Listener {
public:
    explicit Newcomer(server::Beginning beginning = server::Beginning::New)
        : Listener(test::LocalGame::Run::Normal, beginning)
    {
    }

    core::Service<IGameManager> Games() const { return Game.Get<IGameManager>(); }
    match::BasePlayerDataProvider& Own(size_t number) const
    {
        return *Pupil.Lesson()->GetEntitesForTeam(Pupil.Lesson()->UserTeam())[number];
    }
    std::string PlanOf(size_t number) const { return MatchByHand::PlanOf(Own(number)); }

    static glm::vec2 Pixels(FixedVector2 place, float height = 0)
    {
        return MatchByHand::Pixels(match::ToVector2(place), height);
    }
    static glm::vec2 PinAbove(FixedVector2 place) { return Pixels(place + FixedVector2{PlayerPinOffset, 0}); }

    void Run(size_t number, FixedVector2 pointer)
    {
        Pupil.Drag(Pixels(Own(number).Position(), 1.2f), Pixels(pointer));
        Wait(0.6);
    }

    void SkipIntroduction()
    {
        Pupil.WaitForLesson();
        Hand.Press(Key::Return);
        Hand.Press(Key::Space);
    }

    // Answers everything with Return until nothing has come for a while.
    void GoThroughAll()
    {
        int quiet = 0;
        WaitUntil([&] {
            Game.Frames(2, 0.1);
            const bool asks =
                Popup() || Line() != "" || Game.Get<guidance::ICutsceneManager>()->IsCutscenePlaying();
            if (asks)
                Hand.Press(Key::Return);
            quiet = asks || !Game.Get<ui::IUIManager>()->IsIdle() ? 0 : quiet + 1;
            return quiet > 2;
        });
    }

    void LeaveLesson()
    {
        Pupil.WaitForLesson();
        Hand.Press(Key::Back);
        Answer("tutorial_leave_popup_title", 0);
    }

    // Nothing that waits reaches the server any more, so the end of this object is a kill.
    void CutTheLine() { Game.Get<net::IBatchManager>()->LazyBatch().Hold(); }

    // The first button says yes.
    void Answer(const char* titleKey, int button)
    {
        WaitUntil([this] { return Popup(); });
        EXPECT_EQ(Popup()->GetData()->Title, core::Loca::Get(titleKey));
        Wait(0.5);
        Look(titleKey);
        Visitor::Answer(button);
    }

    void OpenWelcomePack()
    {
        Click("Offers/Body/Window/Packs/#0/Open");
        WaitFor("BoosterGameWindow");
        WaitUntil([this] {
            const int turned = boosters::CountRevealed(*boosters::FindOpenBooster(Game.Club()));
            if (At("Announcement").IsActive() || !At("Overview").IsActive())
                Hand.Press(Key::Return);
            else
                Click(turned < 3 ? "Table/Cards/#" + std::to_string(turned) : "Overview/Footer/Take", 0.3);
            if (Popup())
                Click("Body/Panel/Buttons/#0");
            return !boosters::FindOpenBooster(Game.Club());
        });
    }

    // Returns the ids of the hands that are switched on.
    std::string Hands() const
    {
        std::vector<std::string> ids{"packs", "team", "lineup", "play", "duel"};
        std::erase_if(ids, [this](auto& id) {
            return !Game.Get<guidance::ITutorialHandActivityProvider>()->IsHandActive(id);
        });
        return engine::Join(ids, " ");
    }

    // Presses where the one hand of the window points.
    void FollowHand(const std::string& picture)
    {
        Wait(0.6);
        Look(picture);
        const engine::Rect& hand = engine::Rect::Of(*engine::Handle(Find("Hand")));
        Pupil.Tap(hand.ToScreen(hand.Pivot()));
        Wait(0.6);
    }

    test::Pupil Pupil{*this};
};

TEST(Tutorial, WhoCopiesTheHandsScoresWithAFingerAndGoesOnToHisFirstMatch)
{
    Newcomer player;
    player.Hand.UseFinger();
    player.Pupil.WaitForLesson();
    player.Wait(1); // The ball's pin has popped in, and from now on only wobbles.
    engine::Object& pin = player.Pupil.InUI("UI_Ingame/Pins/High").GetBelow<park_view::Pin>()->GetObject();
    player.WaitUntil([&] { return pin.Transform().LocalScale().x > 1.05f; });
    EXPECT_TRUE(park_view::ModelOf(*player.Own(2).Owner())->IsActive());
    EXPECT_FALSE(park_view::ModelOf(*player.Own(3).Owner())->IsActive());
    player.Pupil.TakeLesson();
    EXPECT_EQ(player.Games()->GetCurrentGame()->GameTemplate()->Id, "training_first_match");
    EXPECT_EQ(player.Window(), "MatchmakingWindow");
    EXPECT_FALSE(player.Popup());
    EXPECT_FALSE(std::filesystem::exists(engine::DataFolder() / "last_match.json"));
    EXPECT_FALSE(player.Game.Club().User->TutorialFinished);
}

TEST(Tutorial, OnlyTheLessonsPlanIsAcceptedAndNoRefusalIsSilent)
{
    Newcomer player;
    const std::vector<std::string> asked = player.Game.Popups;
    int refusals = 0;
    player.Hear<feedback::AnimateHintMessage>([&](auto&) { ++refusals; });
    player.Games()->StartTutorial();
    player.Hand.Press(Key::Back); // It does nothing while the lesson is being prepared.
    EXPECT_EQ(player.Game.Popups, asked);
    player.SkipIntroduction();
    const auto lesson = player.Pupil.Lesson();
    for (const char* const control : {"Score/Turns", "Buttons/Surrender", "GoArea/Clock", "GoArea/Aim"})
        EXPECT_FALSE(player.Pupil.InUI(std::string("Match/") + control).IsActive()) << control;
    const auto hasButtons = [](const match::BasePlayerDataProvider& footballer) {
        const auto menu = footballer.Owner()->GetModule<park_view::IContextMenuButtonProvider>();
        return !menu->GetButtonConfig().empty();
    };
    EXPECT_TRUE(hasButtons(player.Own(0)));
    EXPECT_FALSE(hasButtons(player.Own(1)));

    // The demonstration has just begun where he stands, and does not swallow the drag. The circle is
    // another's.
    player.Wait(0.1);
    ASSERT_TRUE(player.Pupil.DemonstratingHand());
    player.Run(2, CirclePosition_1_1 + FixedVector2{2, 0});
    EXPECT_EQ(player.PlanOf(2), "run");
    EXPECT_FALSE(hasButtons(*player.Own(2).GetGhost()));
    EXPECT_TRUE(lesson->CanPlayerMove(player.Own(2)));
    player.Run(1, CirclePosition_1_1 + FixedVector2{-2, 1});
    EXPECT_EQ(player.PlanOf(2), "") << "His ghost was in the way.";
    EXPECT_FALSE(lesson->CanPlayerMove(player.Own(1)));
    player.Run(2, CirclePosition_1_2);
    EXPECT_EQ(player.Pupil.Advice(), core::Loca::Get("tutorial_advisor_text_2_1"));

    player.Hand.Press(Key::Return);
    EXPECT_TRUE(lesson->TurnActive());
    EXPECT_EQ(refusals, 1);
    player.Pupil.Drag(player.PinAbove(CirclePosition_1_1), player.Pixels({32, 54}));
    EXPECT_EQ(player.PlanOf(1), "run");
    EXPECT_EQ(refusals, 2);
    player.Wait(0.6);
    player.Pupil.Tap(player.PinAbove(CirclePosition_1_1));
    EXPECT_EQ(player.Pupil.Advice(), core::Loca::Get("tutorial_pass_pin_clicked"));

    // A tap takes a run back, and the hand shows it again at once. Asked for once, it shows it only once.
    player.Pupil.Tap(player.Pixels(player.Own(2).Position(), 1.2f));
    player.Wait(0.2);
    EXPECT_EQ(player.Pupil.Advice(), core::Loca::Get("tutorial_advisor_text_1_3"));
    player.Publish(ShowSingleTutorialHintMessage{this});
    player.Wait(0.2);
    EXPECT_TRUE(player.Pupil.DemonstratingHand());
    player.Game.Frames(55, 0.1);
    EXPECT_FALSE(player.Pupil.DemonstratingHand());
    EXPECT_EQ(player.PlanOf(2), "");

    // Who does not press Go through its highlight is reminded by a hand, and then by the advisor again.
    player.Run(2, CirclePosition_1_2);
    player.Pupil.Drag(player.PinAbove(CirclePosition_1_1), player.Pixels(CirclePosition_1_2));
    for (int press = 0; press < 2; ++press) {
        player.Wait(0.2);
        player.Pupil.Tap({300, 300});
    }
    player.Wait(0.5);
    EXPECT_TRUE(player.Pupil.InUI("UI_Tutorial/Above/GoHand").IsActive());
    player.Look("go_hand");
    player.Game.Frames(50, 0.1);
    EXPECT_EQ(player.Pupil.Advice(), core::Loca::Get("tutorial_advisor_text_3_1"));
    player.Hand.Press(Key::Return);
    player.Hand.Press(Key::Return);
    EXPECT_FALSE(lesson->TurnActive());

    // The receiver is carried off, so the pass finds nobody.
    player.Own(2).PhysicsModule().Interrupt();
    player.Own(2).PhysicsModule().SnapToPosition({52, 30});
    player.WaitFor("MatchmakingWindow");
    EXPECT_EQ(lesson->CurrentTurn(), 1);
}

TEST(Tutorial, ABallDroppedAnywhereOnTheNetIsTheShotThatTheLessonAsksFor)
{
    Newcomer player;
    player.Pupil.WaitForLesson();
    const auto lesson = player.Pupil.Lesson();
    while (lesson->CurrentTurn() < 2 || player.PlanOf(2) != "run")
        player.Pupil.Obey();
    for (const FixedVector2 aside : {FixedVector2{-2, 0}, FixedVector2{2, 0}}) {
        player.Wait(0.6);
        player.Pupil.Drag(
            player.PinAbove(CirclePosition_2_1), player.Pixels(GoalTargetPosition + aside, 1.8f));
        EXPECT_EQ(player.PlanOf(2), "run shot");
    }
}

TEST(Tutorial, AKickCountsWhenItsLinePassesNearTheTargetAndIsNotMuchTooShort)
{
    const struct {
        FixedVector2 Aim;
        bool EqualizeY, Counts;
    } cases[] = {{{0, 10}, false, true}, {{0, 20}, false, true}, {{0, Fixed(6.1)}, false, true},
        {{0, Fixed(5.9)}, false, false}, {{Fixed(0.8), 10}, false, true}, {{1, 10}, false, false},
        {{10, 0}, false, false}, {{10, 0}, true, true}, {{0, 0}, false, false}};
    for (const auto& [aim, equalizeY, counts] : cases) {
        EXPECT_EQ(
            TutorialGame::ValidateIfTargetWillBeHit({0, 0}, aim, {0, 10}, Fixed(0.5), equalizeY), counts)
            << static_cast<float>(aim.X) << " " << static_cast<float>(aim.Y);
    }
}

TEST(Tutorial, RandomPressesInBetweenNeverKeepHimFromScoring)
{
    const char* const wanted = std::getenv("TOUCHLINE_LESSONS");
    Newcomer player(server::Beginning::Settled);
    constexpr int kFirstSeed = 42; // It leaves a ghost whose pin covers the holder.
    for (int seed = kFirstSeed; seed < kFirstSeed + (wanted ? std::atoi(wanted) : 2); ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        player.Games()->StartTutorial();
        player.Pupil.WaitForLesson();
        const auto lesson = player.Pupil.Lesson();
        // Returns a pixel on or near something that matters.
        const auto somewhere = [&] {
            const FixedVector2 places[] = {player.Own(1).Position(), player.Own(2).Position(),
                CirclePosition_1_1, CirclePosition_1_2, CirclePosition_2_1, GoalTargetPosition};
            const FixedVector2 place = places[random() % std::size(places)];
            const glm::vec2 spot = random() % 3 == 0 ? player.PinAbove(place) : player.Pixels(place, 1);
            const float spread = random() % 2 == 0 ? 0.2f : 2;
            const float x = static_cast<float>(random() % 101) - 50;
            const float y = static_cast<float>(random() % 101) - 50;
            return spot + glm::vec2(x, y) * spread;
        };
        for (int deed = 0; deed < 60 && player.Pupil.Lesson() && lesson->UserTeam().Goals == 0; ++deed) {
            const glm::vec2 from = somewhere(), to = somewhere();
            switch (random() % 10) {
            case 0:
                player.Pupil.Obey();
                break;
            case 1:
                player.Hand.Press(Key::Return);
                break;
            case 2:
                player.Pupil.Tap(from);
                break;
            case 3: // A key in the middle of a drag.
                player.Hand.Down(from);
                player.Hand.MoveBy(to - from, 2);
                player.Hand.Press(random() % 2 == 0 ? Key::Back : Key::Space);
                player.Hand.Up();
                if (player.Popup())
                    player.Answer("tutorial_leave_popup_title", 1);
                break;
            default:
                player.Pupil.Drag(from, to);
            }
            player.Game.Frames(1 + static_cast<int>(random() % 3), 0.1);
        }
        if (player.Pupil.Lesson()) {
            ASSERT_NO_FATAL_FAILURE(player.Pupil.TakeLesson());
        }
        ASSERT_EQ(lesson->UserTeam().Goals, 1);
    }
}

TEST(Tutorial, ALostFirstMatchOffersTheLessonAgainAndBothAnswersLeadOn)
{
    Newcomer player;
    player.Pupil.WaitForLesson();
    for (const int answer : {0, 1}) {
        const auto training = player.Games()->FirstTemplate(GameType::Offline);
        player.Games()->ShowMatchMakingWindow(training, Opposition::Offline);
        player.Games()->SearchMatch(training, Opposition::Offline);
        player.WaitUntil([&] { return player.Games()->GetCurrentGame()->TurnActive(); });
        player.Games()->ConcedeGame();
        player.Answer("tutorial_retry_popup_title", answer);
        if (answer == 0) {
            player.Pupil.WaitForLesson();
            player.Hand.Press(Key::Back);
            player.Answer("tutorial_leave_popup_title", 1);
        }
    }
    player.Wait(0.5);
    player.Look("first_result");
    EXPECT_FALSE(player.Popup());
    player.ClickWhenShown("Continue");
    player.WaitUntil([&] { return player.Game.Get<guidance::ICutsceneManager>()->IsCutscenePlaying(); });
    EXPECT_EQ(player.Window(), "MainWindow");
}

TEST(Tutorial, AKillBringsTheLessonBackUntilTheMainWindowHasOpened)
{
    {
        Newcomer player;
        player.SkipIntroduction();
        player.CutTheLine();
    }
    {
        Newcomer player;
        player.LeaveLesson();
        player.Game.Frames(25, 0.1); // The queue of changes is not due yet.
        player.CutTheLine();
    }
    EXPECT_EQ(Newcomer().Window(), "MainWindow");
}

TEST(Tutorial, HandsLeadToThePackTheTeamAndTheDuelAlsoAfterARestart)
{
    std::optional<Newcomer> player(std::in_place);
    const auto expectHands = [&](const char* ids) {
        EXPECT_EQ(player->Hands(), ids);
        player.reset();
        player.emplace();
        player->GoThroughAll();
        EXPECT_EQ(player->Window(), "MainWindow");
        EXPECT_EQ(player->Hands(), ids) << "after a restart";
    };
    const auto goHome = [&] {
        player->Publish(ui::Navigate{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode});
        player->GoThroughAll();
    };
    player->LeaveLesson();
    player->GoThroughAll();
    expectHands("packs");

    player->FollowHand("hand_packs");
    EXPECT_EQ(player->Window(), "BoosterWindow");
    player->OpenWelcomePack();
    goHome();
    expectHands("team");

    player->FollowHand("hand_team");
    EXPECT_EQ(player->Window(), "TeamWindow");
    EXPECT_EQ(player->Hands(), "lineup play duel");
    player->Look("hand_lineup");
    const engine::Rect& hand = engine::Rect::Of(*player->Find("Hand"));
    player->WaitUntil([&] { return hand.Position().y < -200; });
    player->Pupil.Drag(
        hand.ToScreen(hand.Pivot()), test::Hand::MiddleOf(player->At("Body/Lineup/SecondForward")));
    player->Wait(0.5);
    EXPECT_EQ(player->Hands(), "play duel");
    const auto squad = player->Game.Get<club::IPlayerManager>()->GetUserPlayers();
    const auto forward =
        std::ranges::max(squad, {}, [](const auto& footballer) { return footballer->Level; });
    EXPECT_TRUE(player->Game.Get<club::ITeamManager>()->IsPlayerInTeam(*forward));
    goHome();
    expectHands("play duel");

    player->Game.Arrange([](model::Club& club) { club.User->Settings->UsernameValidated = true; });
    player->FollowHand("hand_play");
    player->GoThroughAll(); // The tip about planning comes before the first duel.
    player->FollowHand("hand_duel");
    player->PlayMatch();
    player->ClickWhenShown("Continue");
    player->WaitFor("MainWindow");
    player->GoThroughAll();
    player->Game.ExpectSameOnServer();
    expectHands("");
    EXPECT_FALSE(player->Find("Hand"));
}

}
}
