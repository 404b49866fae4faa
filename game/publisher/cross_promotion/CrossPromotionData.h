#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Values.h"

#include <string>
#include <vector>

// What the game, the publisher's service and his web app tell each other.
namespace publisher {

// The player and this game, as the service knows them.
struct CrossPromotionGameData {
    int GameId = 0;
    int64_t UserId = 0;
    int CustomReward = 0;
    std::string Lang, OS, Store;

    static CrossPromotionGameData Of(int64_t userId, int gameId, int customReward); // on this machine

    std::string ToJsonString() const; // for the web app
    std::string ToQuery() const; // for the list of promoted games
    // Returns the proof that this player has gone from this game to install that one. It is made with the
    // secret in $TOUCHLINE_CROSSPROMO_SECRET.
    std::string CalculateHash(int targetGameId) const;
};

// A promoted game that the player has gone to install.
struct CrossPromotionInstallData {
    int GameId = 0;
    std::string PackageName; // the id of its desktop entry
    std::string Hash; // the proof

    std::string ToForm(const CrossPromotionGameData& game) const; // Returns what registers the install.

    static const engine::Table kTable;
};

// Those that are not registered yet. This device's settings keep them.
struct CrossPromotionInstalls {
    std::vector<CrossPromotionInstallData> Records;

    static CrossPromotionInstalls Load(); // A damaged list is an empty one.
    void Save() const;

    static const engine::Table kTable;
};

struct PromotedGame {
    bool IsActive = false;
    std::string Identifier; // its package's name
    int IsInstalled = 0;

    static const engine::Table kTable;
};

NAMED_ENUM(CrossPromotionAction, Close, GetInstalledApps, InstallApp, InstallRegistered, LaunchApp, Log,
    NavigateToURL, PageChanged)
NAMED_ENUM(CrossPromotionPage, Crosspromo, Games, Mobilenews)

// A message of the web app. Each action has only some of the members.
struct MessageFromJS {
    std::string action; // the name of a CrossPromotionAction
    std::string message;
    std::string url; // percent-encoded
    std::string log;
    int targetGameId = 0;
    std::string page; // the name of a CrossPromotionPage
    std::string packageName;
    std::vector<std::string> promotedPackageNames;

    static const engine::Table kTable;
};

}
