#!/usr/bin/env python3
"""Draws the icons of the game into content/icons, one SVG a name. Several names may share a drawing.

    tools/art/icons.py [SHEET.png]    with a contact sheet to look at, large and at 24 pixels
"""
import subprocess
import sys
from pathlib import Path

from icon_shapes import *

FOLDER = Path(__file__).resolve().parents[2] / "content" / "icons"

SMALL_BALL = ball(46, 46, 13)
RUNNER = (circle(40, 10, 7, WHITE) + line("M36 21L26 34L37 43L33 58M26 34L20 47L8 49", 7, WHITE)
    + line("M35 22L20 23L14 31M36 24L45 33L55 29", 5.5, QUIET))
TROUSERS = two(lambda c: soft("M12 12H52L57 52H37L32 28L27 52H7Z", c), WHITE, QUIET)
GOAL = (f'<g fill="none" stroke="{QUIET}" stroke-width="2.2"><path d="M10 22H54M10 33H54M10 44H54M21 12V54M32 12V54M43 12V54"/></g>'
    + line("M8 55V11H56V55", 6, WHITE))
SCARF = (two(lambda c: soft("M10 12C22 20 42 20 54 12L56 25C44 33 20 33 8 25Z", c), RED, DEEP_RED)
    + soft("M34 28L47 25L52 52L40 54Z", RED) + path("M35.6 35L48.4 32.5L49.6 39L37 41.5Z", WHITE)
    + path("M20 16L28 18V31L18 29.5ZM44 16L36 18V31L46 29.5Z", WHITE)
    + line("M41 55V59M46 54.5V58.5M51 53.5V57.5", 2.6, RED))
COINS = "".join(two(lambda c: box(x, y, 26, 9, 4.5, c), GOLD, DEEP_GOLD, f"M{x + 13} 0H64V64H{x + 13}Z")
    for x, y in ((6, 49), (6, 38), (6, 27), (32, 49), (32, 38), (32, 27), (32, 16), (32, 5)))
PLUG = (soft("M8 32H12M24 20H14V44H24C32 44 32 20 24 20Z", WHITE, 4) + line("M4 32H14", 5, WHITE)
    + line("M31 26H37M31 38H37", 4.5, WHITE) + soft("M47 20H50V44H47C40 44 40 20 47 20Z", QUIET, 4)
    + line("M52 32H60", 5, QUIET) + line("M35 8L32 14M44 9L40 14M35 56L32 50M44 55L40 50", 3.6, RED))
FLAG = (line("M13 6V59", 6, QUIET) + two(lambda c: soft("M17 9C27 3 35 17 55 9V36C35 44 27 30 17 36Z", c), WHITE,
    QUIET, "M36 0H64V64H36Z"))
BROKEN = (two(lambda c: soft(HEART, c), RED, DEEP_RED)
    + path("M33 17L26 28L36 34L29 44L33 58L36 45L43 34L33 28L38 14Z", NIGHT))
ENVELOPE = (box(5, 13, 54, 39, 5, WHITE) + path("M5 47L24 31H40L59 47V48A4 4 0 0 1 55 52H9A4 4 0 0 1 5 48Z", QUIET)
    + line("M8 17L32 36L56 17", 4.5, NIGHT))
HOUSE = (soft("M6 31L32 8L58 31Z", WHITE, 5) + path("M12 32H52V57A2 2 0 0 1 50 59H14A2 2 0 0 1 12 57Z", QUIET)
    + path("M26 40H38V59H26Z", NIGHT))
BANK = (soft("M6 23L32 7L58 23Z", WHITE, 4) + "".join(box(x, 28, 7, 20, 1.5, QUIET) for x in (11, 22, 35, 46))
    + box(6, 50, 52, 8, 3, WHITE) + circle(32, 17, 3.6, YELLOW))
SHELVES = (box(6, 5, 5.5, 54, 2, QUIET) + box(52.5, 5, 5.5, 54, 2, QUIET) + box(6, 28, 52, 5, 2, QUIET)
    + box(6, 53, 52, 5, 2, QUIET)
    + box(15, 12, 15, 16, 2, YELLOW) + box(33, 17, 15, 11, 2, BLUE) + box(15, 40, 12, 13, 2, GREEN)
    + box(30, 36, 19, 17, 2, YELLOW)
    + path("M21 12H24V20H21ZM38 36H41V45H38Z", WHITE))
