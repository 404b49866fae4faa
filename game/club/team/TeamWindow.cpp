#include "club/LookManagers.h"
#include "club/PlayerManager.h"
#include "club/TeamManager.h"
#include "club/look/EmblemViewModel.h"
#include "club/players/PlayerCard.h"
#include "club/players/PlayerDetailViewModel.h"
#include "club/players/PlayerDialogs.h"
#include "club/team/FormationViewModel.h"
#include "club/team/PlayerDragSource.h"
#include "core/GameConstants.h"
#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "engine/base/Text.h"
#include "feedback/popups/PopupMessages.h"
#include "guidance/tips/TipManager.h"
#include "model/club/ClubMessages.h"
#include "model/club/PlayerRules.h"
#include "model/club/SquadChanges.h"
#include "net/BatchManager.h"
#include "ui/Colours.h"
#include "ui/Destinations.h"
#include "ui/Pieces.h"
#include "ui/lists/SwipeList.h"
#include "ui/widgets/NewIndicator.h"

#include <algorithm>
#include <set>

namespace club {
namespace {

using core::Loca;

constexpr const char* kLineupHand = "lineup";
constexpr const char* kSkillPoints = "AddSkillPointsNotification";

// One entry of the squad's list: a footballer, a free place, or the last entry, which buys more places.
struct PlayerSlotData {
    engine::Ref<VOPlayer> Player;
    bool UseAsExtendButton = false;
};

// Shows one such entry. A press on a footballer is reported upwards as "OnPlayerClicked".
class PlayerSlotViewModel final : public engine::Component {
public:
    struct Marks {
        bool InTeam = false;
        bool IsChosen = false;
        bool IsNew = false;
    };

    void SetData(const PlayerSlotData& data, Marks marks)
    {
        _dragSource->Player = data.Player;
        _card->GetObject().SetActive(static_cast<bool>(data.Player));
        _extend->SetActive(data.UseAsExtendButton);
        _free->SetActive(!data.Player && !data.UseAsExtendButton);
        if (!data.Player)
            return;
        _card->Show(*data.Player);
        _inTeam->SetActive(marks.InTeam);
        _chosen->SetActive(marks.IsChosen);
        _new->SetActive(marks.IsNew);
    }

    static const engine::Table kTable;

private:
    void OnClick() { GetObject().SendUpwards("OnPlayerClicked", engine::Ref<VOPlayer>(_dragSource->Player)); }

    engine::Handle<PlayerCard> _card;
    engine::Handle<PlayerDragSource> _dragSource;
    engine::Handle<engine::Object> _free, _extend, _inTeam, _chosen, _new;
};

const engine::Table PlayerSlotViewModel::kTable =
    engine::Describe<PlayerSlotViewModel, engine::Component>("PlayerSlotViewModel",
        {
            {"Card", &PlayerSlotViewModel::_card},
            {"DragSource", &PlayerSlotViewModel::_dragSource},
            {"Free", &PlayerSlotViewModel::_free},
            {"Extend", &PlayerSlotViewModel::_extend},
            {"InTeam", &PlayerSlotViewModel::_inTeam},
            {"Chosen", &PlayerSlotViewModel::_chosen},
            {"New", &PlayerSlotViewModel::_new},
        },
        {{"OnClick", &PlayerSlotViewModel::OnClick}});

// The squad, the lineup and all about one footballer. The player cannot leave while a place is empty.
class TeamWindow final : public ui::BaseWindow {
public:
    void OnCloseClicked() override
    {
        if (!_team->ValidateActiveTeam()) {
            ShowPopup(Loca::Get("popup_team_not_enough_players_text"),
                Loca::Get("popup_team_not_enough_players_title"));
            return;
        }
        core::EnsuredService<net::IBatchManager>()->ExecuteLazyBatchNow();
        _bus->Publish(feedback::CloseCurrentPopupMessage{{this}, /*ClearQueue=*/false});
        BaseWindow::OnCloseClicked();
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        On<RefreshPlayersMessage>([this](auto&) { RefreshPlayers(); });
        On<FieldPlayerSlotChangedMessage>([this](auto& message) {
            RefreshPlayers();
            OnPlayerSelectedInFormationView(message.NewPlayer);
        });
        const auto isSkillPoints = [](auto& message) { return message.PopupType == kSkillPoints; };
        On<feedback::PopupOpenedMessage>([this](auto&) { _pointsToGive = PointsToGive(); }, isSkillPoints);
        On<feedback::PopupClosedMessage>(
            [this](auto&) {
                if (PointsToGive() < _pointsToGive)
                    Choose(nullptr);
                RefreshPlayers();
            },
            isSkillPoints);
        On<guidance::ShowTutorialMenuHandMessage>([this](auto& message) {
            if (message.HandId == kLineupHand && message.Activate)
                RevealBestSubstitute();
        });

        _unseen.clear();
        for (const engine::Ref<VOPlayer>& player : _players->GetNewUserPlayers())
            _unseen.insert(player->Id);
        ShowLook();
        RefreshPlayers();
        if (!_detailView->Player() && !_players->GetUserPlayers().empty()) {
            _chosen = _players->GetUserPlayers().front();
            _detailView->SetPlayer(_chosen);
            RefreshCards();
        }
        if (core::EnsuredService<guidance::ITutorialHandActivityProvider>()->IsHandActive(kLineupHand))
            RevealBestSubstitute();
        StartTimer(1);
    }

