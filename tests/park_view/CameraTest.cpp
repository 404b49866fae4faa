/*
 * Tests the pitch camera in a loaded level, and the rig camera and the inertia on their own. The
 * fixture starts a game, loads the pitch and takes a side's view; the tests then send zoom
 * messages, call the camera directly or use the hand for mouse and keys. Results are read after a
 * wait, because zooms and tweens take time, and many are checked by projecting points between
 * screen and ground.
 */
#include "park_view/LevelLoader.h"
#include "park_view/camera/CameraComponent.h"
#include "park_view/camera/GameCam.h"
#include "park_view/camera/InertiaScrolling.h"
#include "park_view/camera/SequencerStateChangeCamera.h"
#include "support/Game.h"
#include "support/Hand.h"
#include "ui/Navigator.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <gtest/gtest.h>

namespace park_view {
namespace {

class PitchCamera : public testing::Test {
protected:
    PitchCamera()
    {
        // The level may be loaded only after the game has come up and shows a first screen. The
        // view is set last, because it needs the loaded level.
        Game.RunUntil([this] { return Game.Get<ui::INavigator>()->CurrentNavigate(); });
        Game.Get<core::ICoroutineStarter>()->StartCoroutine(Game.Get<ILevelLoader>()->Load("Vel"));
        Game.Runtime.FindObject("UI")->SetActive(false);
        LookFrom(MatchView::Home);
    }
    // The screen size is shared by the whole program and would otherwise carry over into the next
    // test.
    ~PitchCamera() override { Resize({1280, 720}); }

    void LookFrom(MatchView view)
    {
        app::SequenceMachine({engine::MakeRef<SequencerStateChangeCamera>(
                                 view, *Bus, glm::vec2(27.25, 18.5), glm::vec2(28, 42))},
            "View")
            .Run();
        Game.Frames(2);
    }

    static void Resize(const glm::vec2& size)
    {
        // Setting the size tells nobody. The signal is raised by hand afterwards, so that its
        // listeners find the new size.
        engine::Screen::Current().Size = size;
        engine::Screen::Resized()();
    }

    static bool Sees(const glm::vec3& point)
    {
        // The viewport runs from 0 to 1 on both axes, and a point exactly on the border does not
        // count as seen.
        const glm::vec3 place = ui::WorldGUIUtils::MainCamera().WorldToViewport(point);
        return place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
    }

    float Zoom(ZoomType type, float value = 0)
    {
        Bus->Publish(ZoomCameraMessage{this, type, value, true});
        // The zoom glides to its value, so it is read after 0.4 seconds. A message that is ignored
        // simply leaves the old value.
        Hand.Wait(0.4);
        return Camera.Zoom();
    }

