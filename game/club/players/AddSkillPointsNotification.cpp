#include "club/PlayerNotificationData.h"
#include "club/TeamManager.h"
#include "club/players/PlayerCard.h"
#include "club/players/StatBar.h"
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "feedback/popups/BaseNotification.h"

#include <fmt/format.h>

namespace club {
namespace {

// Lets the player spread a footballer's earned points over his stats. Only the button spends them.
class AddSkillPointsNotification final
    : public feedback::AbstractNotification<AddSkillPointsNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const AddSkillPointsNotificationData& data) override
    {
        const VOPlayer& player = *data.Player;
        _frame->SetTitle(engine::WithoutMarkup(player.Name));
        _frame->SetText(PositionOf(player));
        _card->Show(player);
        for (size_t i = 0; i < _statBars.size(); ++i)
            _statBars[i]->Show(data.Player, GetStatOrder(player).at(i));
        _availablePoints = player.AvailableStatPoints;
        RefreshAvailablePoints(0);
    }

    std::string PositionOf(const VOPlayer& player) const
    {
        const engine::Ref<VOTeamSlot> slot = _team->GetTeamSlot(player);
        if (!slot)
            return core::Loca::Get("player_not_in_formation");
        return core::Loca::Get(fmt::format("{}_position_name_{}",
            engine::ToLower(engine::NameOf(_team->GetTeam()->Formation)), slot->Position));
    }

    void RefreshAvailablePoints(int change)
    {
        _availablePoints += change;
        _availableSkillPointsText->SetText(std::to_string(_availablePoints));
        _pointsCaption->SetText(
            core::Loca::Get(_availablePoints == 1 ? "skill_points_one_left" : "skill_points_left"));
        for (const auto& bar : _statBars)
            bar->SetAvailablePoints(_availablePoints);
    }

    void ConfirmChange()
    {
        if (!IsOpen())
            return;
        for (const auto& bar : _statBars)
            bar->Confirm();
        Close();
    }

    engine::Handle<PlayerCard> _card;
    std::vector<engine::Handle<StatBar>> _statBars;
    engine::Handle<engine::Label> _availableSkillPointsText, _pointsCaption;
    int _availablePoints = 0;
    core::EnsuredService<ITeamManager> _team;
};

const engine::Table AddSkillPointsNotification::kTable =
    engine::Describe<AddSkillPointsNotification, feedback::BaseNotification>("AddSkillPointsNotification",
        {
            {"Card", &AddSkillPointsNotification::_card},
            {"StatBars", &AddSkillPointsNotification::_statBars},
            {"AvailableSkillPointsText", &AddSkillPointsNotification::_availableSkillPointsText},
            {"PointsCaption", &AddSkillPointsNotification::_pointsCaption},
        },
        {
            {"RefreshAvailablePoints", &AddSkillPointsNotification::RefreshAvailablePoints},
            {"ConfirmChange", &AddSkillPointsNotification::ConfirmChange},
        });

}
}
