/*
 * Fills a window of several pages with the shared interface pieces, each in a range of states.
 * Init runs one Show method for each group of pieces and then turns on the first page. The data
 * comes from the current club and its product templates, and players are drawn or copied before
 * their values are changed for display. PiecesWindowOpener waits for the loading screen to hide
 * and then asks for the window by name.
 */
#include "club/look/AvatarView.h"
#include "club/look/EmblemViewModel.h"
#include "club/players/PlayerCard.h"
#include "club/players/StatBar.h"
#include "feedback/PriceDisplayConfig.h"
#include "friends/FriendsManager.h"
#include "friends/screens/FriendViewModel.h"
#include "match_flow/search/PlayerPreviewViewModel.h"
#include "model/club/PlayerGeneration.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/RewardActions.h"
#include "net/Changes.h"
#include "products/ProductViews.h"
#include "tasks/achievements/AchievementManager.h"
#include "tasks/achievements/AchievementToolTipItemViewModel.h"
#include "triggers/ActionViewModel.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"
#include "ui/lists/SwipeList.h"
#include "ui/widgets/AmountPager.h"
#include "ui/widgets/ProgressBar.h"

#include <array>
#include <tuple>

namespace devtools {
namespace {

using Player = engine::Ref<club::VOPlayer>;
using Product = engine::Ref<products::VOProductTemplate>;

// The size of the long player list. It must be at least seven, because ShowPlayers cuts its short
// lists from the first seven players.
constexpr int kManyPlayers = 1000;

constexpr const char* kProducts[] = {"product_contract_bronze", "product_drink_gold",
    "product_skill_passing_bronze", "product_star_part_09", "product_money_800", "product_kit_colour_11",
    "product_shirt_05", "product_emblem_icon_09", "product_star_11"};

// Seven rewards with different kinds of action. Two have a chance below 100, namely 20 and 5, so
// that the chance lists have something other than certain rewards to show.
constexpr std::string_view kRewards = R"([
    {"chance": 100, "action": {"type": "GrantBalanceAction", "amount": 1500, "currency": "Default"}},
    {"chance": 100, "action": {"type": "GrantXpAction", "amount": 40}},
    {"chance": 20, "action": {"type": "AddProductAction", "amount": 2, "product_id": "product_booster_key"}},
    {"chance": 100, "action": {"type": "AddProductAction", "amount": 3, "product_id": "product_star_part_04"}},
    {"chance": 100, "action": {"type": "AddProductAction", "amount": 1, "product_id": "product_kit_colour_06"}},
    {"chance": 5, "action": {"type": "AddBoosterAction", "amount": 1, "booster_id": "booster_gold"}},
    {"chance": 100, "action": {"type": "AddRandomProductOfCategoryAction", "amount": 2, "category": "contract"}}
])";