    test::LocalGame Game;
    test::Hand Hand{Game};
    core::Service<core::IMessageBus> Bus = Game.Get<core::IMessageBus>();
    // Bound before the constructor's body runs, so the component has to exist once Game is made
    // and must outlive the loading of the level.
    CameraComponent& Camera = *CameraComponent::Instance;
};

TEST_F(PitchCamera, BothSidesSeeAllCornersOnEveryScreen)
{
    for (const MatchView view : {MatchView::Home, MatchView::Away}) {
        // At a height of 720 these widths give 4:3, 16:9 and about 2.4:1. The view is taken anew
        // after each change of size.
        for (const float width : {960.f, 1280.f, 1720.f}) {
            Resize({width, 720});
            LookFrom(view);
            for (const float x : {27.95f, 55.95f}) {
                for (const float z : {18.84f, 60.84f})
                    EXPECT_TRUE(Sees({x, 0, z}))
                        << static_cast<int>(view) << ' ' << width << ' ' << x << ' ' << z;
            }
        }
    }
}

TEST_F(PitchCamera, ZoomsWithinItsLimitsAndRevertsOnce)
{
    EXPECT_FLOAT_EQ(Zoom(ZoomType::IN), 0.3f);
    // A fixed zoom remembers the value before it. The first revert goes back to 0.3, and the
    // second has nothing left to undo.
    EXPECT_FLOAT_EQ(Zoom(ZoomType::FIXED, 1.7f), 1.7f);
    EXPECT_FLOAT_EQ(Zoom(ZoomType::REVERT), 0.3f);
    EXPECT_FLOAT_EQ(Zoom(ZoomType::REVERT), 0.3f);
    Zoom(ZoomType::FIXED, 1.7f);
    // From 1.7 a step of 0.3 would reach 2.0, so the zoom stops at its limit of 1.8.
    EXPECT_FLOAT_EQ(Zoom(ZoomType::IN), 1.8f);

    Bus->Publish(BlockCameraZoomMessage{this, true});
    EXPECT_FLOAT_EQ(Zoom(ZoomType::OUT), 1.8f);
    EXPECT_FALSE(Camera.Tilt(10));
}

TEST_F(PitchCamera, WheelAndKeysZoomAndHomeBringsTheWholePitchBack)
{
    const glm::vec3 rest = Camera.GetCurrentWorldViewPosition();
    Hand.Hover({640, 360});
    Hand.Wheel(1);
    Hand.Wait(0.5);
    const float byWheel = Camera.Zoom();
    EXPECT_GT(byWheel, 0.1f);
    Hand.Press(engine::Key::PageUp);
    Hand.Press(engine::Key::Right);
    Hand.Wait(0.5);
    EXPECT_GT(Camera.Zoom(), byWheel);
    EXPECT_GT(Camera.GetCurrentWorldViewPosition().z, rest.z + 1);
    // A tilt far beyond the range is accepted and ends at the limit. From there even one more
    // degree is refused.
    EXPECT_TRUE(Camera.Tilt(200));
    EXPECT_FALSE(Camera.Tilt(1));

    Hand.Press(engine::Key::Home);
    Hand.Wait(1);
    EXPECT_EQ(Camera.Zoom(), 0);
    EXPECT_LT(glm::distance(Camera.GetCurrentWorldViewPosition(), rest), 0.05f);
    EXPECT_NEAR(ui::WorldGUIUtils::MainCamera().Transform().Position().y, 44.35f, 0.05f);
}

TEST_F(PitchCamera, ATweenedTiltTakesItsTimeAndKeepsTheMiddleOfTheView)
{
    const glm::vec3 middle = Camera.GetCurrentWorldViewPosition();
    const auto pitch = [] {
        return glm::degrees(std::asin(-ui::WorldGUIUtils::MainCamera().Transform().Forward().y));
    };
    const float before = pitch();
    EXPECT_TRUE(Camera.Tilt(20, true));
    Hand.Wait(0.1);
    // Half of the 20 degrees after 0.1 seconds shows that the tilt glides. While it does, a second
    // tilt is refused and the zoom message has no effect, so the zoom is still 0 after its wait.
    EXPECT_NEAR(pitch(), before + 10, 5);
    EXPECT_FALSE(Camera.Tilt(5));
    EXPECT_EQ(Zoom(ZoomType::IN), 0);
    Hand.Wait(0.1);
    EXPECT_NEAR(pitch(), before + 20, 0.1);
    EXPECT_LT(glm::distance(Camera.GetCurrentWorldViewPosition(), middle), 0.05f);
    EXPECT_FALSE(Camera.Rotate(1, true));
}

TEST(GameCam, IsFoundAndOffUntilItIsActivated)
{
    test::Program program;
    const engine::Object& rig = *program.Add("Rigs + RotateCameraButton\n    Rig + GameCam").FindChild("Rig");
    EXPECT_FALSE(rig.IsActive());
    // Reached by way of Instance although its object is still inactive, so the component has to
    // register itself without being switched on.
    GameCam::Instance->Activate();
    EXPECT_TRUE(rig.IsActive());
}

TEST_F(PitchCamera, TheGrassStaysUnderTheFingerAndNoFlickLosesThePitch)
{
    Zoom(ZoomType::FIXED, 1.8f);
    const auto groundAt = [](glm::vec2 pixels) {
        return *engine::MeetGround(ui::WorldGUIUtils::MainCamera().ScreenRay(pixels));
    };
    const glm::vec3 grabbed = groundAt({600, 300});
    Hand.Down({600, 300});
    Hand.MoveBy({150, 80}, 5);
    // The finger went from (600, 300) to (750, 380), and the ground now under it must be the
    // ground it took hold of.
    EXPECT_LT(glm::distance(groundAt({750, 380}), grabbed), 0.05f);

    // A fast pull and a release send the view gliding. After three seconds it has to rest at z =
    // 18, where its range ends, and zooming out must show the far goal again.
    Hand.MoveBy({500, 0}, 2);
    Hand.Up();
    Hand.Wait(3);
    EXPECT_NEAR(Camera.GetCurrentWorldViewPosition().z, 18, 0.05f);
    Zoom(ZoomType::FIXED, 0);
    EXPECT_TRUE(Sees({41.95f, 0, 60.84f})); // the far goal
}

TEST(InertiaScrolling, GlidesOnlyAfterAFlickAndComesToRest)
{
    const glm::vec3 step(0.5f, 0, 0), none(0);
    InertiaScrolling inertia;
    inertia.Update(true, step, 0.02f);
    // Dividing by this time would give no usable speed, so the step is left out. The one sample
    // that remains is 0.5 in 0.02 seconds, or 25 a second, which over the next frame of 0.02 gives
    // 0.5 again.
    inertia.Update(true, step, 0); // A frame without time gives no speed.
    inertia.Update(false, none, 0.02f);
    EXPECT_NEAR(inertia.GetDrag().x, 0.5f, 1e-4f);
    for (int frame = 0; frame < 60; ++frame)
        inertia.Update(false, none, 0.02f);
    // Exact equality is meant: after 60 frames the glide has ended and is not merely very slow.
    EXPECT_EQ(inertia.GetDrag(), none);

    inertia.Update(true, step, 0.02f);
    inertia.Update(false, none, 0.2f); // A long frame leaves no samples.
    EXPECT_EQ(inertia.GetDrag(), none);
}

}
}
