/*
 * Shows the achievements that the local platform hands over in a PlatformAchievementsWindowAction.
 * The window passes each entry to a row, and the row decides between a fraction and a plain word
 * for its state. The entries are copies made when the platform asked for the window, so a later
 * change on the platform shows only when a new action arrives.
 */
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "net/Changes.h"
#include "tasks/achievements/LocalGamesPlatform.h"
#include "ui/Pieces.h"
#include "ui/lists/SwipeList.h"
#include "ui/widgets/ProgressBar.h"

namespace tasks {
namespace {

class PlatformAchievementRow final : public engine::Component {
public:
    void Show(const PlatformAchievement& achievement)
    {
        _name->SetText(achievement.Name);
        _cup->SetActive(achievement.IsUnlocked);
        _bar->GetObject().SetActive(achievement.IsIncremental());
        ui::SetAmount(_bar, achievement.CurrentSteps, achievement.TotalSteps);
        // Only an unfinished achievement with steps shows a fraction, such as 3 of 10. One that is
        // unlocked, or has no steps, gets a word instead.
        if (achievement.IsUnlocked || !achievement.IsIncremental())
            _state->SetText(
                core::Loca::Get(achievement.IsUnlocked ? "platform_unlocked" : "platform_locked"));
        else
            _state->SetText(ui::Fraction(achievement.CurrentSteps, achievement.TotalSteps));
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _name, _state;
    engine::Handle<engine::Object> _cup;
    engine::Handle<ui::ProgressBar> _bar;
};

// The screen of the local platform. While it lists nothing, it says from which level it fills.
class PlatformAchievementsWindow final : public ui::WindowFor<PlatformAchievementsWindowAction> {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        // The same constant decides in InitializeSelf of the platform manager whether the platform
        // is set up, so the text and that test name one level.
        const float level = core::EnsuredService<net::IChanges>()->Club().Templates->Constant(
            "mobile_achievements_min_level");
        _emptyText->SetText(
            core::Loca::Get("platform_achievements_empty", {{"level", engine::ToInt32(level)}}));
        OnWindowActionChanged();
    }

    // Init calls this too, so the first opening and a later change of action fill the list the
    // same way. A missing action gives an empty list.
    void OnWindowActionChanged() override
    {
        _list->Show<PlatformAchievementRow>(
            _windowAction ? _windowAction->Achievements : std::vector<PlatformAchievement>(),
            [](auto& row, auto& achievement) { row.Show(achievement); });
    }

    engine::Handle<ui::SwipeListConfig> _list;
    engine::Handle<engine::Label> _emptyText;
};

const engine::Table PlatformAchievementRow::kTable =
    engine::Describe<PlatformAchievementRow, engine::Component>("PlatformAchievementRow",
        {
            {"Name", &PlatformAchievementRow::_name},
            {"State", &PlatformAchievementRow::_state},
            {"Cup", &PlatformAchievementRow::_cup},
            {"Bar", &PlatformAchievementRow::_bar},
        });

const engine::Table PlatformAchievementsWindow::kTable =
    engine::Describe<PlatformAchievementsWindow, ui::BaseWindow>("PlatformAchievementsWindow",
        {{"List", &PlatformAchievementsWindow::_list},
            {"EmptyText", &PlatformAchievementsWindow::_emptyText}});

}
}