    void LateInit() override
    {
        BaseWindow::LateInit();
        _players->ResetNewPlayers();
    }

    // Stamina returns while the window is open.
    void OnTimerTick() override { RefreshCards(); }

    void ShowLook()
    {
        const app::GetUserResponse& user = *_changes->Club().User;
        const VOAvatarEquipment& shirt = *user.Avatar->Shirt;
        _emblemEditorButtonIcon->SetEmblem(user.Emblem);
        _teamEditorButtonIcon->SetColour(ui::ColourOf(shirt.PrimaryColour));
        _teamEditorButtonIcon->SetSecond(ui::ColourOf(shirt.SecondaryColour));

        const core::EnsuredService<IColourManager> colours;
        _newEmblem->SetActive(!colours->GetNewColours(ColourCategory::Emblem).empty()
            || !core::EnsuredService<IEmblemManager>()->GetNewParts().empty());
        _newKit->SetActive(!colours->GetNewColours(ColourCategory::Avatar).empty()
            || !core::EnsuredService<IAvatarManager>()->GetNewParts().empty());
    }

    void RefreshPlayers()
    {
        std::vector<engine::Ref<VOPlayer>> players = _players->GetUserPlayers();
        std::ranges::stable_sort(players, std::greater(), [&](const engine::Ref<VOPlayer>& player) {
            return std::pair(_team->IsPlayerInTeam(*player), player->Level);
        });
        const int count = static_cast<int>(players.size()), limit = _changes->Club().User->PlayerLimit;
        _entries.clear();
        for (const engine::Ref<VOPlayer>& player : players)
            _entries.push_back({player});
        _entries.resize(static_cast<size_t>(std::max(count, limit)));
        _entries.push_back({.UseAsExtendButton = true});

        // A footballer who has been sold is neither chosen nor shown any more.
        const auto inSquad = [&](const engine::Ref<VOPlayer>& player) {
            return player ? _players->GetUserPlayer(player->Id) : nullptr;
        };
        _chosen = inSquad(_chosen);
        // Who plays on instead of retiring has his details again.
        _detailView->SetPlayer(_chosen && !IsRetired(*_chosen) ? _chosen : inSquad(_detailView->Player()));
        _teamListConfig->Show<PlayerSlotViewModel>(
            _entries,
            [this](auto& row, const PlayerSlotData& entry) { row.SetData(entry, MarksOf(entry.Player)); },
            ui::ListPlace::Keep);
        _formation->Refresh(_chosen);
        ui::SetText(_playerLimit, ui::Fraction(count, limit),
            _players->PlayerLimitReached() ? ui::Tone::Warning : ui::Tone::Normal);
    }

    // How many points the whole squad has earned and not yet spread over its stats.
    int PointsToGive() const
    {
        int points = 0;
        for (const engine::Ref<VOPlayer>& player : _players->GetUserPlayers())
            points += player->AvailableStatPoints;
        return points;
    }

    // The hand that teaches the line-up drags from the right end of the list, where he then stands.
    void RevealBestSubstitute()
    {
        const auto entry = std::ranges::find_if(
            _entries, [this](const PlayerSlotData& data) { return !MarksOf(data.Player).InTeam; });
        _teamListConfig->JumpToItem(static_cast<int>(entry - _entries.begin()));
    }

    PlayerSlotViewModel::Marks MarksOf(const engine::Ref<VOPlayer>& player) const
    {
        if (!player)
            return {};
        return {_team->IsPlayerInTeam(*player), player == _chosen, _unseen.contains(player->Id)};
    }

    void RefreshCards()
    {
        _teamListConfig->Refresh();
        _formation->Refresh(_chosen);
    }

