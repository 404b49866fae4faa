#include "app/account/UserManager.h"
#include "club/PlayerManager.h"
#include "club/TeamManager.h"
#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "economy/PriceTexts.h"
#include "engine/canvas/Control.h"
#include "match_flow/MatchManager.h"
#include "match_flow/search/MatchSearch.h"
#include "model/app/Settings.h"
#include "model/match_flow/ResultChanges.h"
#include "triggers/ActionViewModel.h"
#include "ui/BaseWindow.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"
#include "ui/text/LocalizedLabel.h"
#include "ui/widgets/ProgressBar.h"

#include <algorithm>

namespace match_flow {
namespace {

using core::Loca;

// How hard a match is, by its stake. One above the last tier counts as easy and has no star.
struct Tier {
    int64_t MostStake;
    const char* Name;
};
constexpr Tier kTiers[] = {{100, "easy"}, {1000, "intermediate"}, {10000, "hard"}};

// The card of one kind of quick match: what it costs, what it gives, and how far its extra reward is.
class MatchViewModel final : public ui::ViewModelBehavior, public ui::ILocaTokenProvider {
public:
    void UpdateData(const engine::Ref<VOMatchTemplate>& match)
    {
        _template = match;
        _name->SetText(Loca::Get(match->NameKey()));
        _rules->SetText(Loca::Get(match->RulesKey()));
        ShowRewards(*_winRewards, match->WinRewards);
        ShowRewards(*_participationRewards, match->ParticipationRewards);
        _startText->SetText(match->Price.Sum() == 0 ? Loca::Get("match_selection_window_button_start_free")
                                                    : Loca::Get("match_selection_window_button_start",
                                                        {{"price", economy::StringWithIcons(match->Price)}}));
        const bool isAffordable =
            economy::CheckPrice(_changes->Club(), match->Price) == economy::PaymentFailure::None;
        _startPlate->SetColour(ui::StyleColour(isAffordable ? "secondary" : "raised"));
        _startText->SetColour(ui::StyleColour(isAffordable ? "text" : "warning"));
        _guide->SetActive(match->Price.Sum() == 0);
        _draw->GetObject().SetActive(match->Price.Sum() > 0);
        _draw->SetText(
            Loca::Get("match_selection_window_draw", {{"price", economy::StringWithIcons(match->Price)}}));
        ShowTier();
        ShowProgress();
    }

    core::LocaTokens LocaTokens() const override { return {{"price", _template->Price.Sum()}}; }

    void StartClicked() { GetObject().SendUpwards("OnMatchStartClicked", _template); }

    static const engine::Table kTable;

private:
    static void ShowRewards(ui::ListConfig& list, const std::vector<triggers::VOActionWithChance>& rewards)
    {
        list.Show<triggers::ActionViewModel>(rewards, [](auto& row, auto& reward) { row.Show(reward); });
    }

    void ShowTier()
    {
        const auto found = std::ranges::lower_bound(kTiers, _template->Price.Sum(), {}, &Tier::MostStake);
        const bool hasStar = found != std::end(kTiers);
        const size_t tier = hasStar ? found - kTiers : 0;
        _cupTypeTitle->SetText(
            Loca::Get(std::string("match_selection_window_cup_title_") + kTiers[tier].Name));
        _cupStar->GetObject().SetActive(hasStar);
        _cupStar->SetColour(_tierColours.at(tier));
        _card->SetColour(_tierColours.at(tier));
        _card->SetSecond(_tierFields.at(tier));
    }

    void ShowProgress()
    {
        const int target = _template->RequiredMatchesWon;
        const int current = target > 0 ? RatingOf(_changes->Club(), _template->Id).MatchesWon % target : 0;
        _matchesWonBar->UpdateCurrentAndMaxAmount(static_cast<float>(current), static_cast<float>(target));
        _matchesWonText->SetText(
            Loca::Get("match_selection_win_count", {{"current", current}, {"target", target}}));
        _cupWonReward->Show(_template->MatchesWonReward);
    }

