/*
 * Starts tweens on objects, turns the time with Stage and checks values on the way, at the end and
 * after cancelling. Tweens run inside the runtime's step, so a test starts them, passes time and
 * then reads the object or the counters that its callbacks changed. Exact comparisons at the end
 * are meant: a tween must land on the value as written, not near it.
 */
#include "engine/movement/Tween.h"

#include "engine/canvas/Canvas.h"
#include "engine/movement/Stage.h"
#include "engine/scene/Prefab.h"

#include <gtest/gtest.h>

namespace engine {

TEST(Tween, MovesFromWhereItFindsThingsWhenItsDelayIsOver)
{
    Stage stage;
    Object& pitch = stage.Runtime.Root().AddChild("Pitch");
    pitch.Transform().SetLocalPosition({10, 0, 0});
    Object& ball = pitch.AddChild("Ball");
    int steps = 0, arrivals = 0;
    Tween::Move(ball, {20, 0, 0}, 1).After(0.5f).OnStep([&] { ++steps; }).OnDone([&] { ++arrivals; });
    Tween::Change(ball, ":position.y", 3.0f, 1);
    stage.Pass(0.4);
    EXPECT_EQ(ball.Transform().LocalPosition().x, 0);
    // The move is still waiting, so it must start from here. At 1.0 it has run for half a second,
    // and the world target 20 is 10 inside Pitch: half way from 2 to 10 is 6.
    ball.Transform().SetLocalPosition({2, 0, 0});

    stage.Pass(0.6);
    EXPECT_NEAR(ball.Transform().LocalPosition().x, 6, 1e-4);
    EXPECT_TRUE(Tween::IsAnyRunning(ball));
    stage.Pass(2);
    EXPECT_EQ(ball.Transform().LocalPosition(), glm::vec3(10, 0, 0)) << "all of it is moved, y as well";
    EXPECT_FALSE(Tween::IsAnyRunning(ball));
    // The frames at 0.5, 0.6 and so on up to 1.5 each count, both ends included.
    EXPECT_EQ(steps, 11);
    EXPECT_EQ(arrivals, 1);
}

TEST(Tween, EndsAsWrittenWhateverTheCurve)
{
    Stage stage;
    Object& card = stage.Runtime.Root().AddChild("Card");
    Diary& diary = card.AddComponent<Diary>();
    diary.Alpha = 0.2f;
    card.Transform().SetLocalScale({1, 2, 1});
    card.Transform().SetLocalAngles({0, 0, 30});
    const glm::quat turned = card.Transform().LocalRotation();
    double balance = 0;
    Tween::Change(card, ":TestDiary.Alpha", 0.9f, 0.5f).With(Ease::BackOut);
    Tween::Change(card, ":TestDiary.Tint", Colour{0, 0.5f, 1, 0}, 0);
    Tween::PunchScale(card, {0, 0.5f, 0}, 0.75f);
    Tween::Shake(card, {0, 0, 30}, 0.3f);
    // Half the time brings it to the middle one of the five points, (5, 4, 0).
    Tween::MoveAlong(card, {{0, 0, 0}, {0, 0, 0}, {5, 4, 0}, {9, 1, 0}, {9, 1, 0}}, 1, Space::Local);
    // This number needs more digits than a float can hold, so it arrives exactly only if doubles
    // are kept throughout.
    Tween::Value(card, 0.0, 123'456'789'012.0, 1, [&](double value) { balance = value; });

    stage.Pass(0.1);
    EXPECT_EQ(diary.Tint, (Colour{0, 0.5f, 1, 0}));
    EXPECT_GT(card.Transform().LocalScale().y, 2.05f);
    EXPECT_NE(card.Transform().LocalRotation(), turned);
    stage.Pass(0.4);
    EXPECT_EQ(card.Transform().LocalPosition(), glm::vec3(5, 4, 0));
    EXPECT_EQ(diary.Alpha, 0.9f);
    EXPECT_EQ(diary.Changes, 6) << "five of the number, one of the colour";
    stage.Pass(0.5);
    EXPECT_EQ(card.Transform().LocalPosition(), glm::vec3(9, 1, 0));
    EXPECT_EQ(card.Transform().LocalScale(), glm::vec3(1, 2, 1));
    EXPECT_NEAR(glm::dot(card.Transform().LocalRotation(), turned), 1, 1e-6);
    EXPECT_EQ(balance, 123'456'789'012.0);
    EXPECT_THROW(Tween::Change(card, ":TestDiary.Calls", 1.0f, 1), ArgumentError);
    EXPECT_THROW(Tween::Change(card, "Missing:scale", 1.0f, 1), ArgumentError);
}

TEST(Tween, MovesOnACanvasAwayFromWhereTheLayoutPutsThings)
{
    Stage stage;
    const Ref<Prefab> prefab = Prefab::Parse(R"(
Screen + Canvas
    Panel + Rect Anchors=left Width=100 + Group
)");
    Object& screen = Instantiate(*prefab, stage.Runtime.Root());
    Object& panel = *screen.FindChild("Panel");
    Rect& rect = Rect::Of(panel);
    Tween::Change(panel, ":offset.x", 50.0f, 1);
    Tween::Change(panel, ":offset.y", -20.0f, 0.5f);
    Tween::Change(panel, ":Group.Alpha", 0.0f, 1);
    stage.Pass(0.5);
    const float left = rect.WorldCorners()[0].x;
    EXPECT_NEAR(rect.Position().x, 25, 1e-3);
    EXPECT_NEAR(rect.Position().y, -20, 1e-3);
    rect.SetMargin({30, 0, 0, 0});
    stage.Pass(0.5);
    EXPECT_NEAR(rect.Position().x, 50, 1e-3);
    // Corners are in world units; this turns the difference into canvas units. The margin gives 30
    // and the second half of the tween 25, so the layout and the offset add up and neither
    // overwrites the other.
    const float moved = (rect.WorldCorners()[0].x - left) * Canvas::kHeight / Canvas::kWorldHeight;
    EXPECT_NEAR(moved, 30 + 25, 0.05);
}

TEST(Tween, TellsItsEndOnceAndOnlyWhenAsked)
{
    Stage stage;
    Object& hand = stage.Runtime.Root().AddChild("Hand");
    std::string ends;
    const auto start = [&](char name) {
        return Tween::Scale(hand, {2, 2, 2}, 1).OnDone([&ends, name] { ends += name; });
    };
    Tween first = start('a');
    first.Cancel();
    // A tween already cancelled is over, so asking for its end now must not write "a".
    first.Cancel(Cancelled::AsDone);
    Tween second = start('b');
    second.Cancel(Cancelled::AsDone);
    second.Cancel(Cancelled::AsDone);
    EXPECT_EQ(ends, "b");

    // One that begins the next, as a demonstration that repeats itself.
    start('c').OnDone([&] { start('d'); });
    Tween::CancelAll(hand, Cancelled::AsDone);
    EXPECT_TRUE(Tween::IsAnyRunning(hand));
    start('e').Looping();
    start('f').OnStep([] { throw Error("broken"); });
    // "e" loops and so never tells an end. "f" throws in each of the ten frames of its second,
    // which gives ten complaints, and still ends.
    stage.Pass(3.05);
    EXPECT_EQ(ends, "bdf");
    EXPECT_EQ(stage.Complaints.size(), 10u) << "a broken step does not stop its tween";

    start('g');
    Tween held = start('h');
    // Destroying the object ends its tweens without telling OnDone, and the handle kept outside
    // can still be asked.
    hand.Destroy();
    stage.Pass(2);
    EXPECT_FALSE(held.IsRunning());
    EXPECT_EQ(ends, "bdf");
}

TEST(Tween, StandsStillWithScaledTimeAndGoesOnWhileHidden)
{
    Stage stage;
    Object& icon = stage.Runtime.Root().AddChild("Icon");
    float seen = -1;
    Tween::Value(icon, 0.0f, 10.0f, 1, [&](float value) { seen = value; });
    stage.Runtime.SetTimeScale(0);
    stage.Pass(1);
    // No longer -1: the tween is stepped even while time stands still, but stays at its start.
    EXPECT_EQ(seen, 0);
    stage.Runtime.SetTimeScale(1);
    icon.SetActive(false);
    stage.Pass(0.5);
    EXPECT_NEAR(seen, 5, 1e-4);
}

}
