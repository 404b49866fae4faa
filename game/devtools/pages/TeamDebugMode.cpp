#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "match/Game.h"
#include "match/opponent/GameKI.h"
#include "match/pieces/PlayerDataProvider.h"
#include "match_flow/GameManager.h"
#include "match_flow/planning/PlayerStatSlotAssigner.h"
#include "model/club/SquadChanges.h"
#include "net/Changes.h"
#include "ui/Destinations.h"

namespace devtools {
namespace {

// Shortcuts for the club and the match.
class TeamDebugMode final : public AbstractDebugMode {
public:
    TeamDebugMode()
        : AbstractDebugMode("Team", "Debug commands for Team Cheats", 12)
    {
    }

private:
    void PrintStaticContent() override
    {
        const engine::Ref<match::Game> game = RunningMatch();
        if (WideButton("Grant 1000xp to Team Players", RunningClub()))
            _changes->Make(club::GrantTeamXpDebugCommand{.Xp = 1000}, net::IChanges::Send::Now);
        if (auto* const computer =
                game ? dynamic_cast<match::GameKI*>(game->OpponentPlanner().Get()) : nullptr) {
            if (WideButton(std::string("AI Enabled: ") + TrueOrFalse(!computer->Disabled())))
                computer->SetDisabled(!computer->Disabled());
        }

        const bool mayOpen = RunningClub() && !game; // A window would lie over the match for good.
        if (WideButton("Start Tutorial", mayOpen))
            _games->StartTutorial();
        if (WideButton("Open Custom Avatar Creator", mayOpen))
            Open("CustomAvatarEditorWindow");
        if (WideButton("Open TeamAvatarWindow", mayOpen))
            Open("TeamAvatarEditorWindow");
        if (WideButton("Open EmblemWindow", mayOpen))
            Open("EmblemEditorWindow");

        auto* const stats = engine::Runtime::Current().FindFirst<match_flow::PlayerStatSlotAssigner>();
        const bool showsStats = stats && stats->EnableDebugVisualization();
        if (WideButton(showsStats ? "Hide Debug Stats" : "Show Debug Stats", stats))
            stats->SetEnableDebugVisualization(!showsStats);

        const overlay::Row row;
        LabelledField("Set Player stats to: ", _statLevel, LABEL_STYLE, 60);
        const bool maySet = game && game->IsOffline() && game->GetPlayerWithBallPossession();
        const overlay::Pale pale(!maySet);
        if (overlay::Button("Set", {.FontSize = 20, .Align = overlay::Align::Centre}, overlay::kWholeWidth))
            SetStats(*game->GetPlayerWithBallPossession());
    }

    void Open(const std::string& window) const
    {
        ui::OpenWindow(
            *_bus.Service(), window, {}, ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance);
    }

    // The piece gets a copy of its footballer, because the club's own one must stay as the server has him.
    void SetStats(match::BasePlayerDataProvider& piece) const
    {
        const std::optional<int> level = WholeNumberOf(_statLevel);
        if (!level || *level < 0 || *level > match::kMaxStat)
            return;
        const engine::Ref<club::VOPlayer> copy = engine::DeepClone(piece.Data().Player);
        for (const auto& [stat, limit] : copy->StatLimits)
            copy->Stats[stat] = *level;
        piece.ReplacePlayer(copy);
    }

    std::string _statLevel;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<match_flow::IGameManager> _games;
    core::EnsuredService<net::IChanges> _changes;
};

const RegisteredPage<TeamDebugMode> kPage(PagePlace::Team);

}
}
