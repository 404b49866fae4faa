#pragma once

#include "engine/base/Enum.h"
#include "model/core/DateTime.h"

#include <map>
#include <string>
#include <string_view>

namespace app {

NAMED_ENUM(LoginType, standard, freshinstall, forcenew, identifierchange)

// What the game tells of itself and its device with every login.
struct ClientLoginData {
    std::string Language; // two capital letters
    std::string ClientVersion;
    std::string Platform;
    std::string Hardware;
    std::string ClientOs;
    LoginType Logintype{};
    engine::JsonText OldIdentifier; // always null

    static const engine::Table kTable;
};

// What a login is answered with, as the first part of `Auth`; a reason may follow after a "/".
struct LoginResult {
    static constexpr int SUCCESS = 1;
    static constexpr int SUCCESS_AFTER_REINSTALL = 66; // a club is there already: the player chooses
    static constexpr int FAILURE = 0;
    static constexpr int FAILURE_IDENTITY_NOT_FOUND = -1;
    static constexpr int FAILURE_IDENTITY_AMBIGUOUS = -2;
    static constexpr int FAILURE_CREDENTIAL_INVALID = -3;
    static constexpr int FAILURE_UNCATEGORIZED = -4;
    static constexpr int FAILURE_NO_NEW_CLUBS =
        -5; // The server is full, or the address has founded too many.
    static constexpr int FAILURE_DAMAGED_CLUB = -6; // The server cannot read its record.
};

struct ValidateLoginResponse {
    std::string Auth;
    std::map<std::string, std::string> PreLoginLoca; // texts needed before the table of texts is loaded
    core::DateTime ServerTime;

    static const engine::Table kTable;
};

// An account as developers choose from.
struct VOUserData {
    std::string UserId;
    std::string Username;
    std::string UUid; // logs in with this

    static const engine::Table kTable;
};

inline constexpr std::string_view kGameVersion = "0.1.0";
// Known to game and server alike, so that the server can tell a genuine game.
inline constexpr std::string_view GAME_VERSION_SALT = "k7#Vt2!mQz9&Lw4@Xr6%Hd8*Bn3(Yc5)Gf1=Js0?";

// What the game shows the server of its version.
std::string GameVersionHash(std::string_view version, std::string_view platform);

}
