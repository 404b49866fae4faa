#pragma once

#include "model/tasks/VOTask.h"
#include "support/Visitor.h"

#include <string>
#include <vector>

// For tests of tasks and achievements. A task that these functions add has the id of its template as its own.
namespace test {

// Adds an offer of a daily template, or starts a task of another template as an action would.
engine::Ref<tasks::VOTask> OfferDaily(model::Club& club, const std::string& dailyId);
engine::Ref<tasks::VOTask> StartTask(model::Club& club, const std::string& templateId);

// The settled club has its career and all cups behind it. These give them back; the career begins at the next
// start.
void ForgetCareer(model::Club& club);
void ForgetCups(model::Club& club);

// Reports a match and collects its result, without playing it. A league match is one of the club's league.
enum class MatchKind { Duel, League };
void CollectMatch(LocalGame& game, int goals, int opponentGoals = 0, MatchKind kind = MatchKind::Duel);

void Pass(LocalGame& game, int64_t seconds); // Saves, and lets so much time go by in a moment.
void Tick(LocalGame& game); // Sends a tick, whose answer is still missing when this returns.

// Sends an entry as it stands, past the game's own rules, and expects that the server does not grant it.
void ExpectRefusedByServer(LocalGame& game, const std::string& entry);

// Skips each dialogue and closes each popup until none follows. Returns the popups' classes in their order.
std::vector<std::string> ClosePopups(Visitor& visitor);

bool IsHeard(LocalGame& game, const std::string& sound);

}
