#pragma once

#include "club/look/PlayerPortraitViewModel.h"
#include "engine/canvas/Label.h"
#include "model/club/VOPlayer.h"

#include <array>
#include <string>
#include <vector>

namespace ui {
class ProgressBar;
}

namespace club {

class IPlayerManager;

// Returns the five stats of a footballer in the order in which all screens show them.
const std::array<PlayerStat, 5>& GetStatOrder(const VOPlayer& player);
// Returns the stat's name as keys and sprites have it: "pace".
std::string StatKey(PlayerStat stat);
std::string StatIcon(PlayerStat stat);
// Returns 0 for a stat that the map lacks.
int StatIn(const std::map<PlayerStat, int>& stats, PlayerStat stat);

// Shows one stat as a picture and a number, on styles/StatValue. Name and Maximum are optional parts.
class HorizontalStatInfoViewModel final : public engine::Component {
public:
    void SetStatValue(PlayerStat stat, int current, int maximum);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Label> _name, _current, _maximum;
};

// Fills a footballer's card: styles/PlayerCard, PackCard, PlayerFace or PlayerToken. Each style
// has only some of the parts.
//     card.Show(*player);
class PlayerCard final : public engine::Component {
public:
    // `kit` is needed only for a footballer of another club.
    void Show(const VOPlayer& player, const engine::Ref<VOAvatar>& kit = {});

    static const engine::Table kTable;

private:
    void ShowCondition(const VOPlayer& player);

    engine::Handle<engine::Image> _card; // Its colour is his quality.
    engine::Handle<PlayerPortraitViewModel> _portrait;
    engine::Handle<engine::Label> _level, _name, _lastName, _stamina, _contract;
    engine::Handle<engine::Object> _keeper, _star, _sparkle;
    engine::Handle<engine::Image> _status; // The one thing that he needs most.
    engine::Handle<ui::ProgressBar> _staminaBar;
    std::vector<engine::Handle<HorizontalStatInfoViewModel>> _stats;
    core::EnsuredService<IPlayerManager> _players;
};

std::string LastNameOf(const VOPlayer& player); // Returns it without markup.

}
