#include "core/Localization.h"
#include "tasks/achievements/AchievementManager.h"
#include "tasks/popups/CollectingNotification.h"
#include "triggers/ConditionViewModel.h"
#include "ui/lists/ListProvider.h"

namespace tasks {
namespace {

// One more cup. Its rewards are the club's already, and only fly when it closes.
class AchievementUnlockedNotification final
    : public CollectingNotification<AchievementUnlockedNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const AchievementUnlockedNotificationData& data) override
    {
        const AchievementLevelData& level = data.Unlocked;
        _popupTitle->SetText(core::Loca::Get("popup_title_achievement_unlocked"));
        _frame->SetIcon(level.CupIcon());
        _frame->SetTitle(level.Title());
        _condition->SetData(level.Achievement->FirstCondition(level.Level), {.DisplayAsFinished = true});
        _actionList->Show<triggers::ActionViewModel>(triggers::SortedForDisplay(level.Template().Actions),
            [](auto& card, auto& reward) { card.Show(reward); });
    }

    std::vector<triggers::ActionViewModel*> Cards() const override
    {
        return _actionList->Rows<triggers::ActionViewModel>();
    }

    engine::Handle<engine::Label> _popupTitle;
    engine::Handle<triggers::ConditionViewModel> _condition;
    engine::Handle<ui::ListConfig> _actionList;
};

const engine::Table AchievementUnlockedNotification::kTable =
    engine::Describe<AchievementUnlockedNotification, feedback::BaseNotification>(
        "AchievementUnlockedNotification",
        {
            {"PopupTitle", &AchievementUnlockedNotification::_popupTitle},
            {"Condition", &AchievementUnlockedNotification::_condition},
            {"ActionList", &AchievementUnlockedNotification::_actionList},
        });

}
}