PODIUM = (two(lambda c: box(23, 25, 18, 33, 2, c), GOLD, DEEP_GOLD)
    + two(lambda c: box(4, 36, 18, 22, 2, c), SILVER, DEEP_SILVER, "M13 0H64V64H13Z")
    + two(lambda c: box(42, 42, 18, 16, 2, c), BRONZE, DEEP_BRONZE, "M51 0H64V64H51Z")
    + star(32, 13, 10, YELLOW, AMBER))
DRINK = (two(lambda c: soft("M20 22H44V54A4 4 0 0 1 40 58H24A4 4 0 0 1 20 54Z", c), BLUE, DEEP_BLUE)
    + box(25, 5, 14, 8, 3, WHITE)
    + box(19, 12, 26, 9, 3, QUIET) + at(path(BOLT, YELLOW), 20, 28, 0.37))
PALETTE = (two(lambda c: soft("M32 7C49 7 58 18 58 30C58 42 44 37 40 42C36 48 44 56 32 57C16 57 6 46 6 32S16 7 32 7Z", c), WHITE, QUIET)
    + circle(19, 25, 5.5, RED) + circle(33, 17, 5.5, YELLOW) + circle(46, 25, 5.5, GREEN)
    + circle(18, 41, 5.5, BLUE))
COLOURS = "".join(path("M0 0V-10A10 10 0 0 1 10 0Z", c, f' transform="rotate({90 * i})"') for i,
    c in enumerate((RED, YELLOW, GREEN, BLUE)))
BIN = (soft("M9 23L14 58H50L55 23Z", WHITE) + path("M32 22H56L51 59H32Z", QUIET) + box(5, 13, 54, 9, 4, WHITE)
    + line("M23 11V7H41V11", 5, QUIET) + line("M24 31L26 50M40 31L38 50M32 31V50", 4, NIGHT))
SEARCH = (line("M39 39L56 56", 9, QUIET)
    + f'<circle cx="26" cy="26" r="17" fill="none" stroke="{WHITE}" stroke-width="7"/>')
MOVE = circle(13, 51, 8, YELLOW) + line("M21 44C32 36 27 24 39 19", 7, WHITE) + soft("M36 8L58 11L46 30Z", WHITE)
ADVISOR = (face(None, (DEEP_BLUE, "#215FB3"), (RED, DEEP_RED), line("M25 46L32 55L39 46", 3, WHITE)
    + circle(32, 56, 3.5, YELLOW)))
SHIRT_FIELD = shirt(BLUE, DEEP_BLUE, star(32, 32, 9, WHITE))
DUMBBELL = (line("M14 32H50", 7, QUIET) + "".join(box(x, y, 9, h, 3, c) for x, y, h,
    c in ((12, 14, 36, WHITE), (43, 14, 36, WHITE), (4, 21, 22, QUIET), (51, 21, 22, QUIET))))
TACTICS = (box(5, 8, 54, 48, 5, DEEP_GREEN) + line("M14 18L24 28M24 18L14 28", 4.5, WHITE)
    + line("M20 44C30 46 30 32 42 30", 4, YELLOW) + soft("M40 23L52 27L43 37Z", YELLOW, 2)
    + f'<circle cx="17" cy="44" r="4.5" fill="{WHITE}"/>')
CASE = (line("M23 17V9H41V17", 5, QUIET) + two(lambda c: box(5, 16, 54, 40, 6, c), WHITE, QUIET)
    + line("M32 25V47M21 36H43", 9, RED))
CROWN = (two(lambda c: soft("M8 17L21 30L32 10L43 30L56 17L51 46H13Z", c), GOLD, DEEP_GOLD)
    + box(12, 49, 40, 8, 3, GOLD))

