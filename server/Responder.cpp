#include "server/Responder.h"

#include "engine/base/Bytes.h"
#include "model/core/EpochTime.h"
#include "model/net/RequestLimits.h"
#include "model/net/WebMessagePostData.h"
#include "server/Method.h"

#include <fmt/format.h>

#include <utility>

namespace server {
namespace {

constexpr engine::JsonLimits kLimits{.Bytes = net::kLargestRequest, .Depth = 40};
constexpr size_t kCookieBytes = 32;

std::string Result(const engine::JsonText& result)
{
    return R"({"error":null,"result":)" + (result.Text.empty() ? "null" : result.Text) + "}";
}

std::string Failure(const std::string& message, int code)
{
    return R"({"error":)" + engine::ToJson(net::WebError{.message = message, .code = code, .data = {"[]"}})
        + R"(,"result":null})";
}

}

Responder::Responder(const std::filesystem::path& folder, const std::filesystem::path& data,
    bool isDevelopment, Beginning beginning, RelayOptions relay)
    : _data(data, beginning)
    , _log(folder / "server.log")
    , _reports(folder / "reports.log")
    , _store(folder / "clubs.sqlite")
    , _isDevelopment(isDevelopment)
    , _desk(_store, _data, _log, _turns, std::move(relay))
{
    const Turn turn(_turns); // The referee may be at work already.
    if (const std::string unknown = _store.UnknownCommands(); !unknown.empty())
        _log.Write("commands that were not carried out so far: " + unknown);
}

Responder::Reply Responder::Answer(std::string cookie, std::string_view body, std::string_view address)
{
    Turn turn(_turns, address);
    Reply reply;
    if (cookie.size() != 2 * kCookieBytes)
        cookie = reply.Cookie = engine::ToHex(engine::RandomBytes(kCookieBytes));
    const std::string key = engine::Sha256(cookie);
    _desk.CatchUp(turn, key);
    core::EpochTime::UpdateNow();
    try {
        if (std::exchange(_isStoreDamaged, false) && _store.DropDamagedReplies())
            _log.Write("only stored replies were damaged, and these are dropped now");
        Store::Transaction transaction(_store);
        Session session = _store.FindSession(key);
        const std::string clubBefore = session.Club;
        _store.Tidy();
        std::string answer = AnswerIn(session, body, address);
        transaction.Commit();
        reply.Body = std::move(answer);
        _desk.NoteCall(clubBefore, session);
    } catch (const CallError& error) {
        reply.Body = Failure(error.what(), error.Code);
    } catch (const DatabaseError& error) {
        _log.Write(error.what());
        reply.Failure = error.what();
        _isStoreDamaged = error.IsDamage;
    } catch (const std::exception& error) {
        _log.Write(fmt::format("a request failed: {}", error.what()));
        reply.Body = Failure("the server could not carry out the request", 0);
    }
    return reply;
}

RelayDesk::Answer Responder::AnswerRelay(
    const std::string& cookie, std::string_view body, std::string_view address)
{
    const std::string key = engine::Sha256(cookie);
    Turn turn(_turns, address);
    core::EpochTime::UpdateNow();
    return _desk.Serve(turn, key, body);
}

void Responder::HoldNoMore()
{
    const Turn turn(_turns);
    _desk.HoldNoMore();
}

std::string Responder::AnswerIn(Session& session, std::string_view body, std::string_view address)
{
    const engine::JsonDocument document(body, kLimits);
    const engine::JsonValue root = document.Root();
    const std::string name = fmt::format("{}.{}", root["source"].AsText(), root["method"].AsText());
    const int64_t id = root["id"].AsInteger();
    const Method* const method = Method::Find(name);
    if (!method)
        throw CallError("there is no method " + name);
    if (id < 0)
        throw CallError("the id of a request is never negative");

    const bool isOnce = method->WhenRepeated == Method::Repeated::Once;
    if (isOnce) {
        if (std::optional<std::string> given = _store.FindReply(session, id, body))
            return std::move(*given);
    }
    Call call{
        _store, _data, _log, _isDevelopment, session, root["params"], address, _reports, _desk.GetRelay()};
    std::string reply = Result(method->Run(call));
    if (isOnce)
        _store.KeepReply(session, id, body, reply);
    return reply;
}

}
