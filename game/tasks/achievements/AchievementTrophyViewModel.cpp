#include "tasks/achievements/AchievementTrophyViewModel.h"

#include "feedback/tooltips/ToolTipManager.h"
#include "triggers/ActionDisplay.h"
#include "triggers/ActionViewModel.h"
#include "ui/Pieces.h"

namespace tasks {

const engine::Table AchievementTrophyViewModel::kTable =
    engine::Describe<AchievementTrophyViewModel, engine::Component>("AchievementTrophyViewModel",
        {{"ActiveState", &AchievementTrophyViewModel::_activeState},
            {"InactiveState", &AchievementTrophyViewModel::_inactiveState}});

void AchievementTrophyViewModel::Show(const AchievementLevelInfo& levelInfo)
{
    _levelInfo = levelInfo;
    ui::SetIcon(_activeState, levelInfo.Fulfilled ? levelInfo.Level.CupIcon() : "");
    ui::SetIcon(_inactiveState, levelInfo.Fulfilled ? "" : levelInfo.Level.CupIcon());
}

namespace {

struct UserAchievmentToolTipConfig final : feedback::IToolTipConfig {
    std::string PrefabName() const override { return "UserAchievmentToolTip"; }

    AchievementLevelInfo LevelInfo;
};

// The title of a level and up to two of its rewards.
class UserAchievmentToolTip final : public feedback::ToolTipViewFor<UserAchievmentToolTipConfig> {
public:
    static const engine::Table kTable;

private:
    void SetData(const UserAchievmentToolTipConfig& config) override
    {
        const AchievementLevelData& level = config.LevelInfo.Level;
        _achievementTitle->SetText(level.Title());
        triggers::Actions actions = level.Template().Actions;
        for (const engine::Handle<triggers::ActionViewModel>& row : {_rewardAction, _rewardAction2}) {
            const triggers::VisualizableActions rewards = triggers::Visualizable(actions);
            row->Show(rewards.empty() ? nullptr : rewards.front());
            if (!actions.empty())
                actions.erase(actions.begin());
        }
    }

    engine::Handle<engine::Label> _achievementTitle;
    engine::Handle<triggers::ActionViewModel> _rewardAction, _rewardAction2;
};

// Opens that tooltip for the cup on its own object.
class UserAchievmentToolTipTrigger final : public feedback::BaseToolTipTrigger {
public:
    static const engine::Table kTable;

private:
    const AchievementTrophyViewModel* Trophy() const { return GetObject().Get<AchievementTrophyViewModel>(); }
    bool MayTrigger() const override { return Trophy() && Trophy()->LevelInfo().Level.Achievement; }

    void CreateToolTip(const glm::vec2& position) override
    {
        UserAchievmentToolTipConfig config;
        config.Trigger = this;
        config.LevelInfo = Trophy()->LevelInfo();
        feedback::ToolTipManager::Instance().ShowToolTip(config, position);
    }
};

const engine::Table UserAchievmentToolTip::kTable =
    engine::Describe<UserAchievmentToolTip, feedback::BaseToolTipView>("UserAchievmentToolTip",
        {
            {"AchievementTitle", &UserAchievmentToolTip::_achievementTitle},
            {"RewardAction", &UserAchievmentToolTip::_rewardAction},
            {"RewardAction2", &UserAchievmentToolTip::_rewardAction2},
        });

const engine::Table UserAchievmentToolTipTrigger::kTable =
    engine::Describe<UserAchievmentToolTipTrigger, feedback::BaseToolTipTrigger>(
        "UserAchievmentToolTipTrigger");

}
}
