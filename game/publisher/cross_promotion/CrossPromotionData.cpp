#include "publisher/cross_promotion/CrossPromotionData.h"

#include "app/LanguageHelper.h"
#include "engine/base/Bytes.h"
#include "engine/base/Json.h"
#include "engine/base/Percent.h"
#include "engine/base/Settings.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <cstdlib>

namespace publisher {
namespace {

using engine::PercentEncoded;

constexpr const char* kInstallsKey = "CrosspromoInstalls";

}

CrossPromotionGameData CrossPromotionGameData::Of(int64_t userId, int gameId, int customReward)
{
    const std::string language = app::PublisherLanguageHelper::GetLanguageCode(engine::Device::Language());
    return {gameId, userId, customReward, engine::ToLower(language), app::OsAndStoreHelper::OS(),
        app::OsAndStoreHelper::AppStore().Name};
}

std::string CrossPromotionGameData::ToJsonString() const
{
    engine::JsonWriter json;
    json.BeginObject()
        .Key("pure_game")
        .Integer(GameId)
        .Key("customReward")
        .Text(std::to_string(CustomReward));
    json.Key("lang").Text(Lang).Key("os").Text(OS).Key("store").Text(Store).Key("userId").Integer(UserId);
    return json.EndObject().Take();
}

std::string CrossPromotionGameData::ToQuery() const
{
    return fmt::format("pure_game={}&lang={}&os={}&store={}&userId={}", GameId, PercentEncoded(Lang),
        PercentEncoded(OS), PercentEncoded(Store), UserId);
}

std::string CrossPromotionGameData::CalculateHash(int targetGameId) const
{
    const char* const secret = std::getenv("TOUCHLINE_CROSSPROMO_SECRET");
    return engine::Sha1(fmt::format("{}{}{}{}", UserId, GameId, targetGameId, secret ? secret : ""));
}

std::string CrossPromotionInstallData::ToForm(const CrossPromotionGameData& game) const
{
    return fmt::format("mode=registerinstall&userId={}&gameId={}&targetId={}&lang={}&hash={}", game.UserId,
        game.GameId, GameId, PercentEncoded(game.Lang), PercentEncoded(Hash));
}

CrossPromotionInstalls CrossPromotionInstalls::Load()
{
    try {
        return engine::FromJson<CrossPromotionInstalls>(
            engine::Settings::Stored().GetText(kInstallsKey, "{}"));
    } catch (const engine::JsonError&) {
        return {};
    }
}

void CrossPromotionInstalls::Save() const
{
    engine::Settings::Stored().SetText(kInstallsKey, engine::ToJson(*this));
}

const engine::Table CrossPromotionInstallData::kTable =
    engine::Describe<CrossPromotionInstallData>("CrossPromotionInstallData",
        {
            {"GameId", &CrossPromotionInstallData::GameId},
            {"PackageName", &CrossPromotionInstallData::PackageName},
            {"Hash", &CrossPromotionInstallData::Hash},
        });

const engine::Table CrossPromotionInstalls::kTable = engine::Describe<CrossPromotionInstalls>(
    "CrossPromotionInstalls", {{"CrossPromotionInstallData", &CrossPromotionInstalls::Records}});

const engine::Table PromotedGame::kTable = engine::Describe<PromotedGame>("PromotedGame",
    {
        {"crosspromotion_active", &PromotedGame::IsActive},
        {"identifier", &PromotedGame::Identifier},
        {"is_installed", &PromotedGame::IsInstalled},
    });

const engine::Table MessageFromJS::kTable = engine::Describe<MessageFromJS>("MessageFromJS",
    {
        {"action", &MessageFromJS::action},
        {"message", &MessageFromJS::message},
        {"url", &MessageFromJS::url},
        {"log", &MessageFromJS::log},
        {"targetGameId", &MessageFromJS::targetGameId},
        {"page", &MessageFromJS::page},
        {"packageName", &MessageFromJS::packageName},
        {"promotedPackageNames", &MessageFromJS::promotedPackageNames},
    });

}
