#include "club/PlayerManager.h"
#include "club/PlayerNotificationData.h"
#include "club/look/AvatarView.h"
#include "club/players/PlayerCard.h"
#include "club/players/PlayerDialogs.h"
#include "core/Localization.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/sound/Sounds.h"
#include "model/club/SquadChanges.h"
#include "net/Changes.h"
#include "ui/Pieces.h"

namespace club {
namespace {

using core::Loca;

// Celebrates a footballer's new level. It closes by itself, and the popup for his new points follows.
class PlayerLevelUpNotification final : public feedback::AbstractNotification<PlayerLevelUpNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const PlayerLevelUpNotificationData& data) override
    {
        const engine::Ref<VOPlayer> player = data.Player;
        _avatarView->Show(player->Avatar);
        _playerNameText->SetText(Loca::Get("player_level_up_name",
            {{"name", engine::WithoutMarkup(player->Name)}, {"level", player->Level}}));
        _onClose = [player](auto&) { ShowSkillPoints(player); };
    }

    void Init() override
    {
        AbstractNotification::Init();
        feedback::Sounds::PlaySound(feedback::Sounds::PLAYER_LEVEL_UP);
        StartRoutine(Cheer());
    }

    engine::Routine Cheer()
    {
        co_await engine::Seconds(0.5f);
        feedback::EffectsHelper::PlayParticles(
            *_bus.Service(), "LevelUp3DEffect", _avatarView->Transform().Position());
        const float seconds = _avatarView->Play("cheer_special");
        co_await engine::Seconds(seconds);
        Close();
    }

    engine::Handle<AvatarView> _avatarView;
    engine::Handle<engine::Label> _playerNameText;
};

const engine::Table PlayerLevelUpNotification::kTable =
    engine::Describe<PlayerLevelUpNotification, feedback::BaseNotification>("PlayerLevelUpNotification",
        {
            {"AvatarView", &PlayerLevelUpNotification::_avatarView},
            {"PlayerNameText", &PlayerLevelUpNotification::_playerNameText},
        });

// Asks what becomes of a footballer whose career is over. One whom the lineup needs can be swapped for a
// talent instead of being sold.
class PlayerRetiredNotification final : public feedback::AbstractNotification<PlayerRetiredNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const PlayerRetiredNotificationData& data) override
    {
        _player = data.Player;
        _onClose = data.OnClose;
        const bool maySell = _players->MaySellPlayer(*_player);
        _card->Show(*_player);
        _frame->SetTitle(
            Loca::Get("popup_player_retired_title", {{"name", engine::WithoutMarkup(_player->Name)}}));
        _frame->SetText(Loca::Get(
            maySell ? "popup_player_retired_content_may_sell" : "popup_player_retired_content_may_not_sell"));
        _sellButton->SetActive(maySell);
        _talentButton->SetActive(!maySell);
    }

    void OnSell() { Answer(AskToSell); }
    void OnExtend() { Answer(AskToExtendCareer); }
    void OnTalent()
    {
        Answer([this](auto& player) { _changes->Make(ExchangeWithTalentCommand{.Id = player->Id}); });
    }

    // A second press, while the popup fades, does nothing.
    template <class F>
    void Answer(F action)
    {
        if (!IsOpen())
            return;
        const engine::Ref<VOPlayer> player = _player;
        Close();
        action(player);
    }

    engine::Handle<PlayerCard> _card;
    engine::Handle<engine::Object> _sellButton, _talentButton;
    engine::Ref<VOPlayer> _player;
    core::EnsuredService<IPlayerManager> _players;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table PlayerRetiredNotification::kTable =
    engine::Describe<PlayerRetiredNotification, feedback::BaseNotification>("PlayerRetiredNotification",
        {
            {"Card", &PlayerRetiredNotification::_card},
            {"SellButton", &PlayerRetiredNotification::_sellButton},
            {"TalentButton", &PlayerRetiredNotification::_talentButton},
        },
        {
            {"OnSell", &PlayerRetiredNotification::OnSell},
            {"OnTalent", &PlayerRetiredNotification::OnTalent},
            {"OnExtend", &PlayerRetiredNotification::OnExtend},
        });

}
}
