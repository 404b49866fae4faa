#pragma once

#include "devtools/matches/SampleMatch.h"
#include "match/EmptyStadium.h"
#include "match/actions/PlayerMoveInput.h"
#include "match/pieces/BallBehaviourModule.h"
#include "model/match_flow/GameResult.h"
#include "model/match_flow/VOGame.h"
#include "model/match_flow/VOGameTemplate.h"
#include "online/RelayEventManager.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace test {

engine::FixedVector2 At(double x, double y);
testing::AssertionResult IsAt(engine::FixedVector2 place, double x, double y, double tolerance = 0.01);

// Notes what an online match tells its opponent.
struct HeardRelay final : online::IRelayEventManager {
    void SendGameStart() override { Events.push_back("start"); }
    void SendTurnFinished(int turn) override { Events.push_back("finished " + std::to_string(turn)); }
    void SendTurnExecute(const std::string&) override { Events.push_back("execute"); }
    void SendStartNextTurn(int turn) override { Events.push_back("next " + std::to_string(turn)); }
    void SendGameConcede() override { Events.push_back("concede"); }
    void SendGameEnd(const match_flow::GameResult&) override { Events.push_back("end"); }

    std::vector<std::string> Events;
};

// A sample match in an empty stadium, with both sides planned by the test.
class Match {
public:
    Match();

    LogWatch Log;
    HeardRelay Relay;
    match::EmptyStadium Stadium;
    engine::Ref<match::Game> Game;
    match::Actions OpponentPlan; // For the next turn.
    std::vector<std::string> Texts; // The keys of those that rose over footballers or stood over the pitch.

    match_flow::VOGameTemplate& Rules() const; // Of the sample match; a test may change them.
    // Plays until the first turn can be planned.
    void Start(const engine::Ref<match_flow::VOGame>& record, const core::MongoId& user = "home");
    void Start(const devtools::SampleOptions& options = {}) { Start(devtools::SampleRecord(options)); }
    void StartOnline(const devtools::SampleOptions& options = {}, const core::MongoId& user = "home");

    match::BasePlayerDataProvider& Player(const core::MongoId& id) const { return *Game->GetPlayer(id); }
    std::string Holder() const; // Empty for a loose ball.

    // These three arrange the start of the current turn.
    void ClearPitch(); // All field players stand along the left touch line.
    void Place(const core::MongoId& id, double x, double y);
    void GiveBall(const core::MongoId& id, double x, double y);

    // These two add a step to the plan of either side.
    engine::Ref<match::PlayerMoveInput> Run(const core::MongoId& id, double x, double y);
    template <class Kind>
    engine::Ref<Kind> Kick(const core::MongoId& id, double x, double y)
    {
        const auto kick = engine::MakeRef<Kind>(Player(id));
        const auto plan = Player(id).GetInput();
        const auto run = plan ? plan->First<match::PlayerMoveInput>() : nullptr;
        kick->SetMove(At(x, y), run ? run->Target : Player(id).Position());
        Plan(kick);
        return kick;
    }

    void PlayTurn();
    bool HasShown(const std::string& key) const;

private:
    void Plan(const engine::Ref<match::GameInput>& step);

    std::vector<engine::Subscription> _tokens;
};

}