    // For a retired footballer a popup takes the place of the details.
    void Choose(const engine::Ref<VOPlayer>& player)
    {
        const bool isRetired = player && IsRetired(*player);
        _chosen = player;
        _detailView->SetPlayer(isRetired ? nullptr : player);
        if (player)
            _unseen.erase(player->Id);
        RefreshCards();
        if (isRetired)
            ShowRetired(player);
    }

    // A second press ends the choice, and leaves his details where they are.
    void OnPlayerClicked(const engine::Ref<VOPlayer>& player)
    {
        if (player != _chosen || IsRetired(*player)) {
            Choose(player);
            return;
        }
        _chosen = nullptr;
        RefreshCards();
    }

    void OnPlayerSelectedInFormationView(const engine::Ref<VOPlayer>& player)
    {
        const auto entry = std::ranges::find(_entries, player, &PlayerSlotData::Player);
        _teamListConfig->JumpToItem(static_cast<int>(entry - _entries.begin()));
        Choose(player);
    }

    void IncreasePlayerLimitClicked()
    {
        core::EnsuredService<economy::IPaymentManager>()->ShowConfirmationPopup(IncreasePlayerLimitRequest{},
            {Loca::Get("increase_player_limit_title"),
                Loca::Get("increase_player_limit_content",
                    {{"amount", engine::ToInt32(core::Const::Get("player_limit_increase"))}}),
                "icon_team"});
    }

    void OnBuyPlayerClicked()
    {
        ui::OpenWindow(
            *_bus.Service(), "BoosterWindow", {}, ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance);
    }
    void OnEmblemClicked()
    {
        ui::OpenWindow(*_bus.Service(), "EmblemEditorWindow", {}, ui::WindowMode::ShowOverlay);
    }
    void OnTeamAvatarClicked()
    {
        ui::OpenWindow(*_bus.Service(), "TeamAvatarEditorWindow", {}, ui::WindowMode::ShowOverlay);
    }

    engine::Handle<ui::SwipeListConfig> _teamListConfig;
    engine::Handle<FormationViewModel> _formation;
    engine::Handle<PlayerDetailViewModel> _detailView;
    engine::Handle<engine::Label> _playerLimit;
    engine::Handle<EmblemViewModel> _emblemEditorButtonIcon;
    engine::Handle<engine::Image> _teamEditorButtonIcon;
    engine::Handle<engine::Object> _newEmblem, _newKit;

    std::vector<PlayerSlotData> _entries;
    engine::Ref<VOPlayer> _chosen; // He has the frame, in the list and on the pitch.
    std::set<core::MongoId> _unseen; // These were new when the window opened, and were not chosen since.
    int _pointsToGive = 0; // when the popup that spreads them opened
    core::EnsuredService<IPlayerManager> _players;
    core::EnsuredService<ITeamManager> _team;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table TeamWindow::kTable = engine::Describe<TeamWindow, ui::BaseWindow>("TeamWindow",
    {
        {"TeamListConfig", &TeamWindow::_teamListConfig},
        {"Formation", &TeamWindow::_formation},
        {"DetailView", &TeamWindow::_detailView},
        {"PlayerLimit", &TeamWindow::_playerLimit},
        {"EmblemEditorButtonIcon", &TeamWindow::_emblemEditorButtonIcon},
        {"TeamEditorButtonIcon", &TeamWindow::_teamEditorButtonIcon},
        {"NewEmblem", &TeamWindow::_newEmblem},
        {"NewKit", &TeamWindow::_newKit},
    },
    {
        {"OnPlayerClicked", &TeamWindow::OnPlayerClicked},
        {"OnPlayerSelectedInFormationView", &TeamWindow::OnPlayerSelectedInFormationView},
        {"IncreasePlayerLimitClicked", &TeamWindow::IncreasePlayerLimitClicked},
        {"OnBuyPlayerClicked", &TeamWindow::OnBuyPlayerClicked},
        {"OnEmblemClicked", &TeamWindow::OnEmblemClicked},
        {"OnTeamAvatarClicked", &TeamWindow::OnTeamAvatarClicked},
    });

// Counts the new footballers on the button that leads to the team.
class TeamWindowNewIndicator final : public ui::NewIndicator {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        NewIndicator::Init();
        On<RefreshPlayersMessage>([this](auto&) { Refresh(); });
    }

    int CountNew() const override
    {
        return _players.Ensured() ? static_cast<int>(_players->GetNewUserPlayers().size()) : 0;
    }

    core::EnsuredService<IPlayerManager> _players;
};

const engine::Table TeamWindowNewIndicator::kTable =
    engine::Describe<TeamWindowNewIndicator, ui::NewIndicator>("TeamWindowNewIndicator");

}
}
