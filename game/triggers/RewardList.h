#pragma once

#include "feedback/effects/VisualEffects.h"
#include "feedback/popups/NotificationData.h"
#include "triggers/ActionDisplay.h"
#include "triggers/ActionViewModel.h"
#include "ui/lists/SwipeList.h"

// Rewards as cards on pages, as styles/RewardPages has them.
namespace triggers {

inline void ShowRewards(
    ui::SwipeListConfig& list, const VisualizableActions& rewards, ActionViewModel::Look look)
{
    list.Show<ActionViewModel>(rewards, [look](auto& card, auto& reward) { card.Show(reward, look); });
}

// Returns the closing action of a popup that lets its rewards fly to where they are kept.
inline feedback::NotificationDelegate FlyWhenClosed(
    core::IMessageBus& bus, const VisualizableActions& rewards)
{
    return [&bus, rewards](auto&) {
        for (const auto& reward : rewards)
            PlayExecuteEffect(bus, *reward, feedback::kScreenMiddle);
    };
}

}
