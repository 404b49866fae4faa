#pragma once

#include "model/economy/Currency.h"

// The sprites of popups, by what they mean. Some have none yet.
namespace feedback::Icons {

inline constexpr const char* MovePlayer = "icon_ingame_move";
inline constexpr const char* Hand = "help_hand_wip";
inline constexpr const char* BallPossession = "icon_ingame_football_large";
inline constexpr const char* PassBall = "icon_ingame_pass";
inline constexpr const char* ShootBall = "icon_ingame_kick";
inline constexpr const char* KickOff = "icon_ingame_kickoff";
inline constexpr const char* PlayerSelected = "player_selected";
inline constexpr const char* HighlightPlayerArrow = "icon_ingame_football_large";
inline constexpr const char* ERROR = "icon_error";
inline constexpr const char* Surrender = "icon_surrender_big";
inline constexpr const char* NO_CONNECTION = "popup_no_connection";
inline constexpr const char* OpponentLeft = "opponent_left";
inline constexpr const char* PlayerLevelUp = "list_level_up";
inline constexpr const char* Emblem = "";
inline constexpr const char* TeamAvatar = "";
inline constexpr const char* Match = "";
inline constexpr const char* League = "";
inline constexpr const char* Item = "";
inline constexpr const char* Sponsoring = "";
inline constexpr const char* Rematch = "";
inline constexpr const char* Lock = "icon_lock_big";
inline constexpr const char* BUY = "icon_item_big";
inline constexpr const char* NoStamina = "icon_out_of_stamina_large";
inline constexpr const char* FRIENDS = "icon_friends";
inline constexpr const char* CALENDAR = "calendar";
inline constexpr const char* CARD_PART = "puzzle-white-big";
inline constexpr const char* BOOSTER = "icon_booster_premium_small";
inline constexpr const char* BOOSTER_KEY = "icon_key";
inline constexpr const char* FAREWELL = "icon_close";
inline constexpr const char* CURRENCY_PREMIUM = "icon_currency_premium";
inline constexpr const char* DISCONNECT = "fehlt";
inline constexpr const char* CURRENCY_DEFAULT = "icon_currency_default";
inline constexpr const char* SUCCESS = "icon_bestaetigen";
inline constexpr const char* XP = "icon_level";
inline constexpr const char* ICON_SHOP = "icon_shop_orange";
inline constexpr const char* ICON_INFO = "icon_info";
inline constexpr const char* ICON_BACK_TO_INVENTORY = "icon_back_to_inventory";
inline constexpr const char* ATTENTION = "icon_error";
inline constexpr const char* ACCELERATE = "icon_fast_forward";
inline constexpr const char* FAQ = "icon_faq";
inline constexpr const char* SYSTEMLOG = "icon_systemlog";
inline constexpr const char* QUESTS = "icon_quests";
inline constexpr const char* ICON_TIP_CATEGORY_BOOSTER = "icon_truhe";
inline constexpr const char* ICON_TIP_CATEGORY_EMPLOYEE = "icon_category_shop";
inline constexpr const char* ICON_TIP_CATEGORY_GENERAL = "icon_faq";
inline constexpr const char* ICON_HELP_ALL_FRIENDS = "2_hearts_pink";
inline constexpr const char* DUST = "icon_currency_dust";
inline constexpr const char* FULL_STAR = "2_hearts_pink";
inline constexpr const char* EMPTY_STAR = "2_hearts_grey";
inline constexpr const char* HALF_STAR_RIGHT = "2_hearts_l_grey"; // the heart whose left half is grey
inline constexpr const char* HALF_STAR_LEFT = "2_hearts_r_grey";
inline constexpr const char* FRIEND_INVITE = "char_advisor_medium";
inline constexpr const char* FRIEND_REMOVE = "freundschaftkündige";
inline constexpr const char* FRIEND_GIFT_RECEIVED = "geschenke_blau";
inline constexpr const char* ACHIEVEMENT_HEARTS_EXPERT = "";
inline constexpr const char* CURRENCY_BOOSTER_POINTS = "icon_currency_booster_point";
inline constexpr const char* CONTRACT = "category_contract_icon";
inline constexpr const char* ICON_ALL_MATCHES_PLAYED = "all_matches_played";
inline constexpr const char* ICON_LEAGUE_PROMOTION = "league_promotion";

// All of the above, for the developers' check of the icons.
inline constexpr const char* kAll[] = {MovePlayer, Hand, BallPossession, PassBall, ShootBall, KickOff,
    PlayerSelected, HighlightPlayerArrow, ERROR, Surrender, NO_CONNECTION, OpponentLeft, PlayerLevelUp,
    Emblem, TeamAvatar, Match, League, Item, Sponsoring, Rematch, Lock, BUY, NoStamina, FRIENDS, CALENDAR,
    CARD_PART, BOOSTER, BOOSTER_KEY, FAREWELL, CURRENCY_PREMIUM, DISCONNECT, CURRENCY_DEFAULT, SUCCESS, XP,
    ICON_SHOP, ICON_INFO, ICON_BACK_TO_INVENTORY, ATTENTION, ACCELERATE, FAQ, SYSTEMLOG, QUESTS,
    ICON_TIP_CATEGORY_BOOSTER, ICON_TIP_CATEGORY_EMPLOYEE, ICON_TIP_CATEGORY_GENERAL, ICON_HELP_ALL_FRIENDS,
    DUST, FULL_STAR, EMPTY_STAR, HALF_STAR_RIGHT, HALF_STAR_LEFT, FRIEND_INVITE, FRIEND_REMOVE,
    FRIEND_GIFT_RECEIVED, ACHIEVEMENT_HEARTS_EXPERT, CURRENCY_BOOSTER_POINTS, CONTRACT,
    ICON_ALL_MATCHES_PLAYED, ICON_LEAGUE_PROMOTION};

inline const char* GetIconForCurrency(economy::Currency currency)
{
    switch (currency) {
    case economy::Currency::Default:
        return CURRENCY_DEFAULT;
    case economy::Currency::Premium:
        return CURRENCY_PREMIUM;
    case economy::Currency::Dust:
        return DUST;
    case economy::Currency::Friend_point:
        return "icon_currency_friend_point";
    case economy::Currency::Booster_point:
        return CURRENCY_BOOSTER_POINTS;
    }
    return CURRENCY_DEFAULT;
}

}
