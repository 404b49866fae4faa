#pragma once

#include "match/Game.h"
#include "match/actions/BallInput.h"
#include "match/actions/PlayerMoveInput.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park_view/marks/Pin.h"
#include "support/Game.h"
#include "support/Hand.h"

#include <string>

namespace test {

// A match in the running game that the user plays with the pointer alone. With a folder in the environment
// variable TOUCHLINE_PICTURES, each call of Picture leaves one there.
class MatchByHand : public LocalGame {
public:
    using Footballer = match::BasePlayerDataProvider;
    enum class Seat { Home, Away };

    // Returns when the user may plan his first turn. Without a planner the opponent stands still.
    void Start(Seat seat = Seat::Home, const engine::Ref<match::IGameKI>& opponent = {}, int seed = 1);

    Footballer& Own(size_t number) const; // The keeper is 0.
    // Puts him there, with the ball at his feet.
    void GiveBall(Footballer& footballer, const glm::vec2& place);
    park_view::Pin* BallPinOf(Footballer& piece) const; // Null when he has none.
    engine::Object& Control(const std::string& path); // of the match screen

    // Places on the pitch are world x and z. These return pixels.
    static glm::vec2 PlaceOf(const Footballer& piece);
    static glm::vec2 Pixels(const glm::vec2& place, float height = 0);
    glm::vec2 PointerFor(const glm::vec2& target) const; // where the pointer has to be to aim there

    // These leave the pointer down.
    void DragFootballer(Footballer& piece, const glm::vec2& target);
    void DragBall(Footballer& piece, const glm::vec2& target);
    void DragBallOnto(Footballer& piece, const glm::vec2& pixels);
    void Tap(const glm::vec2& pixels);
    void WaitForPlanning(); // or for the whistle

    // Returns the kinds of his planned steps, such as "run pass".
    static std::string PlanOf(const Footballer& footballer);

    void Picture(const std::string& name);

    test::Hand Hand{*this};
    engine::Ref<match::Game> Match;

private:
    void Drag(const glm::vec2& from, const glm::vec2& to);
};

}
