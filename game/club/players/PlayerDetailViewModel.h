#pragma once

#include "engine/canvas/Label.h"
#include "ui/ViewModelBehavior.h"

#include <vector>

namespace ui {
class ProgressBar;
}

namespace club {

class IPlayerLevelProvider;
class IPlayerManager;
class PlayerCard;
class PlayerDragSource;
class StatBar;
struct VOPlayer;

// Shows all about one footballer, on styles/PlayerDetail, with the buttons that look after him.
class PlayerDetailViewModel final : public ui::ViewModelBehavior {
public:
    const engine::Ref<VOPlayer>& Player() const { return _player; }
    // Without a footballer the panel asks the player to choose one.
    void SetPlayer(const engine::Ref<VOPlayer>& player);

    static const engine::Table kTable;

private:
    void Init() override;
    void OnTimerTick() override;

    void ShowLevel();
    void ShowStamina();
    void ShowContract();

    void OnRefill();
    void OnExtend();
    void OnGiveItem();
    void OnAddStats();
    void OnSell();

    engine::Handle<engine::Object> _occupied, _empty, _physio, _refillButton, _extendButton, _addStatsButton;
    engine::Handle<PlayerCard> _card;
    engine::Handle<PlayerDragSource> _dragSource;
    engine::Handle<engine::Label> _kind, _levelText, _staminaText, _contractText;
    engine::Handle<ui::ProgressBar> _levelBar, _staminaBar, _contractBar;
    std::vector<engine::Handle<StatBar>> _statBars;

    engine::Ref<VOPlayer> _player;
    core::EnsuredService<IPlayerManager> _players;
    core::EnsuredService<IPlayerLevelProvider> _levels;
};

}
