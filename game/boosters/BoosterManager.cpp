#include "boosters/BoosterManager.h"

#include "core/InitializableService.h"
#include "core/Logger.h"
#include "engine/base/Settings.h"
#include "engine/base/Text.h"
#include "feedback/sound/SoundManager.h"
#include "feedback/sound/Sounds.h"
#include "model/boosters/BoosterChanges.h"
#include "model/boosters/BoosterRoll.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "ui/Destinations.h"
#include "ui/LoadingScreenMessages.h"

#include <algorithm>
#include <utility>

namespace boosters {
namespace {

constexpr const char* PLAYER_PREFS_REVEALED_ITEMS = "revealed_booster_items";
constexpr const char* kShopWindow = "BoosterWindow";
constexpr const char* kOpeningWindow = "BoosterGameWindow";

class BoosterManager final : public IBoosterManager, public core::InitializableService {
public:
    BoosterManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<feedback::IMusicManager> music)
        : _bus(bus)
        , _changes(changes)
        , _music(music)
    {
    }

    bool OpenBooster(const core::MongoId& templateId) override
    {
        const model::Club& club = _changes->Club();
        const auto found =
            std::ranges::find(club.User->Boosters, templateId, [](auto& pack) { return pack->TemplateId; });
        if (found == club.User->Boosters.end() || FindOpenBooster(club))
            return false;
        const engine::Ref<VOBooster> booster = *found;
        if (const std::optional<std::string> fault = FindRollFault(club, booster->UserLevel, templateId)) {
            core::Logger::Log("[Boosters] A pack stays closed: " + *fault, core::LogLevel::Error);
            return false;
        }
        // A refusal ends the session with an error, because the record no longer fits the server's.
        _unconfirmed = booster->Id;
        _changes->Make(
            OpenBoosterCommand{.BoosterInstanceId = booster->Id}, Send::Now, [this, booster](auto&) {
                _unconfirmed = {};
                _bus->Publish(OpenBoosterValidatedMessage{this, booster});
            });
        feedback::Sounds::PlaySound(feedback::Sounds::BOOSTER_FLIP);
        return ShowOpenBooster();
    }

    bool ShowOpenBooster() override
    {
        const auto action = engine::MakeRef<BoosterGameWindowAction>();
        action->Booster = FindOpenBooster(_changes->Club());
        if (!action->Booster)
            return false;
        ui::Navigate opening{this, kOpeningWindow};
        opening.WindowAction = action;
        opening.Animate = false; // The pack lies where the shop has flown it.
        _bus->Publish(opening);
        return true;
    }

    bool IsWaitingForValidation(const VOBooster& booster) const override
    {
        return booster.Id == _unconfirmed;
    }

    void RevealItem(const VOBooster& booster, const VOBoosterItem& item) override
    {
        Reveal(booster, item);
        std::vector<std::string> ids;
        for (const auto& card : booster.Items) {
            if (card->Opened)
                ids.push_back(card->Id.Value());
        }
        engine::Settings::Stored().SetText(PLAYER_PREFS_REVEALED_ITEMS, engine::Join(ids, ","));
    }

    void RedeemItems(const VOBooster& booster) override
    {
        _changes->Make(RedeemItemsCommand{.BoosterId = booster.Id});
    }

    int GetKeyAmount() const override
    {
        return products::GetProductCount(_changes->Club(), PRODUCT_ID_BOOSTER_KEY);
    }

private:
    using Send = net::IChanges::Send;

    void InitializeSelf() override
    {
        // The login that follows empties the device's settings as long as the club has no experience.
        _revealedBefore = engine::Settings::Stored().GetText(PLAYER_PREFS_REVEALED_ITEMS);
        // When the loading screen has gone, all services are ready to hear the server's answers.
        On<ui::LoadingScreenHiddenMessage>([this](auto&) {
            ResendRevealedItems();
            ShowOpenBooster();
        });
        On<BoostersGrantedMessage>([this](auto&) { ShowShop(); });
        On<ui::WindowOpenedMessage>([this](auto& message) { FitMusicTo(message.WindowType); });
        IsInitializedSelf = true;
    }

    void Reveal(const VOBooster& booster, const VOBoosterItem& item)
    {
        _changes->Make(RevealItemCommand{.BoosterId = booster.Id, .ItemId = item.Id}, Send::Now);
    }

    // Turns the cards again of which the server never heard, as far as the keys reach.
    void ResendRevealedItems()
    {
        const std::string stored = std::exchange(_revealedBefore, {});
        const engine::Ref<VOBooster> booster = FindOpenBooster(_changes->Club());
        if (!booster)
            return;
        for (const auto& card : booster->Items) {
            const bool isLost = !card->Opened && stored.find(card->Id.Value()) != std::string::npos;
            if (isLost && (CountFreeCardsLeft(_changes->Club(), *booster) > 0 || GetKeyAmount() > 0))
                Reveal(*booster, *card);
        }
    }

    void ShowShop() { ui::OpenWindow(*_bus, kShopWindow); }

    // The packs' music plays through both of their windows, and ends by whichever way the player leaves.
    void FitMusicTo(const std::string& window)
    {
        const bool isOurs = window == kShopWindow || window == kOpeningWindow;
        if (std::exchange(_playsMusic, isOurs) != isOurs)
            _music->SetSoundLoop(isOurs ? "lr_booster_loop" : "lr_menu_loop", 1);
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<feedback::IMusicManager> _music;
    core::MongoId _unconfirmed; // The pack whose opening the server has not answered yet.
    std::string _revealedBefore; // The ids of the cards that were turned when the last session ended.
    bool _playsMusic = false;
};

}

std::unique_ptr<IBoosterManager> MakeBoosterManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<feedback::IMusicManager> music)
{
    return std::make_unique<BoosterManager>(bus, changes, music);
}

}
