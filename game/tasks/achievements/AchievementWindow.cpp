/*
 * Fills the achievement window and the counter on the button that leads to it. On opening, Init
 * takes a snapshot of the achievements that are not platform-only, sorts the snapshots by SortKey
 * and gives one row to each; a row in turn builds a list of cups, one for each level. The window
 * then publishes a Visited message, and the indicator, which listens for that message type, counts
 * again. Both read the achievement manager, and neither keeps progress of its own.
 */
#include "feedback/hints/HintViewModel.h"
#include "tasks/achievements/AchievementManager.h"
#include "tasks/achievements/AchievementTrophyViewModel.h"
#include "tasks/achievements/MobilePlatformManager.h"
#include "triggers/ConditionDisplay.h"
#include "triggers/ConditionViewModel.h"
#include "ui/BaseWindow.h"
#include "ui/lists/SwipeList.h"
#include "ui/widgets/NewIndicator.h"

#include <algorithm>

namespace tasks {
namespace {

constexpr const char* HINT_TYPE = "hint_achievement_window";

// An achievement as it stood when the window opened.
struct Standing {
    AchievementLevelData Current;
    bool IsComplete;

    // Returns how near its next cup is. A complete one stands behind all others.
    float SortKey() const
    {
        if (IsComplete)
            return -1;
        // The ratio is taken in floats, since 3 of 4 would be 0 in whole numbers; here it is 0.75
        // and stands before 1 of 10 with 0.1. A level without a condition counts as 0, behind
        // those that have begun but before the complete ones.
        const AchievementTask::ConditionRef condition = Current.Achievement->FirstCondition(Current.Level);
        return condition
            ? static_cast<float>(condition->ShownProgress()) / static_cast<float>(condition->Target())
            : 0;
    }
};

// One achievement with a cup for each level, as styles/AchievementRow.
class UserAchievementViewModel final : public engine::Component {
public:
    void Show(const Standing& standing)
    {
        const auto& [achievement, current] = standing.Current;
        // A level may have no condition. Then the task text is empty, and the progress view is
        // given the null reference as well.
        const AchievementTask::ConditionRef condition = achievement->FirstCondition(current);
        _title->SetText(standing.Current.Title());
        _task->SetText(condition ? triggers::DisplayOf(condition->Template()).TaskText : "");
        _conditionProgress->SetData(condition);

        // A cup counts as won when its level lies below the current one: with three levels and
        // current 1, the cups are won, open, open. In a complete achievement the flag marks all of
        // them as won, whatever the current level says.
        std::vector<AchievementLevelInfo> levels;
        for (int level = 0; level < achievement->Template().LevelCount(); ++level)
            levels.push_back({{achievement, level}, level < current || standing.IsComplete});
        _achievementLevelsList->Show<AchievementTrophyViewModel>(
            levels, [](auto& cup, auto& level) { cup.Show(level); });
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _title, _task;
    engine::Handle<triggers::ConditionViewModel> _conditionProgress;
    engine::Handle<ui::ListConfig> _achievementLevelsList;
};

// All achievements, the nearest to its next cup first.
class AchievementWindow final : public ui::BaseWindow {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        std::vector<Standing> standings;
        for (const AchievementRef& task : _achievementManager->AllActiveAchievements()) {
            if (!task->Template().PlatformOnly)
                standings.push_back({{task, task->NextAchievementLevel()}, task->Fulfilled()});
        }
        // With std::greater the highest key comes first, and the stable sort leaves equal keys,
        // such as those of the complete ones, in the manager's order.
        std::ranges::stable_sort(standings, std::greater(), &Standing::SortKey);
        _swipeListConfig->Show<UserAchievementViewModel>(
            standings, [](auto& row, auto& standing) { row.Show(standing); });
        _hint->Show(feedback::HintConfig::Of(HINT_TYPE));
        _platformButton->SetActive(true);
        _bus->Publish(AchievementLevelNewsMessage{this, AchievementLevelNewsMessage::NewsType::Visited});
    }

    void OnShowPlatformAchievements()
    {
        core::EnsuredService<IMobilePlatformManager>()->ShowAchievementsUI();
    }

    engine::Handle<ui::SwipeListConfig> _swipeListConfig;
    engine::Handle<feedback::HintViewModel> _hint;
    engine::Handle<engine::Object> _platformButton;
    engine::Handle<engine::Object>
        _secondPlatformButton; // Only the prefab shows it, where there are two platforms.
    core::EnsuredService<IAchievementManager> _achievementManager;
};

// Counts the new cups on the button that leads to the window.
class AchievementNewIndicator final : public ui::NewIndicator {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        NewIndicator::Init();
        On<AchievementLevelNewsMessage>([this](auto&) { Refresh(); });
    }

    int CountNew() const override
    {
        // The manager is asked only when the service handle reports it as ensured. Until then the
        // count is 0.
        return _achievementManager.Ensured() ? _achievementManager->NewLevelCount() : 0;
    }

    core::EnsuredService<IAchievementManager> _achievementManager;
};

const engine::Table UserAchievementViewModel::kTable =
    engine::Describe<UserAchievementViewModel, engine::Component>("UserAchievementViewModel",
        {
            {"Title", &UserAchievementViewModel::_title},
            {"Task", &UserAchievementViewModel::_task},
            {"ConditionProgress", &UserAchievementViewModel::_conditionProgress},
            {"AchievementLevelsList", &UserAchievementViewModel::_achievementLevelsList},
        });

const engine::Table AchievementWindow::kTable =
    engine::Describe<AchievementWindow, ui::BaseWindow>("AchievementWindow",
        {
            {"SwipeListConfig", &AchievementWindow::_swipeListConfig},
            {"Hint", &AchievementWindow::_hint},
            {"PlatformButton", &AchievementWindow::_platformButton},
            {"SecondPlatformButton", &AchievementWindow::_secondPlatformButton},
        },
        {{"OnShowPlatformAchievements", &AchievementWindow::OnShowPlatformAchievements}});

const engine::Table AchievementNewIndicator::kTable =
    engine::Describe<AchievementNewIndicator, ui::NewIndicator>("AchievementNewIndicator");

}
}
