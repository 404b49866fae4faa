#include "engine/base/Text.h"
#include "model/net/TemplateSetName.h"
#include "model/net/WebMessagePostData.h"
#include "server/GameData.h"
#include "server/LogFile.h"
#include "server/Method.h"

#include <algorithm>
#include <set>

// What every game may ask for, logged in or not.
namespace server {
namespace {

using Repeated = Method::Repeated;

constexpr int64_t kMostTexts = 1000; // in one part

const Method kGetLastRecacheDate(
    "util.getLastRecacheDate", Repeated::Anew, [](Call& call) { return net::JsonOf(call.Data.Stamp()); });

// So many texts from that one on. A game that gets 1000 asks for more.
const Method kGetLocalizationPart("util.getLocalizationPart", Repeated::Anew, [](Call& call) {
    const auto& all = call.Data.TextsIn(call.Session.Language).All;
    const auto count = static_cast<int64_t>(all.size());
    const int64_t begin = std::clamp<int64_t>(call.Parameters[1].AsInteger(), 0, count);
    const int64_t end =
        std::min(count, begin + std::clamp<int64_t>(call.Parameters[0].AsInteger(), 1, kMostTexts));
    engine::JsonWriter json;
    json.BeginObject().Key("Loca").BeginObject();
    int64_t empty = 0;
    for (int64_t i = begin; i < end; ++i) {
        json.Key(all[i].first).Text(all[i].second);
        empty += all[i].second.empty();
    }
    json.Key("empty_count").Integer(empty).EndObject().EndObject();
    return engine::JsonText{json.Take()};
});

const Method kGetLocalization("util.getLocalization", Repeated::Anew, [](Call& call) {
    const std::string key(call.Parameters[0].AsText());
    engine::JsonWriter json;
    json.BeginObject().Key("hash").Text(key);
    json.Key("value").Text(call.Data.TextsIn(call.Session.Language).Get(key)).EndObject();
    return engine::JsonText{json.Take()};
});

// The sets asked for, in that order.
const Method kGetTemplates("templates.getTemplates", Repeated::Anew, [](Call& call) {
    std::string sets = "[";
    std::set<std::string> asked;
    for (const auto& set : engine::FromJson<std::vector<net::TemplateSetName>>(call.Parameters[0].ToText())) {
        const std::string name = set.service + "." + set.method;
        if (!asked.insert(name).second)
            throw CallError("the templates " + name + " were asked for twice");
        const std::string* const templates = call.Data.FindTemplates(name);
        if (!templates)
            throw CallError("there are no templates " + name);
        sets.append(sets.size() > 1 ? "," : "").append(*templates);
    }
    return engine::JsonText{std::move(sets.append("]"))};
});

// An error that a player's game reports.
const Method kThrowException("Util.throwException", Repeated::Once, [](Call& call) {
    call.Reports.Write("a game reports " + std::string(call.Parameters[0].AsText()) + ": "
        + std::string(call.Parameters[1].AsText()));
    return net::JsonOf(true);
});

}
}