ICONS = {
    # Money and points
    "icon_currency_default icon_money currency_default category_balance_icon": coin(GOLD, DEEP_GOLD,
        ball(32, 32, 15, WHITE, "#8A5A0E", "#F7E2A6")),
    "icon_currency_premium icon_diamond currency_premium": gem(PURPLE, DEEP_PURPLE),
    "icon_currency_dust currency_dust": sparkles("#8FE3F2", "#4FB6D6"),
    "icon_currency_friend_point currency_friend_point": coin("#F78FB3", "#DB5E8C",
        heart(WHITE, WHITE, 32, 33, 0.5)),
    "icon_currency_booster_point currency_booster_point": coin(GREEN, DEEP_GREEN,
        at(soft(BOLT, WHITE), 14.4, 14.4, 0.55)),
    "icon_level": sign_round(BLUE, DEEP_BLUE, star(32, 31, 18, YELLOW, AMBER)),
    "icon_bank": BANK,
    "icon_coins": COINS,
    # The club and its places
    "icon_home": HOUSE,
    "icon_club emblem_icon": shield(BLUE, DEEP_BLUE, star(32, 31, 14, WHITE)),
    "icon_team": person(14, 34, 0.72, QUIET, QUIET) + person(50, 34, 0.72, QUIET, QUIET)
        + person(32, 37, 1, WHITE, "#D5DEEC"),
    "icon_friends": badge(person(25, 30, 1.2, WHITE, QUIET), RED, heart(WHITE, WHITE, 0, 0.5, 0.27)),
    "icon_training category_training_icon": cone(),
    "icon_warehouse": SHELVES,
    "icon_shop icon_shop_orange icon_category_shop": storefront(AMBER, DEEP_SKIN),
    "icon_category_shop_big": storefront(AMBER, DEEP_SKIN),
    "icon_settings": two(lambda c: gear(32, 32, 28, c), WHITE, QUIET),
    "icon_mail": ENVELOPE,
    "icon_tasks icon_quests": clipboard(line("M20 25L23 28L28 22M20 37L23 40L28 34", 3.6, GREEN)
        + line("M33 26H44M33 38H44M21 48H44", 3.6, QUIET)),
    "icon_league": PODIUM,
    "icon_table": scoreboard_row(13, GOLD, 34) + scoreboard_row(32, SILVER, 28) + scoreboard_row(51, BRONZE, 22),
    "icon_calendar calendar": calendar(),
    "icon_achievement icon_trophy": cup(GOLD, DEEP_GOLD),
    "icon_cup": cup(SILVER, DEEP_SILVER),
    "icon_medal": line("M20 6L32 30L44 6", 9, BLUE) + at(coin(GOLD, DEEP_GOLD, star(32, 31, 15, WHITE)), 12, 24,
        0.62),
    "icon_tactics": TACTICS,
    "icon_search": SEARCH,
    "icon_trash": BIN,
    "icon_filter": soft("M7 10H57L38 33V53L26 58V33Z", WHITE) + path("M32 8.5H58.5L39.5 33.5V54L32 57Z", QUIET),
    "icon_list icon_category_all": line("M24 14H55M24 32H55M24 50H55", 7, WHITE) + circle(11, 14, 5, QUIET)
        + circle(11, 32, 5, QUIET) + circle(11, 50, 5, QUIET),
    "icon_chat": soft("M9 9H55V43H29L17 55V43H9Z", WHITE, 6) + circle(20, 26, 4, NIGHT) + circle(32, 26, 4, NIGHT)
        + circle(44, 26, 4, NIGHT),
    # Signs
    "icon_star": star(32, 34, 29, YELLOW, AMBER),
    "icon_star_empty": star(32, 34, 29, "#4C5F85", "#3D4E72"),
    "icon_lock icon_lock_big": padlock(),
    "icon_key category_booster_key_icon": key(),
    "icon_clock": clock(),
    "icon_energy": two(lambda c: soft(BOLT, c), YELLOW, AMBER),
    "icon_contract category_contract_icon": paper_contract(),
    "icon_plus": line("M32 10V54M10 32H54", 12, WHITE),
    "icon_minus": line("M10 32H54", 12, WHITE),
    "icon_check": line("M10 33L25 48L54 16", 12, WHITE),
    "icon_close": line("M14 14L50 50M50 14L14 50", 12, WHITE),
    "icon_bestaetigen": sign_round(GREEN, DEEP_GREEN, line("M19 33L28 42L45 23", 7.5, WHITE)),
    "icon_back": arrow(32, 32, 1.45, 180, WHITE),
    "icon_arrow_right": line("M23 10L45 32L23 54", 11, WHITE),
    "icon_arrow_left": line("M41 10L19 32L41 54", 11, WHITE),
    "icon_arrow_up": line("M10 43L32 21L54 43", 11, WHITE),
    "icon_arrow_down": line("M10 21L32 43L54 21", 11, WHITE),
    "icon_info": sign_round(BLUE, DEEP_BLUE, line("M32 30V46", 7, WHITE) + circle(32, 18.5, 4.3, WHITE)),
    "icon_faq": sign_round(BLUE, DEEP_BLUE, question()),
    "icon_error": warning(),
    "icon_fast_forward": soft("M8 14L29 32L8 50Z", WHITE, 5) + soft("M34 14L55 32L34 50Z", QUIET, 5),
    "icon_refresh icon_drehen_verschieben": line("M50 22A21 21 0 0 0 12 27M14 42A21 21 0 0 0 52 37", 7, WHITE)
        + soft("M55 9V26H39Z", WHITE) + soft("M9 55V38H25Z", WHITE),
    "icon_sound": speaker(line("M41 23C46 28 46 36 41 41M48 15C58 25 58 39 48 49", 5, QUIET)),
    "icon_sound_off": speaker(line("M42 25L56 39M56 25L42 39", 5.5, RED)),
    "icon_music": notes(),
    "icon_music_off": notes() + line("M10 8L56 56", 6, RED),
    "icon_systemlog": sheet(WHITE, QUIET, "M21 22H29M21 31H43M21 40H43M21 49H35"),
    "icon_database": "".join(two(lambda c: f'<path d="M10 {y}C10 {y - 11} 54 {y - 11} 54 {y}V{y + 9}C54 {y + 20} 10 {y + 20} 10 {y + 9}Z" fill="{c}"/>', WHITE, QUIET) + line(f"M12 {y + 10}C16 {y + 18} 48 {y + 18} 52 {y + 10}", 2.5, NIGHT) for y in (41, 27, 13)),
    "icon_barricade": box(5, 17, 54, 20, 3, WHITE)
        + path("M13 17H23L13 37H5V33ZM33 17H43L33 37H23ZM53 17H59V25L53 37H43Z", RED)
        + line("M15 40V57M49 40V57", 6, QUIET),
    "icon_world": sign_round(BLUE, DEEP_BLUE,
        path("M20 10C30 8 36 14 31 20S20 24 22 31S14 38 8 34C7 22 12 14 20 10ZM38 30C46 26 56 30 57 37C54 47 46 54 40 55C34 50 40 44 36 40S32 33 38 30Z", GREEN)),
    # Packs, cards and their kinds
    "icon_booster": pack(BLUE, DEEP_BLUE, star(32, 32, 12, YELLOW, AMBER)),
    "icon_booster_premium_small icon_booster_premium": pack(PURPLE, DEEP_PURPLE, star(32, 32, 12, YELLOW, AMBER)),
    "icon_booster_bronze": pack(BRONZE, DEEP_BRONZE, star(32, 32, 12, WHITE)),
    "icon_booster_silver": pack(SILVER, DEEP_SILVER, star(32, 32, 12, WHITE)),
    "icon_booster_gold": pack(GOLD, DEEP_GOLD, star(32, 32, 12, WHITE)),
    "icon_truhe top_offer_chest_simple icon_starter_package icon_starter_package_large": chest(DEEP_SKIN,
        "#A96B44"),
    "icon_item_big category_consumable_icon": crate(DEEP_SKIN, "#A96B44"),
    "icon_back_to_inventory": badge(crate(DEEP_SKIN, "#A96B44"), GREEN, at(UP, 0, 0, 1, 180)),
    "einsammeln": badge(crate(DEEP_SKIN, "#A96B44"), BLUE, UP),
    "puzzle-white-big category_convertible_icon": puzzle(),
    "card_dummy icon_card_dummy icon_missing_production": card("#4C5F85", "#3D4E72",
        person(32, 31, 0.85, QUIET, "#8C9DBD")),
    "category_player_icon category_fieldplayer_icon": SHIRT_FIELD,
    "category_goalkeeper_icon": shirt(GREEN, DEEP_GREEN, at(soft(GLOVE, WHITE), 21.5, 22, 0.34)),
    "category_bronzeplayer_icon": card(BRONZE, DEEP_BRONZE, person(32, 31, 0.85, WHITE, "#F1DFCF")),
    "category_silverplayer_icon": card(SILVER, DEEP_SILVER, person(32, 31, 0.85, WHITE, "#E8EDF3")),
    "category_goldplayer_icon": card(GOLD, DEEP_GOLD, person(32, 31, 0.85, WHITE, "#FBEFCB")),
    "category_special_player_icon category_payment_player_icon": card(PURPLE, DEEP_PURPLE,
        star(32, 30, 14, YELLOW, AMBER)),
    "category_special_icon icon_category_special": CROWN,
    "category_stamina_icon": DRINK,
    "category_skill_icon": badge(star(27, 29, 25, YELLOW, AMBER), GREEN, PLUS),
    "category_trainer_icon icon_employee_trainer": face("#5B3A26", (GREEN, DEEP_GREEN), None,
        circle(32, 54, 4, YELLOW) + line("M24 45L32 53L40 45", 2.6, WHITE)),
    "icon_employee_manager": face("#39404F", ("#7C8DB0", "#607091"), None, path("M27 44H37L32 60Z", WHITE)
        + path("M30 47H34L35 58L32 61L29 58Z", RED)),
    "icon_employee_physio": face("#C98850", (WHITE, QUIET), None, line("M44 50V58M40 54H48", 3.6, RED)),
    "category_construction_icon icon_category_building": HOUSE,
    "category_avatar_icon category_avatar_pattern_icon": shirt(RED, DEEP_RED, path("M28 13H36V56.5H28Z", WHITE)),
    "category_avatar_colour_icon icon_trikot_color": badge(shirt(WHITE, QUIET), WHITE, COLOURS),
    "category_colour_icon": PALETTE,
    "category_emblem_part_icon": shield(RED, DEEP_RED, path("M10 26L55 12V21L9 36Z", WHITE)),
    "category_emblem_colour_icon icon_wappenfarbe": badge(shield(WHITE, QUIET), WHITE, COLOURS),
    "icon_glow_": glow("#FFF3C4"),
    "icon_glow_bronze": glow("#E3A468"),
    "icon_glow_silver": glow("#DCE6F2"),
    "icon_glow_gold": glow("#FFD75E"),
    # What a footballer can do
    "player_card_icon_stat_pace": RUNNER,
    "player_card_icon_stat_passing": ball(17, 45, 13) + line("M33 40C40 38 46 30 47 21", 6, QUIET)
        + soft("M36 20L49 7L58 23Z", QUIET),
    "player_card_icon_stat_tackling": two(lambda c: soft(SHIELD, c), WHITE, QUIET)
        + at(soft(BOOT, NIGHT), 15, 17, 0.53) + at(path(STUDS, NIGHT), 15, 17, 0.53),
    "player_card_icon_stat_shooting": GOAL + ball(37, 38, 14),
    "player_card_icon_stat_stamina": two(lambda c: soft(HEART, c), WHITE, QUIET)
        + line("M10 33H22L27 22L36 43L41 33H54", 4.5, NIGHT),
    "player_card_icon_stat_catching": two(lambda c: soft(GLOVE, c), WHITE, QUIET)
        + path("M15.5 46H48.5V50H15.5Z", NIGHT),
    "player_card_icon_stat_diving": line("M34 29L19 39L6 38M19 39L11 50", 8, WHITE)
        + line("M35 29L47 22", 6, QUIET) + circle(36, 16, 6.5, WHITE) + ball(54, 14, 9)
        + line("M6 57H58", 5, QUIET),
    "player_card_icon_stat_kickout": at(boot(), -2, 17, 0.8, -8) + ball(48, 15, 12)
        + line("M27 16L33 10M24 7L29 4", 4, QUIET),
    "icon_position_goalkeeper": position(51),
    "icon_position_defender": position(42),
    "icon_position_midfielder": position(31),
    "icon_position_striker": position(15),
    # On the pitch
    "icon_ball": ball(32, 32, 28),
    "icon_ingame_football_large": ball(32, 32, 28),
    "icon_ingame_move": MOVE,
    "icon_ingame_pass": ball(16, 46, 12) + arrow(40, 24, 1.05, -40, WHITE),
    "icon_ingame_kick": at(boot(), -4, 14, 0.82) + ball(48, 19, 13),
    "icon_ingame_kickoff": f'<circle cx="32" cy="32" r="26" fill="none" stroke="{QUIET}" stroke-width="5"/>'
        + line("M4 32H60", 5, QUIET) + circle(32, 32, 18, NIGHT) + ball(32, 32, 15),
    "player_selected": f'<ellipse cx="32" cy="46" rx="26" ry="11" fill="none" stroke="{YELLOW}" stroke-width="6"/>'
        + two(lambda c: soft("M16 8H48L32 33Z", c, 5), YELLOW, AMBER),
    "help_hand_wip": two(lambda c: soft(HAND, c), WHITE, QUIET, "M39 0H64V64H39Z"),
    "icon_surrender_big": FLAG,
    "icon_whistle": whistle(),
    "icon_gloves": glove(),
    "icon_boots": boot(),
    "icon_scarf": SCARF,
    "icon_shirt": shirt(RED, DEEP_RED),
    "icon_trousers": TROUSERS,
    "icon_socks": two(lambda c: soft("M21 6H41V36L55 47C58 53 54 58 48 58H36L21 46Z", c), RED, DEEP_RED,
        "M21 6H41V15H21ZM40 41L55 47C58 53 54 58 48 58H40Z"),
    "icon_goal": GOAL,
    "icon_card_yellow": box(17, 7, 30, 50, 4, YELLOW) + path("M32 7H43A4 4 0 0 1 47 11V53A4 4 0 0 1 43 57H32Z",
        AMBER),
    "icon_card_red": box(17, 7, 30, 50, 4, RED) + path("M32 7H43A4 4 0 0 1 47 11V53A4 4 0 0 1 43 57H32Z", DEEP_RED),
    "icon_dumbbell": DUMBBELL,
    "icon_out_of_stamina_large": battery(7, RED),
    "icon_stamina_full": battery(33, GREEN),
    "icon_physio": CASE,
    # News for the player
    "popup_no_connection": line("M8 25C22 11 42 11 56 25M17 35C26 27 38 27 47 35", 6.5, QUIET)
        + circle(32, 48, 6, WHITE) + line("M12 55L52 9", 6.5, RED),
    "fehlt": PLUG,
    "opponent_left": person(21, 33, 1.05, RED, DEEP_RED) + arrow(49, 24, 0.72, 0, WHITE),
    "list_level_up": badge(person(26, 30, 1.2, WHITE, QUIET), GREEN, UP),
    "char_advisor char_advisor_medium": ADVISOR,
    "freundschaftkündige": BROKEN,
    "geschenke_blau": gift(BLUE, DEEP_BLUE),
    "all_matches_played": badge(ball(28, 29, 25), GREEN, CHECK),
    "league_promotion": shield(GREEN, DEEP_GREEN, line("M20 33L32 21L44 33M20 46L32 34L44 46", 6, WHITE)),
    "icon_free_animal icon_animal": paw(AMBER, YELLOW),
    "2_hearts_pink": hearts(("#F78FB3", "#F78FB3"), ("#F0628F", "#D94A78")),
    "2_hearts_grey": hearts(("#7F8DA8",) * 2, ("#67758F", "#596680")),
    "2_hearts_l_grey": hearts(("#7F8DA8",) * 2, ("#F0628F", "#D94A78")),
    "2_hearts_r_grey": hearts(("#F78FB3", "#F78FB3"), ("#67758F", "#596680")),
    # Sponsors who set tasks
    "char_topscorershoes": sponsor(RED, DEEP_RED, at(soft(BOOT, RED) + path(STUDS, DEEP_RED), 15, 17, 0.52)),
    "char_techlacars": sponsor("#5C6B88", "#465470", soft("M17 37L20 29H26L30 23H41L46 30L49 32V39H17Z", RED, 2)
        + circle(24, 40, 4.5, NIGHT) + circle(41, 40, 4.5, NIGHT) + path("M31 25.5H40L43 30H29Z", WHITE)),
    "char_nerdflix": sponsor("#5C6B88", "#465470", line("M17 27L21 24M47 27L43 24M29 33C30 30 34 30 35 33", 3.4,
        NIGHT) + circle(23, 34, 7.5, NIGHT) + circle(41, 34, 7.5, NIGHT) + circle(23, 34, 4.2, "#8FE3F2")
        + circle(41, 34, 4.2, "#8FE3F2")),
    "char_championstv": sponsor(BLUE, DEEP_BLUE, line("M25 15L32 22L39 15", 3, DEEP_BLUE)
        + box(16, 22, 32, 22, 4, DEEP_BLUE) + star(32, 33, 8, YELLOW)),
    "char_transylair": sponsor(PURPLE, DEEP_PURPLE,
        soft("M14 35L30 30L28 15H32L39 28L48 26C52 27 52 30 48 31L39 34L33 48H29L29 37L17 40Z", DEEP_PURPLE, 1)),
    "char_bananasonic": sponsor(YELLOW, AMBER, soft("M19 20C19 42 34 48 47 41L46 37C36 38 28 32 24 18Z", AMBER)
        + line("M38 17C44 19 47 24 47 30M37 24C40 25 41 27 41 30", 3, NIGHT)),
    "char_paytowin": sponsor(GREEN, DEEP_GREEN, box(15, 22, 34, 22, 4, GREEN) + path("M15 27H49V32H15Z", NIGHT)
        + box(19, 36, 10, 4, 1, WHITE)),
    "char_tolvane": sponsor("#4FB6D6", "#2E90B0",
        soft("M32 15C40 26 45 31 45 37C45 52 19 52 19 37C19 31 24 26 32 15Z", "#4FB6D6")
        + line("M26 38C26 42 29 44 32 44", 3, WHITE)),
    "char_brasko": sponsor("#9E6233", "#7B4A24", soft("M18 24H41V37C41 48 18 48 18 37Z", "#9E6233")
        + line("M42 28C50 27 50 38 42 37M25 19V14M33 19V14", 3.4, "#9E6233")),
    "char_sunnyvolt": sponsor(AMBER, "#C77F0E", star(32, 32, 19, YELLOW, AMBER, 0.72)
        + at(path(BOLT, NIGHT), 20.5, 20.5, 0.36)),
}


