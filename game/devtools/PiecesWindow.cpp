/*
 * Fills a window with sample player, product, reward and emblem cards, and opens it when the
 * loading screen has gone. PiecesWindowOpener publishes the navigation message, and the window's
 * Init then fills the lists once. The players are drawn from a copy of the club, the product ids
 * are fixed here, and the rewards are parsed from kRewards. Lists of one kind are given the same
 * data. Afterwards ShowPage only switches which page is active and fills nothing again.
 */
#include "club/look/EmblemViewModel.h"
#include "club/players/PlayerCard.h"
#include "model/club/PlayerGeneration.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/RewardActions.h"
#include "net/Changes.h"
#include "products/ProductViews.h"
#include "triggers/ActionViewModel.h"
#include "ui/ListProvider.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"
#include "ui/SwipeList.h"

namespace devtools {
namespace {

using Player = engine::Ref<club::VOPlayer>;
using Product = engine::Ref<products::VOProductTemplate>;

// The total includes the two star players that DrawPlayers puts first, so 998 come from its list
// of kinds.
constexpr int kManyPlayers = 1000;

constexpr const char* kProducts[] = {"product_contract_bronze", "product_drink_gold",
    "product_skill_passing_bronze", "product_star_part_09", "product_money_800", "product_kit_colour_11",
    "product_shirt_05", "product_emblem_icon_09", "product_star_11"};

// ShowRewards parses this into VOActionWithChance entries. The chances differ (100, 20 and 5) so
// that the cards which are given the whole entry have different values to show.
constexpr std::string_view kRewards = R"([
    {"chance": 100, "action": {"type": "GrantBalanceAction", "amount": 1500, "currency": "Default"}},
    {"chance": 100, "action": {"type": "GrantXpAction", "amount": 40}},
    {"chance": 20, "action": {"type": "AddProductAction", "amount": 2, "product_id": "product_booster_key"}},
    {"chance": 100, "action": {"type": "AddProductAction", "amount": 3, "product_id": "product_star_part_04"}},
    {"chance": 100, "action": {"type": "AddProductAction", "amount": 1, "product_id": "product_kit_colour_06"}},
    {"chance": 5, "action": {"type": "AddBoosterAction", "amount": 1, "booster_id": "booster_gold"}},
    {"chance": 100, "action": {"type": "AddRandomProductOfCategoryAction", "amount": 2, "category": "contract"}}
])";

// Shows the shared cards in all their states, filled from the game's templates: ./play --scene scenes/kit.
class PiecesWindow final : public ui::BaseWindow {
public:
    static const engine::Table kTable;

private:
    // The lists on all pages are filled before page 0 alone is made active, so that turning to
    // another page later needs no loading.
    void Init() override
    {
        BaseWindow::Init();
        ShowPlayers();
        ShowProducts();
        ShowRewards();
        _emblem->SetEmblem(_changes->Club().User->Emblem);
        ShowPage(0);
    }

    // The index counts from 0 in the order of _pages. With three pages, index 1 activates the
    // second and deactivates the others; an index outside the range leaves none active.
    void ShowPage(int index)
    {
        for (size_t i = 0; i < _pages.size(); ++i)
            _pages[i]->SetActive(static_cast<int>(i) == index);
    }

