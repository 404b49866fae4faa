#pragma once

#include "feedback/sound/SoundManager.h"

#include <array>
#include <span>
#include <string>

// The sounds of the menus. Each name is a file in content/sounds.
//     Sounds::PlaySound(Sounds::UPGRADE);
namespace feedback::Sounds {

inline constexpr const char* BUTTON = "button";
inline constexpr const char* LEVEL_UP = "level_up";
inline constexpr const char* ACHIEVEMENT_UNLOCKED = "achievment_erreicht";
inline constexpr const char* UPGRADE = "upgrade";
inline constexpr const char* BALL_DROP = "ball_drop";
inline constexpr const char* BALL_KICK = "ball_kick";
inline constexpr const char* NEW_TASK = "neues_quest";
inline constexpr const char* TASK_ACCEPTED = "quest_writing";
inline constexpr const char* TASK_REDEEMED = "quest_complete";
inline constexpr const char* TASK_FAILED = "clock_times_up";
inline constexpr const char* CLOCK_TICKING = "clock_ticking_loop";
inline constexpr const char* BOOSTER_FLIP = "booster_flip";
inline constexpr const char* BOOSTER_FLIP_COMMON = "booster_flip_common";
inline constexpr const char* BOOSTER_FLIP_SILVER = "booster_flip_silver";
inline constexpr const char* BOOSTER_FLIP_GOLD = "booster_flip_gold";
inline constexpr const char* BOOSTER_OPEN = "booster_open";
inline constexpr const char* GLOW = "glow";
inline constexpr const char* PLAYER_LEVEL_UP = "player_lvl_up";
inline constexpr const char* UNLOCK = "unlock";
inline constexpr const char* WINNER = "winner";

// These play through the sound service of the running game, and do nothing where there is none.
void PlaySound(const std::string& name, const PlayOptions& options = {});
void PlayRandomSound(std::span<const char* const> names);

}

// The sounds of the match.
namespace feedback::SoundList {

inline constexpr const char* BG_STADIUM_AMBIENCE = "crowd_ambience_base_loop";
inline constexpr const char* SFX_CROWD_CHEER_SING = "crowd_cheer_sing";
inline constexpr const char* SFX_CROWD_CHEER_POSITIVE = "crowd_cheer_positive";
inline constexpr const char* SFX_CROWD_CHEER_NEGATIVE = "crowd_disappointed";
inline constexpr const char* SFX_BALL_CATCHED = "soccerball_catched";
inline constexpr const char* SFX_WHISTLE_MEDIUM = "whistle_medium";
inline constexpr const char* SFX_WHISTLE_SHORT = "whistle_short";
inline constexpr const char* SFX_BALL_NET = "soccerball_net";
inline constexpr const char* SFX_BALL_POST = "soccerball_post";
inline constexpr const char* SFX_TACKLE_SUCCESS = "tackling01_win";
inline constexpr const char* SFX_TACKLE_LOSE = "tackling02_loose";
inline constexpr std::array SFX_KICK_VARIANTS{"soccerball_kick_1", "soccerball_kick_2", "soccerball_kick_3",
    "soccerball_kick_4", "soccerball_kick_5", "soccerball_kick_6"};
inline constexpr std::array SFX_STOP_VARIANTS{"soccerball_stop_1", "soccerball_stop_2", "soccerball_stop_3",
    "soccerball_stop_4", "soccerball_stop_5", "soccerball_stop_6"};

}
