/*
 * Draws a page of debug buttons for the club and the running match, and holds the panel that shows
 * it. TeamDebugPanel waits for the loading screen to go, creates an overlay and subscribes a page
 * that calls PrintStaticContent for each drawing. The buttons act at once: they send a club
 * command, open a window or change objects of the match directly. CustomAvatarEditorWindow is a
 * window of its own, whose name the page uses to open it.
 */
#include "devtools/TeamDebugMode.h"

#include "app/Launch.h"
#include "club/look/AvatarView.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/overlay/Overlay.h"
#include "match/Game.h"
#include "match/opponent/GameKI.h"
#include "match/pieces/PlayerDataProvider.h"
#include "match_flow/GameManager.h"
#include "match_flow/planning/PlayerStatSlotAssigner.h"
#include "model/club/SquadChanges.h"
#include "net/Changes.h"
#include "ui/Destinations.h"
#include "ui/LoadingScreenMessages.h"

#include <charconv>
#include <optional>

namespace devtools {

namespace overlay = engine::overlay;

// A button both draws itself and returns whether it was pressed, so the actions run in the middle
// of the drawing. State is read afresh each time, which keeps the labels current.
void TeamDebugMode::PrintStaticContent()
{
    if (overlay::Button("Grant 1000xp to Team Players"))
        GrantTeamXp();
    // Without a computer opponent the button is left out. The label tells the present state and a
    // press reverses it: "AI Enabled: False" stands there while Disabled() is true.
    if (match::GameKI* const computer = Computer()) {
        if (overlay::Button(computer->Disabled() ? "AI Enabled: False" : "AI Enabled: True"))
            computer->SetDisabled(!computer->Disabled());
    }
    if (overlay::Button("Open Custom Avatar Creator"))
        ui::OpenWindow(*_bus.Service(), "CustomAvatarEditorWindow");
    if (overlay::Button("Open TeamAvatarWindow"))
        ui::OpenWindow(*_bus.Service(), "TeamAvatarEditorWindow", {}, ui::WindowMode::ShowOverlay);
    if (overlay::Button("Open EmblemWindow"))
        ui::OpenWindow(*_bus.Service(), "EmblemEditorWindow", {}, ui::WindowMode::ShowOverlay);
    if (auto* const stats = engine::Runtime::Current().FindFirst<match_flow::PlayerStatSlotAssigner>()) {
        if (overlay::Button(stats->EnableDebugVisualization() ? "Hide Debug Stats" : "Show Debug Stats"))
            stats->SetEnableDebugVisualization(!stats->EnableDebugVisualization());
    }
    // The row lasts until this object dies at the end of the method, so the label, the field and
    // the button share it. Anything added below would join them.
    const overlay::Row row;
    overlay::Label("Set Player stats to: ");
    overlay::TextField(StatLevel, overlay::Look::Current().TextField, 60);
    if (overlay::Button("Set"))
        SetStats();
}

void TeamDebugMode::GrantTeamXp()
{
    core::EnsuredService<net::IChanges>()->Make(
        club::GrantTeamXpDebugCommand{.Xp = 1000}, net::IChanges::Send::Now);
}

match::GameKI* TeamDebugMode::Computer() const
{
    const engine::Ref<match::Game> game = _games->GetCurrentGame();
    // The cast gives null when the opponent's planner is of another kind, so callers have one test
    // for both cases, no match and no computer.
    return game ? dynamic_cast<match::GameKI*>(game->OpponentPlanner().Get()) : nullptr;
}

void TeamDebugMode::SetStats()
{
    int level = 0;
    const char* const end = StatLevel.data() + StatLevel.size();
    const auto [stop, error] = std::from_chars(StatLevel.data(), end, level);
    // The whole text must be a number from 0 to kMaxStat. An empty field sets an error, "12a"
    // stops before the end, and "-3" parses but is below 0.
    if (error != std::errc() || stop != end || level < 0 || level > match::kMaxStat)
        return;
    const engine::Ref<match::Game> game = _games->GetCurrentGame();
    if (!game || !game->GetPlayerWithBallPossession())
        return;
    club::VOPlayer& player = *game->GetPlayerWithBallPossession()->Data().Player;
    // StatLimits only supplies the names of the stats here. The limits themselves do not cap the
    // level.
    for (const auto& [stat, limit] : player.StatLimits)
        player.Stats[stat] = level;
}

namespace {

// Shows the figure of the squad's last footballer, large and turnable. It edits nothing.
class CustomAvatarEditorWindow final : public ui::BaseWindow {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        // The squad must have at least one footballer, because back() of an empty list is
        // undefined.
        _avatarView->Show(core::EnsuredService<net::IChanges>()->Club().User->Players.back()->Avatar);
    }

    engine::Handle<club::AvatarView> _avatarView;
};

const engine::Table CustomAvatarEditorWindow::kTable =
    engine::Describe<CustomAvatarEditorWindow, ui::BaseWindow>(
        "CustomAvatarEditorWindow", {{"AvatarView", &CustomAvatarEditorWindow::_avatarView}});

// Shows the page by itself once the game has started; F2 hides it and brings it back.
class TeamDebugPanel final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        // Without the development flag nothing is subscribed, so _overlay stays empty and Update
        // does nothing.
        if (app::Launch::Current.IsDevelopment)
            On<ui::LoadingScreenHiddenMessage>([this](auto&) { Open(); });
        else
            engine::Log(engine::LogKind::Warning, "The team's tools need --dev.");
    }

    void DeInit() override
    {
        // The page belongs to the overlay's Pages and its callback uses _mode, so the subscription
        // ends before the overlay is destroyed.
        _page = {};
        _overlay.reset();
        ViewModelBehavior::DeInit();
    }

    void Open()
    {
        // The loading screen may be hidden more than once. A second message must not replace the
        // overlay while _page is subscribed to it.
        if (_overlay)
            return;
        _overlay.emplace(engine::Runtime::Current());
        _page = _overlay->Pages.Subscribe([this] {
            const overlay::Area area({8, 96}, {320, 200});
            overlay::Label("Debug commands for Team Cheats (F2)");
            engine::Guard([this] { _mode.PrintStaticContent(); });
        });
        _overlay->Show(true);
    }

    void Update(float) override
    {
        if (_overlay && engine::Input::Current().WentDownKey(engine::Key::F2))
            _overlay->Show(!_overlay->IsShown());
    }

    TeamDebugMode _mode;
    std::optional<engine::Overlay> _overlay;
    engine::Subscription _page;
};

const engine::Table TeamDebugPanel::kTable =
    engine::Describe<TeamDebugPanel, ui::ViewModelBehavior>("TeamDebugPanel");

}
}