def main():
    FOLDER.mkdir(parents=True, exist_ok=True)
    names = []
    for drawn, shape in ICONS.items():
        svg = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64">{shape}</svg>\n'
        for name in drawn.split():
            (FOLDER / f"{name}.svg").write_text(svg)
            names.append(name)
    for file in FOLDER.glob("*.svg"):
        if file.stem not in names:
            file.unlink()
    if len(sys.argv) > 1:
        contact_sheet([drawn.split()[0] for drawn in ICONS], sys.argv[1])


def contact_sheet(names, png):
    columns, cell = 14, 116
    rows = -(-len(names) // columns)
    shapes = f'<rect width="100%" height="100%" fill="#17294A"/>'
    for i, name in enumerate(names):
        x, y = i % columns * cell, i // columns * cell
        inner = (FOLDER / f"{name}.svg").read_text().split(">", 1)[1].rsplit("</svg>", 1)[0]
        for id in ("gap", "g"):  # ids are of one icon only
            inner = inner.replace(f'id="{id}"', f'id="{id}{i}"').replace(f"url(#{id})", f"url(#{id}{i})")
        shapes += (f'<svg x="{x + 8}" y="{y + 8}" width="64" height="64" viewBox="0 0 64 64">{inner}</svg>'
                   f'<svg x="{x + 82}" y="{y + 28}" width="24" height="24" viewBox="0 0 64 64">{inner}</svg>'
                   f'<text x="{x + 6}" y="{y + 90}" font-size="9" fill="#A9B8D3" font-family="Inter">{name}</text>')
    sheet = f'<svg xmlns="http://www.w3.org/2000/svg" width="{columns * cell}" height="{rows * cell}">{shapes}</svg>'
    subprocess.run(["rsvg-convert", "-o", png], input=sheet.encode(), check=True)


if __name__ == "__main__":
    main()