    engine::Handle<engine::Label> _name, _rules, _draw, _startText, _cupTypeTitle, _matchesWonText;
    engine::Handle<engine::Image> _card, _cupStar, _startPlate;
    std::vector<engine::Colour> _tierColours, _tierFields; // the two colours of the card, by tier
    engine::Handle<ui::ListConfig> _winRewards, _participationRewards;
    engine::Handle<ui::ProgressBar> _matchesWonBar;
    engine::Handle<triggers::ActionViewModel> _cupWonReward;
    engine::Handle<engine::Object> _guide; // The hand of the tutorial points at the free duel alone.
    engine::Ref<VOMatchTemplate> _template;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table MatchViewModel::kTable =
    engine::Describe<MatchViewModel, ui::ViewModelBehavior>("MatchViewModel",
        {
            {"Name", &MatchViewModel::_name},
            {"Rules", &MatchViewModel::_rules},
            {"Draw", &MatchViewModel::_draw},
            {"StartText", &MatchViewModel::_startText},
            {"StartPlate", &MatchViewModel::_startPlate},
            {"CupTypeTitle", &MatchViewModel::_cupTypeTitle},
            {"CupStar", &MatchViewModel::_cupStar},
            {"Guide", &MatchViewModel::_guide},
            {"Card", &MatchViewModel::_card},
            {"TierColours", &MatchViewModel::_tierColours},
            {"TierFields", &MatchViewModel::_tierFields},
            {"WinRewards", &MatchViewModel::_winRewards},
            {"ParticipationRewards", &MatchViewModel::_participationRewards},
            {"MatchesWonBar", &MatchViewModel::_matchesWonBar},
            {"MatchesWonText", &MatchViewModel::_matchesWonText},
            {"CupWonReward", &MatchViewModel::_cupWonReward},
        },
        {{"StartClicked", &MatchViewModel::StartClicked}});

// The quick matches, from the cheapest to the dearest.
class MatchSelectionWindow final : public ui::BaseWindow {
public:
    void OnMatchStartClicked(const engine::Ref<VOMatchTemplate>& match)
    {
        const economy::PaymentFailure failure = economy::CheckPrice(_changes->Club(), match->Price);
        if (failure != economy::PaymentFailure::None) {
            _payments->ShowFailMessage(failure, match->Price);
            return;
        }
        // The remedies for the lineup may cost what was meant for the stake, so all is checked again.
        const auto again = [self = engine::Handle(this), match] {
            if (self && self->IsOpen())
                self->OnMatchStartClicked(match);
        };
        if (!_teamManager->ValidateTeamForMatch(club::ITeamManager::Popup::Show, again))
            _matchManager->SearchMatch(match);
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        if (!_userManager->User()->Settings->UsernameValidated)
            _userManager->EditUserName(app::IUserManager::Abort::Refused);
        _playerManager->HandleTeamLimit(WindowType());
        _search->PrepareSearchMatch();
        On<economy::BalanceChanged>([this](auto&) { Refresh(); });
        Refresh();
    }

    void DeInit() override
    {
        if (_search.Ensured())
            _search->UnPrepareSearchMatch();
        BaseWindow::DeInit();
    }

    void Refresh()
    {
        std::vector<engine::Ref<VOMatchTemplate>> matches = _matchManager->Templates();
        std::ranges::stable_sort(matches, {}, [](const auto& match) { return match->Price.Sum(); });
        _matchList->Show<MatchViewModel>(matches, [](auto& card, auto& match) { card.UpdateData(match); });
    }

    engine::Handle<ui::ListConfig> _matchList;
    core::EnsuredService<app::IUserManager> _userManager;
    core::EnsuredService<club::IPlayerManager> _playerManager;
    core::EnsuredService<club::ITeamManager> _teamManager;
    core::EnsuredService<economy::IPaymentManager> _payments;
    core::EnsuredService<IMatchManager> _matchManager;
    core::EnsuredService<IMatchSearch> _search;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table MatchSelectionWindow::kTable = engine::Describe<MatchSelectionWindow, ui::BaseWindow>(
    "MatchSelectionWindow", {{"MatchList", &MatchSelectionWindow::_matchList}},
    {{"OnMatchStartClicked", &MatchSelectionWindow::OnMatchStartClicked}});

}
}
