#pragma once

#include "core/Config.h"
#include "core/Services.h"

#include <memory>
#include <optional>
#include <string>

namespace app {

struct GetUserResponse;

// The web pages of whoever publishes this copy of the game, as the configuration names them
// (docs/publisher.md).
class PublisherPages final : public core::IService, public core::IConfigurable {
public:
    void Configure(const core::IConfig& config) override;

    // All return nothing when the configuration names no such page.
    std::optional<std::string> LegalPage(const std::string& path) const;
    std::optional<std::string> SupportPage(const GetUserResponse& user) const;
    const std::optional<std::string>& StorePage() const { return _store; } // where the game is rated
    const std::optional<std::string>& FeedbackPage() const { return _feedback; }
    const std::optional<std::string>& CrossPromotionHost() const
    {
        return _crossPromotion;
    } // It ends with "/".

    int GameId() const;

private:
    std::optional<std::string> _domain, _support, _store, _feedback, _crossPromotion;
    std::string _gameId;
};

inline std::unique_ptr<PublisherPages> MakePublisherPages() { return std::make_unique<PublisherPages>(); }

}
