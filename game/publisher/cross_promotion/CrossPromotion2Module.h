#pragma once

#include "engine/base/Event.h"
#include "publisher/ModuleManager.h"
#include "publisher/cross_promotion/CrossPromotionData.h"

#include <cstdint>

namespace publisher {

// Shows the publisher's other games, and tells his service when the player has installed one of them. It
// enters the ModuleManager with the player's record, and only when the configuration names
// "publisher/crosspromo".
class ICrossPromotion2Module : public IModule {
public:
    virtual void Open() = 0;
    virtual void Close() = 0;
    virtual void SetGameData(int64_t userId, int gameId, int customReward) = 0;

    engine::Event<> EventOpen, EventClose;
    engine::Event<CrossPromotionPage> EventPageChanged;
    engine::Event<> EventInstallAvailable; // The service promotes a game that the player does not have.
    engine::Event<int> EventInstallRegistered; // with the id of that game
};

}
