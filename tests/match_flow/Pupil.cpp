/*
 * Plays the tutorial as an obedient beginner who does only what the screen shows. WaitForLesson
 * comes first, then TakeLesson calls Obey until no tutorial is the current game. Obey waits for a
 * cue and answers it: it copies a demonstrated drag, taps where a hand points, or clicks the
 * highlighted object or, failing that, the advisor. The cues are read from the live UI each time,
 * as they come and go between frames.
 */
#include "match_flow/Pupil.h"

#include "engine/canvas/Rect.h"
#include "feedback/hints/HintViewModel.h"
#include "match_flow/GameManager.h"

namespace test {
namespace {

// The pivot of the hand's rectangle is taken as the point it shows, in screen pixels.
glm::vec2 FingertipOf(engine::Object& hand)
{
    const engine::Rect& rect = engine::Rect::Of(hand);
    return rect.ToScreen(rect.Pivot());
}

}

// Null unless the current game is a tutorial, which the other methods take as the sign that the
// lesson is over or hasn't begun.
engine::Ref<match_flow::TutorialGame> Pupil::Lesson() const
{
    return engine::RefCast<match_flow::TutorialGame>(
        _visitor.Game.Get<match_flow::IGameManager>()->GetCurrentGame());
}

engine::Object& Pupil::InUI(const std::string& path) const
{
    return *engine::Handle(_visitor.Game.Runtime.FindObject("Start")->FindChild("UI/" + path));
}

std::string Pupil::Advice() const
{
    const auto& hint = InUI("Advisor/Panel/Hint").Get<feedback::HintViewModel>()->Config();
    return hint ? hint->Text : "";
}

// Null when the hand is missing or hidden, so the result serves as a condition too. Ask again
// after each frame instead of keeping it.
engine::Object* Pupil::DemonstratingHand() const
{
    engine::Object* const hand = InUI("UI_Tutorial").FindChild("DragEffectHand");
    return hand && hand->IsActive() ? hand : nullptr;
}

void Pupil::WaitForLesson()
{
    _visitor.WaitUntil([this] { return Lesson() && IsShaded(); });
}

void Pupil::Tap(const glm::vec2& pixels)
{
    _visitor.Hand.Down(pixels);
    _visitor.Hand.Up();
}

void Pupil::Drag(const glm::vec2& from, const glm::vec2& to)
{
    _visitor.Hand.Down(from);
    _visitor.Hand.MoveBy(to - from, 4);
    _visitor.Hand.Up();
}

void Pupil::Look(const std::string& what)
{
    _visitor.Look("lesson_" + std::to_string(_pictures++) + "_" + what);
}

void Pupil::Obey()
{
    engine::Object& goHand = InUI("UI_Tutorial/Above/GoHand");
    // The end of the lesson counts as well, or the last wait would never finish.
    _visitor.WaitUntil([&] { return !Lesson() || IsShaded() || goHand.IsActive() || DemonstratingHand(); });
    // A demonstration goes before all other cues, since a tap wouldn't fulfil it.
    if (DemonstratingHand())
        return CopyDemonstration();
    _visitor.Game.Frames(3, 0.1);
    Look("press");
    engine::Object& highlight = InUI("UI_Tutorial/Above/First");
    if (goHand.IsActive())
        Tap(FingertipOf(goHand));
    else if (Lesson())
        _visitor.Hand.Click(highlight.IsActive() ? highlight : InUI("Advisor/Panel"));
}

void Pupil::CopyDemonstration()
{
    const glm::vec2 from = FingertipOf(*DemonstratingHand());
    glm::vec2 to = from;
    // Follows the hand until it disappears. The last place seen is where the drag must end, and
    // the first is where it starts.
    for (int frame = 0; DemonstratingHand(); ++frame) {
        to = FingertipOf(*DemonstratingHand());
        if (frame == 13)
            Look("drag");
        _visitor.Game.Frames(1, 0.1);
    }
    Drag(from, to);
}

void Pupil::TakeLesson()
{
    // Held so that goals and turns can still be read once the game is no longer the current one.
    const engine::Ref<match_flow::TutorialGame> lesson = Lesson();
    // Thirty deeds are the limit, so a pupil who makes no progress fails with the advice he
    // couldn't follow.
    for (int deed = 0; deed < 30 && Lesson(); ++deed)
        Obey();
    ASSERT_FALSE(Lesson()) << "He is stuck at: " << Advice();
    EXPECT_EQ(lesson->UserTeam().Goals, 1);
    EXPECT_EQ(lesson->CurrentTurn(), 2);
}

}
