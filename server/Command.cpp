#include "server/Command.h"

#include "model/Change.h"
#include "model/net/ExecuteBatchResponse.h"
#include "model/net/RequestLimits.h"
#include "model/net/WebMessagePostData.h"
#include "server/LogFile.h"
#include "server/Method.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <set>

namespace server {
namespace {

std::map<std::string, Command::Effect>& All()
{
    static std::map<std::string, Command::Effect> all;
    return all;
}

constexpr size_t kLongestName = 64; // of a command, and of a batch
// In one batch, refused commands and unpaid purchases together: each costs a copy of the club.
constexpr size_t kMostBroken = 50;
constexpr int64_t kLongestDelay = 24 * 60 * 60; // seconds, of a game that could not reach the server
constexpr int64_t kLongestLead = 5; // seconds, of a game whose clock runs ahead

bool IsKnown(const std::string& name) { return Command::Find(name) || model::FindChange(name); }

// Returns the time that the entry names, within what can be believed.
int64_t TimeOf(const engine::JsonValue& entry, const Club& club)
{
    const int64_t now = core::EpochTime::NOW().ToLong();
    return std::max(
        club.LastChange, std::clamp(entry["time"].AsInteger(now), now - kLongestDelay, now + kLongestLead));
}

engine::JsonText Execute(const std::string& name, const engine::JsonValue& entry, Club& club, Call& call)
{
    club.LastChange = TimeOf(entry, club);
    club.Now = core::EpochTime(club.LastChange);
    if (const Command::Effect effect = Command::Find(name)) {
        const engine::JsonText answer = effect(club, entry, call);
        model::Conclude(club);
        return answer;
    }
    const economy::PaymentFailure failure = Repeat(name, entry, club);
    if (failure != economy::PaymentFailure::None)
        return net::JsonOf(economy::PaymentResponse{economy::PaymentResultIdent::Fault, failure});
    return Done();
}

// The commands of a game since it last reported, in the order in which they were given.
const Method kExecuteBatch("commands.executeBatch", Method::Repeated::Once, [](Call& call) {
    if (call.Parameters[0].Count() > net::kLongestBatch)
        throw CallError("the batch has too many commands");
    if (call.Parameters[1].AsText().size() > kLongestName)
        throw CallError("the id of the batch is too long");
    std::vector<engine::JsonValue> entries;
    call.Parameters[0].ForEachItem([&](engine::JsonValue entry) { entries.push_back(entry); });
    net::ExecuteBatchResponse response{.batch_id = std::string(call.Parameters[1].AsText())};
    Club club = call.LoadClub();

    std::set<size_t> refused;
    const auto refuse = [&](size_t i, std::string_view why) {
        call.Log.Write(fmt::format("refused {}: {}", entries[i].ToText(), why));
        response.batch[i].success = false;
        refused.insert(i);
    };
    const auto limitBroken = [&] {
        if (refused.size() + club.Unpaid > kMostBroken)
            throw CallError("too many commands are broken");
    };
    for (size_t i = 0; i < entries.size(); ++i) {
        const std::string name(entries[i]["command_name"].AsText().substr(0, kLongestName));
        response.batch.push_back({.action = name, .success = true});
        if (!IsKnown(name)) {
            refuse(i, "nobody handles this command");
            call.Store.CountUnknown(name, 1);
        }
        limitBroken();
    }

    // A command that throws may have changed half of something. What went before it is then repeated, from
    // the last copy of the club or from what is stored, and only then is the club copied again. So an honest
    // batch needs no copy, and no command runs more than twice.
    std::optional<Club> copy;
    size_t copied = 0; // So many commands have gone into it.
    const auto execute = [&](size_t i) {
        if (!refused.contains(i))
            response.batch[i].data = Execute(response.batch[i].action, entries[i], club, call);
    };
    call.Store.Mark();
    for (size_t i = 0; i < entries.size(); ++i) {
        try {
            execute(i);
        } catch (const DatabaseError&) {
            throw;
        } catch (const std::exception& error) {
            refuse(i, error.what());
            call.Store.ReturnToMark();
            club = copy ? std::move(*copy) : call.LoadClub();
            for (size_t before = copied; before < i; ++before)
                execute(before);
            copy = engine::DeepClone(club);
            copied = i + 1;
            call.Store.Mark();
        }
        limitBroken();
    }
    if (!call.Store.SaveUnlessTooLarge(std::move(club)))
        throw CallError("the club's record would become too large");
    return net::JsonOf(response);
});

}

Command::Command(const char* name, Effect effect)
{
    if (!All().emplace(name, effect).second)
        throw engine::Error(std::string("two commands are called ") + name);
}

economy::PaymentFailure Repeat(const std::string& name, const engine::JsonValue& entry, Club& club)
{
    const economy::PaymentFailure failure = model::FindChange(name)(entry, club);
    club.Unpaid += failure != economy::PaymentFailure::None;
    return failure;
}

Command::Effect Command::Find(const std::string& name)
{
    const auto found = All().find(name);
    return found == All().end() ? nullptr : found->second;
}

}