    // The footballers are drawn with a copy of the record, so that the club's own random numbers stay
    // untouched.
    std::vector<Player> DrawPlayers() const
    {
        model::Club club = _changes->Club();
        // The copied Club still refers to the same user record through its Ref. Without a record
        // of its own here, the draws below would work on the real one.
        club.User = engine::MakeRef<app::GetUserResponse>(*club.User);
        std::vector<Player> players;
        for (const char* star : {"product_star_01", "product_star_11"})
            players.push_back(club::CreateSpecialPlayer(club, products::ProductOf(club, star)));
        constexpr const char* kKinds[] = {"product_defender_bronze", "product_goalkeeper_silver",
            "product_forward_gold", "product_midfielder_silver", "product_goalkeeper_bronze"};
        // The counter starts at 0 although two players are already there, so players[2] is the
        // bronze defender, players[3] the silver goalkeeper, and players[7] a bronze defender
        // again, since 5 % 5 is 0.
        for (int i = 0; players.size() < kManyPlayers; ++i)
            players.push_back(
                club::CreatePlayer(club, products::ProductOf(club, kKinds[i % std::size(kKinds)])));
        // All points are cleared first, so that players[4] below is the only one with some to
        // spend.
        for (const Player& player : players)
            player->AvailableStatPoints = 0;
        // Each of the next lines puts one player into a special state: no stamina, matches played
        // equal to the current contract, points to spend, and matches played equal to the longest
        // contract. The indices must stay below 7, or the short lists in ShowPlayers would not
        // contain them.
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
        // The first seven are the two star players and one of each of the five kinds, among them
        // the four with a changed state. The iterator range needs at least seven players, which
        // kManyPlayers ensures.
        for (const auto& list : _playerLists)
            list->Show<club::PlayerCard>(std::vector(players.begin(), players.begin() + 7), fill);
        _manyPlayers->Show<club::PlayerCard>(players, fill);
    }

    void ShowProducts()
    {
        const auto fill = [this](products::ProductCardView& card, const char* id) {
            card.Show(products::FindProduct(_changes->Club(), id));
        };
        for (const auto& list : _productLists)
            list->Show<products::ProductCardView>(kProducts, fill);
        _parts->Show<products::ProductCardView>(
            std::array{"product_star_part_01", "product_star_part_09"}, fill);
    }

    void ShowRewards()
    {
        using triggers::ActionViewModel;
        const auto rewards = engine::FromJson<std::vector<triggers::VOActionWithChance>>(kRewards);
        for (const auto& list : _rewardLists) {
            list->Show<ActionViewModel>(rewards, [](ActionViewModel& card, auto& reward, int index) {
                using enum ActionViewModel::Look;
                // The look goes by position, not by reward: the seven entries get Sparkling,
                // Plain, Golden, Sparkling, Plain, Golden, Sparkling.
                card.Show(reward.Action, std::array{Sparkling, Plain, Golden}[index % 3]);
            });
        }
        // These cards are given the whole entry instead of its Action alone, so that the chance
        // reaches them too.
        for (const auto& list : _chanceLists)
            list->Show<ActionViewModel>(
                rewards, [](ActionViewModel& card, auto& reward) { card.Show(reward); });
    }

    std::vector<engine::Handle<engine::Object>> _pages;
    std::vector<engine::Handle<ui::ListConfig>> _playerLists, _productLists, _rewardLists, _chanceLists;
    engine::Handle<ui::ListConfig> _parts;
    engine::Handle<ui::SwipeListConfig> _manyPlayers;
    engine::Handle<club::EmblemViewModel> _emblem;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table PiecesWindow::kTable = engine::Describe<PiecesWindow, ui::BaseWindow>("PiecesWindow",
    {
        {"Pages", &PiecesWindow::_pages},
        {"PlayerLists", &PiecesWindow::_playerLists},
        {"ManyPlayers", &PiecesWindow::_manyPlayers},
        {"ProductLists", &PiecesWindow::_productLists},
        {"Parts", &PiecesWindow::_parts},
        {"RewardLists", &PiecesWindow::_rewardLists},
        {"ChanceLists", &PiecesWindow::_chanceLists},
        {"Emblem", &PiecesWindow::_emblem},
    },
    {{"ShowPage", &PiecesWindow::ShowPage}});

// Opens that window above the main one as soon as the game has started.
class PiecesWindowOpener final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        // The handler captures this and publishes on the bus that the base class holds, so the
        // base Init has to come first.
        On<ui::LoadingScreenHiddenMessage>([this](auto&) {
            ui::Navigate pieces{{this}, "PiecesWindow"};
            pieces.KeepWindowAction = true;
            _bus->Publish(pieces);
        });
    }
};

const engine::Table PiecesWindowOpener::kTable =
    engine::Describe<PiecesWindowOpener, ui::ViewModelBehavior>("PiecesWindowOpener");

}
}
