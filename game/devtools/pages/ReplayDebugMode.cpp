#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "match_flow/replays/ReplayManager.h"

#include <fmt/chrono.h>

#include <ctime>

namespace devtools {
namespace {

using match_flow::VOReplay;

std::string StartTimeOf(const VOReplay& replay)
{
    return fmt::format("{:%Y-%m-%d %H:%M:%S} UTC", fmt::gmtime(static_cast<std::time_t>(replay.StartTime)));
}

// Lists the club's online matches, fetches one and plays it again.
class ReplayDebugMode final : public AbstractDebugMode {
public:
    ReplayDebugMode()
        : AbstractDebugMode("Replays", "View Replays", 120)
    {
    }

private:
    void PrintStaticContent() override
    {
        if (WideButton("Get Replay List", RunningClub() != nullptr))
            _replayManager->GetAllReplaysForUser();
        if (_replay
            && WideButton(
                "Start Replay " + StartTimeOf(*_replay), RunningClub() && _replayManager->MayStartReplay()))
            _replayManager->StartReplay(*_replay);
    }

    void PrintScrollViewContent() override
    {
        if (!RunningClub())
            return;
        for (const engine::Ref<VOReplay>& listed : _replayManager->ReplayList()) {
            if (WideButton(StartTimeOf(*listed)))
                _replayManager->GetReplayById(listed->Id, [this](auto& replay) { SetReplay(replay); });
        }
    }

    void SetReplay(const engine::Ref<VOReplay>& replay)
    {
        if (replay)
            _replay = replay;
    }

    core::EnsuredService<match_flow::IReplayManager> _replayManager;
    engine::Ref<VOReplay> _replay; // the one that was fetched last
};

const RegisteredPage<ReplayDebugMode> kPage(PagePlace::Replays);

}
}
