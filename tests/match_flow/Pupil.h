#pragma once

#include "match_flow/tutorial/TutorialGame.h"
#include "support/Visitor.h"

#include <string>

namespace test {

// Lets a visitor take the lesson as somebody who knows nothing: he only copies what he is shown.
class Pupil {
public:
    explicit Pupil(Visitor& visitor)
        : _visitor(visitor)
    {
    }

    engine::Ref<match_flow::TutorialGame> Lesson() const; // Returns an empty one while none runs.
    engine::Object& InUI(const std::string& path) const; // shown or not
    std::string Advice() const; // Returns what the advisor says, or nothing.
    bool IsShaded() const { return InUI("UI_Tutorial/Shade").IsActive(); }
    engine::Object* DemonstratingHand() const; // Returns null between two demonstrations.

    void WaitForLesson(); // until the advisor greets him
    void Tap(const glm::vec2& pixels);
    void Drag(const glm::vec2& from, const glm::vec2& to);
    // Waits for the next thing that is asked of him and does it: a press, or the drag that the hand shows.
    void Obey();
    void TakeLesson(); // Obeys until the lesson is over, and fails the test unless he has scored.

private:
    void CopyDemonstration();
    void Look(const std::string& what);

    Visitor& _visitor;
    int _pictures = 10;
};

}
