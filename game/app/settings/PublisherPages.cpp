#include "app/settings/PublisherPages.h"

#include "app/LanguageHelper.h"
#include "engine/base/Percent.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "model/app/GetUserResponse.h"

#include <fmt/format.h>

#include <cstdlib>

namespace app {
namespace {

std::optional<std::string> AddressIn(const core::IConfig& config, std::string_view path)
{
    const std::string address(engine::Trim(config.GetValue(path).value_or("")));
    return address.empty() ? std::nullopt : std::optional(address);
}

}

void PublisherPages::Configure(const core::IConfig& config)
{
    _domain = config.GetValue("publisher/domain");
    _support = config.GetValue("publisher/support");
    _store = AddressIn(config, "publisher/store");
    _feedback = AddressIn(config, "publisher/feedback");
    _crossPromotion = AddressIn(config, "publisher/crosspromo");
    if (_crossPromotion && !_crossPromotion->ends_with('/'))
        *_crossPromotion += '/';
    _gameId = config.GetValue("publisher/gameid").value_or("0");
}

int PublisherPages::GameId() const
{
    int id = 0;
    if (!engine::ReadText(*engine::ValueTypeOf<int>(), engine::Trim(_gameId), &id))
        throw engine::Error("the configuration's publisher/gameid is no number: " + _gameId);
    return id;
}

std::optional<std::string> PublisherPages::LegalPage(const std::string& path) const
{
    if (!_domain)
        return {};
    return fmt::format(
        "https://{}.{}{}", engine::ToLower(LanguageHelper::GetSystemLanguageCode()), *_domain, path);
}

std::optional<std::string> PublisherPages::SupportPage(const GetUserResponse& user) const
{
    if (!_support)
        return {};
    const char* const prefix = std::getenv("TOUCHLINE_SUPPORT_PREFIX");
    const std::string hash = CryptoHelper::CreateMD5((prefix ? prefix : "") + user.SupportId + _gameId);
    return fmt::format("{}lang=&user={}&game={}&server=&userlevel={}&hash={}&isApp=1", *_support,
        engine::PercentEncoded(user.SupportId), engine::PercentEncoded(_gameId), user.CurrentLevel, hash);
}

}
