/*
 * Tells a club its news and remembers what it has seen. Asking changes nothing in the club, so an
 * entry is sent again each time until setNotificationFetched puts its id into FetchedNews.
 */
#include "server/News.h"

#include "engine/base/Table.h"
#include "server/Command.h"
#include "server/GameData.h"

#include <algorithm>

namespace server {
namespace {

bool HasSeen(const Club& club, const core::MongoId& news)
{
    return std::ranges::count(club.FetchedNews, news) > 0;
}

comeback::VOBackendNotification Translated(const News& news, const Texts& texts)
{
    // Empty parameters are read as an empty object, because an empty text is not valid JSON.
    auto params = engine::FromJson<net::TransferData>(news.Params.Text.empty() ? "{}" : news.Params.Text);
    for (const char* key : {"title", "body"}) {
        if (params.Find(key))
            params.Add(key, std::string(texts.Get(news.Param(key))));
    }
    return {news.Id, news.Type, net::JsonOf(params)};
}

const Command kGetNotifications("getNotifications", [](Club& club, const engine::JsonValue&, Call& call) {
    comeback::GetNotificationsResponse waiting;
    for (const News& news : call.Data.AllNews()) {
        // With a MinLevel of 5, a club at level 4 is not told yet, one at level 5 is.
        if (news.MinLevel <= club.User->CurrentLevel && !HasSeen(club, news.Id))
            waiting.push_back(Translated(news, call.Data.TextsIn(call.Session.Language)));
    }
    return net::JsonOf(waiting);
});

const Command kSetNotificationFetched(
    "setNotificationFetched", [](Club& club, const engine::JsonValue& entry, Call& call) {
        const core::MongoId id = entry["notification_id"].AsText();
        // Unknown ids are refused, so they cannot pile up in the club's record.
        if (std::ranges::count(call.Data.AllNews(), id, &News::Id) == 0)
            throw engine::Error("there are no such news");
        // A repeated report succeeds but adds no second id.
        if (!HasSeen(club, id))
            club.FetchedNews.push_back(id);
        return Done();
    });

}

const engine::Table News::kTable =
    engine::Describe<News, comeback::VOBackendNotification>("News", {{"min_level", &News::MinLevel}});

}