// Shows the shared pieces in all their states, filled from the game's templates: ./play --scene scenes/kit.
class PiecesWindow final : public ui::BaseWindow {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        ShowPlayers();
        ShowProducts();
        ShowRewards();
        ShowAchievementLevels();
        ShowAmounts();
        ShowStats();
        ShowClub();
        ShowFriendSlots();
        // Comes after the pieces are filled, and leaves only the first page active.
        ShowPage(0);
    }

    // Activates the page with this index and deactivates the others. An index outside the list,
    // such as -1, matches no page and so hides them all.
    void ShowPage(int index)
    {
        for (size_t i = 0; i < _pages.size(); ++i)
            _pages[i]->SetActive(static_cast<int>(i) == index);
    }

    // Switches on a part that the screens switch on themselves, where the card's style has it.
    static void Mark(const engine::Component& card, const char* part, bool isShown)
    {
        ui::SetShown(card.GetObject().FindChild(part), isShown);
    }

    // The footballers are drawn with a copy of the record, so that the club's own random numbers stay
    // untouched.
    std::vector<Player> DrawPlayers() const
    {
        model::Club club = _changes->Club();
        // Copying the club alone would still share the user record through its reference, so the
        // record is replaced by a copy of its own before players are drawn.
        club.User = engine::MakeRef<app::GetUserResponse>(*club.User);
        std::vector<Player> players;
        for (const char* star : {"product_star_01", "product_star_11"})
            players.push_back(club::CreateSpecialPlayer(club, products::ProductOf(club, star)));
        constexpr const char* kKinds[] = {"product_defender_bronze", "product_goalkeeper_silver",
            "product_forward_gold", "product_midfielder_silver", "product_goalkeeper_bronze"};
        // The two star players are already in the list, so this adds 998 more and goes round the
        // five kinds. Index 2 is the bronze defender, 3 the silver goalkeeper, 4 the golden
        // forward, and index 7 is a bronze defender again.
        for (int i = 0; players.size() < kManyPlayers; ++i)
            players.push_back(
                club::CreatePlayer(club, products::ProductOf(club, kKinds[i % std::size(kKinds)])));
        // Clears the free points of every player first, so that the one set below is the only
        // player with points to spend.
        for (const Player& player : players)
            player->AvailableStatPoints = 0;
        // The special states sit at indices 2 to 5, within the seven players of the short lists:
        // no stamina, all matches of the current contract played, two free points, and as many
        // matches played as the longest contract allows.
        players[2]->CurrentStamina = 0;
        players[3]->MatchesPlayed = players[3]->CurrentContractTime;
        players[4]->AvailableStatPoints = 2;
        players[5]->MatchesPlayed = players[5]->MaxContractTime;
        return players;
    }

    void ShowPlayers()
    {
        const std::vector<Player> players = DrawPlayers();
        const auto fill = [](club::PlayerCard& card, const Player& player) { card.Show(*player); };
        for (const auto& list : _playerLists) {
            // The short lists show the first seven players. Cards 0 to 2 are marked as in the
            // team, card 1 is also the chosen one, so the two marks can be seen together, and card
            // 6 is new.
            list->Show<club::PlayerCard>(std::vector(players.begin(), players.begin() + 7),
                [](club::PlayerCard& card, const Player& player, int index) {
                    card.Show(*player);
                    Mark(card, "InTeam", index < 3);
                    Mark(card, "Chosen", index == 1);
                    Mark(card, "New", index == 6);
                });
        }
        _manyPlayers->Show<club::PlayerCard>(players, fill);
    }

    void ShowProducts()
    {
        // The marks go by position and not by product, so in each list that uses this the first
        // card is chosen and the second is new.
        const auto fill = [this](products::ProductCardView& card, const char* id, int index) {
            card.Show(products::FindProduct(_changes->Club(), id));
            Mark(card, "Chosen", index == 0);
            Mark(card, "New", index == 1);
        };
        for (const auto& list : _productLists)
            list->Show<products::ProductCardView>(kProducts, fill);
        _parts->Show<products::ProductCardView>(
            std::array{"product_star_part_01", "product_star_part_09"}, fill);
    }

    void ShowRewards()
    {
        using triggers::ActionViewModel;
        // Parsed once and shared by both kinds of list below.
        const auto rewards = engine::FromJson<std::vector<triggers::VOActionWithChance>>(kRewards);
        for (const auto& list : _rewardLists) {
            list->Show<ActionViewModel>(rewards, [](ActionViewModel& card, auto& reward, int index) {
                using enum ActionViewModel::Look;
                // The looks repeat every three cards, so the seven rewards come out as sparkling,
                // plain, golden, sparkling, plain, golden, sparkling.
                card.Show(reward.Action, std::array{Sparkling, Plain, Golden}[index % 3]);
            });
        }
        // These cards get the whole reward with its chance, where the lists above get only the
        // action.
        for (const auto& list : _chanceLists)
            list->Show<ActionViewModel>(
                rewards, [](ActionViewModel& card, auto& reward) { card.Show(reward); });
    }

    void ShowAchievementLevels()
    {
        const auto& all = core::EnsuredService<tasks::IAchievementManager>()->AllActiveAchievements();
        // Takes the first and the last active achievement, so there must be at least one. With
        // just one, both rows show it, at levels 0 and 4.
        const std::vector<tasks::AchievementLevelData> levels{{all.front(), 0}, {all.back(), 4}};
        _achievementLevels->Show<tasks::AchievementToolTipItemViewModel>(
            levels, [](auto& row, auto& level) { row.Show(level); });
    }

    void ShowAmounts()
    {
        using enum economy::Currency;
        constexpr int kStarts[] = {1, 5, 10}; // At the least, between, and at the most.
        // The starting values do not repeat, so there may be no more than three steppers.
        for (size_t i = 0; i < _steppers.size(); ++i)
            _steppers[i]->Init(1, 10, kStarts[i]);
        const economy::VOPrice prices[] = {{Default, 50}, {Premium, 1}, {Default, 1'250'000}};
        // Prices do repeat: a fourth display shows the first price of 50 again. The last of the
        // three is large, to try a long number.
        for (size_t i = 0; i < _prices.size(); ++i)
            _prices[i]->SetPrice(prices[i % std::size(prices)]);
        // Gives 5, 3 and 1 out of 5 for the first three bars. A fourth would get -1. The cast
        // keeps the sum signed.
        for (size_t i = 0; i < _bars.size(); ++i)
            ui::SetAmount(_bars[i], 5 - 2 * static_cast<int>(i), 5);
    }

    // The points that are set aside here are never spent.
    void ShowStats()
    {
        // The points below are written into a copy of the player record, not into the club's own.
        const auto player = engine::MakeRef<club::VOPlayer>(*_changes->Club().User->Players.back());
        const auto& stats = club::GetStatOrder(*player);
        constexpr std::pair<int, int> kPointsAndLimits[] = {{0, 4}, {5, 8}, {7, 7}, {3, 6}, {10, 10}};
        for (size_t i = 0; i < _statBars.size(); ++i) {
            // Writes points and limit in one go. The five pairs run from an empty stat, 0 of 4, to
            // full ones, 7 of 7 and 10 of 10, so there may be at most five bars.
            std::tie(player->Stats[stats.at(i)], player->StatLimits[stats.at(i)]) = kPointsAndLimits[i];
            _statBars[i]->Show(player, stats.at(i));
        }
        // Starts from zero so that the call below gives exactly 3, even if Init runs again after
        // points were changed.
        _availablePoints = 0;
        RefreshAvailablePoints(3);
    }

    // Takes a difference, not a new total: from 3, a change of -1 leaves 2. All bars are told,
    // because they share the same points.
    void RefreshAvailablePoints(int change)
    {
        _availablePoints += change;
        for (const auto& bar : _statBars)
            bar->SetAvailablePoints(_availablePoints);
    }

    void ShowClub()
    {
        const app::GetUserResponse& user = *_changes->Club().User;
        _figure->Show(user.Players.back()->Avatar);
        _portraits.front()->SetAvatar(user.Players.back()->Avatar);
        // The last portrait shows the state without an avatar. There should be two or more, since
        // a single one would be both first and last and end up empty.
        _portraits.back()->SetAvatar(nullptr);
        for (const auto& emblem : _emblems)
            emblem->SetEmblem(user.Emblem);
        // Only the last emblem is made transparent, so it can be compared with the others.
        _emblems.back()->SetTransparent(true);
        _preview->SetData("Harbour Rovers", 12);
        _preview->Emblem->SetEmblem(user.Emblem);
    }

    void ShowFriendSlots()
    {
        using friends::FriendState;
        const core::EpochTime now = core::EpochTime::NOW();
        const friends::FriendList dummies = friends::CreateDummyFriends(7);
        for (const friends::FriendRef& dummy : dummies)
            dummy->Emblem = _changes->Club().User->Emblem;
        // These return references, so the assignments below change the friends' records
        // themselves. In each relation the first entry is the friend's side and the last is the
        // club's own.
        const auto theirs = [&](size_t i) -> auto& { return dummies[i]->Relation.Friends.front(); };
        const auto own = [&](size_t i) -> auto& { return dummies[i]->Relation.Friends.back(); };
        // Gives each slot its own case: in 1 the friend has done the job, in 2 the club, in 3
        // both, and 0 stays as it was made. In 4 and 5 one side is still an invitation, and 6 is a
        // deleted friendship.
        theirs(1).JobDoneDate = own(2).JobDoneDate = theirs(3).JobDoneDate = own(3).JobDoneDate = now;
        own(4).State = theirs(5).State = FriendState::Invite;
        theirs(6).State = FriendState::Deleted;
        // A deletion is recorded twice, as the state of the friend's side and as a time on the
        // relation, so both are set.
        dummies[6]->Relation.Deleted = now;
        _friendSlots->Show<friends::FriendViewModel>(friends::MakeFriendSlots(dummies, 8),
            [](auto& view, auto& slot, int index) { view.Show(slot, index == 1, index == 0); });
    }

    // The order of the handles matters: ShowPage counts pages by it, and the amounts, bars,
    // portraits and emblems take their states by position.
    std::vector<engine::Handle<engine::Object>> _pages;
    std::vector<engine::Handle<ui::ListConfig>> _playerLists, _productLists, _rewardLists, _chanceLists;
    engine::Handle<ui::ListConfig> _achievementLevels;
    engine::Handle<ui::ListConfig> _parts, _friendSlots;
    engine::Handle<ui::SwipeListConfig> _manyPlayers;
    std::vector<engine::Handle<ui::AmountPager>> _steppers;
    std::vector<engine::Handle<feedback::PriceDisplayConfig>> _prices;
    std::vector<engine::Handle<ui::ProgressBar>> _bars;
    std::vector<engine::Handle<club::StatBar>> _statBars;
    engine::Handle<club::AvatarView> _figure;
    std::vector<engine::Handle<club::PlayerPortraitViewModel>> _portraits;
    std::vector<engine::Handle<club::EmblemViewModel>> _emblems;
    engine::Handle<match_flow::PlayerPreviewViewModel> _preview;

    // The total that the stat bars share. It changes through RefreshAvailablePoints, so that the
    // bars and this number stay equal.
    int _availablePoints = 0;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table PiecesWindow::kTable = engine::Describe<PiecesWindow, ui::BaseWindow>("PiecesWindow",
    {
        {"Pages", &PiecesWindow::_pages},
        {"PlayerLists", &PiecesWindow::_playerLists},
        {"ManyPlayers", &PiecesWindow::_manyPlayers},
        {"ProductLists", &PiecesWindow::_productLists},
        {"FriendSlots", &PiecesWindow::_friendSlots},
        {"Parts", &PiecesWindow::_parts},
        {"RewardLists", &PiecesWindow::_rewardLists},
        {"ChanceLists", &PiecesWindow::_chanceLists},
        {"AchievementLevels", &PiecesWindow::_achievementLevels},
        {"Steppers", &PiecesWindow::_steppers},
        {"Prices", &PiecesWindow::_prices},
        {"Bars", &PiecesWindow::_bars},
        {"StatBars", &PiecesWindow::_statBars},
        {"Figure", &PiecesWindow::_figure},
        {"Portraits", &PiecesWindow::_portraits},
        {"Emblems", &PiecesWindow::_emblems},
        {"Preview", &PiecesWindow::_preview},
    },
    {
        {"ShowPage", &PiecesWindow::ShowPage},
        {"RefreshAvailablePoints", &PiecesWindow::RefreshAvailablePoints},
    });

// Opens that window above the main one as soon as the game has started.
class PiecesWindowOpener final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<ui::LoadingScreenHiddenMessage>([this](auto&) { StartRoutine(Open()); });
    }

    // The loading screen may hide before all services have heard that the game is ready.
    engine::Routine Open()
    {
        co_await engine::NextFrame();
        ui::Navigate pieces{{this}, "PiecesWindow"};
        // Asks to keep the window that is already open, so this one comes on top of it.
        pieces.KeepWindowAction = true;
        _bus->Publish(pieces);
    }
};

const engine::Table PiecesWindowOpener::kTable =
    engine::Describe<PiecesWindowOpener, ui::ViewModelBehavior>("PiecesWindowOpener");

}
}
