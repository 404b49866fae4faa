#include "support/Tasks.h"

#include "core/ApplicationMessages.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/sound/AudioSources.h"
#include "model/club/VOUserLeagueInfo.h"
#include "model/tasks/TaskRules.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "support/Clubs.h"

#include <algorithm>

namespace test {

engine::Ref<tasks::VOTask> OfferDaily(model::Club& club, const std::string& dailyId)
{
    const auto offer = tasks::MakeTask(*core::FindById(club.Templates->Tasks->Daily, dailyId), club.Now);
    offer->Id = offer->DailyTaskTemplateId = dailyId;
    offer->Flags = {tasks::TaskFlag::Generated};
    tasks::AddOffers(club, {offer});
    return offer;
}

engine::Ref<tasks::VOTask> StartTask(model::Club& club, const std::string& templateId)
{
    const auto task = tasks::AddNewTask(club, templateId, templateId);
    triggers::ActionParams params;
    tasks::StartTask(club, task, params);
    return task;
}

void ForgetCareer(model::Club& club)
{
    std::erase_if(club.User->ExecutedTriggers, [](const std::string& id) {
        return id.starts_with("trigger_career_") || id.starts_with("trigger_challenge_");
    });
}

void ForgetCups(model::Club& club) { club.User->AchievementProgress.clear(); }

void CollectMatch(LocalGame& game, int goals, int opponentGoals, MatchKind kind)
{
    const auto changes = game.Get<net::IChanges>();
    const core::MongoId league = game.Club().User->LeagueInfo->CurrentLeague;
    const auto report =
        ReportOf(game.Club(), kind == MatchKind::Duel ? "duell_0" : league, goals, opponentGoals);
    changes->Make(report);
    if (kind == MatchKind::Duel)
        changes->Make(match_flow::GrantMatchRewardsRequest{{.ResultId = report.Outcome.GameId}});
    else
        changes->Make(match_flow::GrantLeagueRewardsRequest{{.ResultId = report.Outcome.GameId}});
}

void Pass(LocalGame& game, int64_t seconds)
{
    game.Save();
    game.Clock.Advance(static_cast<double>(seconds));
    game.Frames(4, 0.3);
}

void Tick(LocalGame& game)
{
    game.Get<core::IMessageBus>()->Publish(core::GameResumedMessage{&game});
    game.Frames(1);
}

void ExpectRefusedByServer(LocalGame& game, const std::string& entry)
{
    SCOPED_TRACE(entry);
    bool isRefused = false;
    game.Get<net::IBatchManager>()->LazyBatch().AddBatchAction({engine::FromJson<net::TransferData>(entry),
        [&](auto& result) { isRefused = result.data.Text.find("Fault") != std::string::npos; },
        [&](auto&) { isRefused = true; }});
    game.ExpectSameOnServer();
    EXPECT_TRUE(isRefused);
}

std::vector<std::string> ClosePopups(Visitor& visitor)
{
    constexpr int kQuietSteps = 12; // A dialogue waits for flying money.
    std::vector<std::string> closed;
    const engine::Subscription listening =
        visitor.Game.Get<core::IMessageBus>()->Subscribe<feedback::PopupClosedMessage>(
            [&](auto& message) { closed.push_back(message.PopupType); });
    for (int quiet = 0, step = 0; quiet < kQuietSteps && step < 1000; ++step) {
        visitor.Game.Frames(1, 0.3);
        engine::Object* const skip = visitor.Game.Runtime.FindObject("Skip");
        if (visitor.Popup())
            visitor.Popup()->Close();
        else if (skip && skip->IsActive())
            skip->Get<engine::Button>()->Click();
        quiet = visitor.Popup() || (skip && skip->IsActive()) ? 0 : quiet + 1;
    }
    return closed;
}

bool IsHeard(LocalGame& game, const std::string& sound)
{
    return std::ranges::any_of(game.Runtime.Root().GetAllBelow<feedback::SimpleAudioSource>(),
        [&](const auto* source) { return source->IsPlaying() && source->ClipName() == sound; });
}

}
