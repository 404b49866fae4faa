#include "server/Command.h"

#include "net/ExecuteBatchResponse.h"
#include "net/WebMessagePostData.h"
#include "server/LogFile.h"
#include "server/Method.h"

#include <fmt/format.h>

#include <set>

namespace server {
namespace {

std::map<std::string, Command::Effect>& All()
{
    static std::map<std::string, Command::Effect> all;
    return all;
}

constexpr size_t kLongestName = 64;
constexpr size_t kMostRefused = 50; // in one batch; beyond that it is not worth the time

// The commands of a game since it last reported, in the order in which they were given.
const Method kExecuteBatch("commands.executeBatch", Method::Repeated::Once, [](Call& call) {
    std::vector<engine::JsonValue> entries;
    call.Parameters[0].ForEachItem([&](engine::JsonValue entry) { entries.push_back(entry); });
    net::ExecuteBatchResponse response{.batch_id = std::string(call.Parameters[1].AsText())};
    response.batch.resize(entries.size());

    Club club = call.LoadClub();
    std::set<size_t> refused;
    for (size_t next = 0; next < entries.size();) {
        const size_t i = next++;
        if (refused.contains(i))
            continue;
        const std::string name(entries[i]["command_name"].AsText());
        try {
            if (name.empty() || name.size() > kLongestName)
                throw engine::Error("this is the name of no command");
            const Command::Effect effect = Command::Find(name);
            const engine::JsonText result = effect ? effect(club, entries[i], call.Data) : Done();
            response.batch[i] = {.action = name, .success = true, .data = result};
        } catch (const std::exception& error) {
            call.Log.Write(fmt::format("refused {}: {}", entries[i].ToText(), error.what()));
            response.batch[i] = {.action = name, .success = false};
            refused.insert(i);
            if (refused.size() > kMostRefused)
                throw CallError("too many commands are broken");
            club = call.LoadClub(); // the others begin anew without it
            next = 0;
        }
    }
    std::map<std::string, int> unknown;
    for (const net::ExecutionBatchResult& result : response.batch) {
        if (result.success && !Command::Find(result.action))
            ++unknown[result.action];
    }
    for (const auto& [name, count] : unknown) {
        call.Log.Write("nobody handles the command " + name);
        call.Store.CountUnknown(name, count);
    }
    club.User.RandomSeed = club.Random.Base;
    call.Store.Save(std::move(club));
    return net::JsonOf(response);
});

}

Command::Command(const char* name, Effect effect)
{
    if (!All().emplace(name, effect).second)
        throw engine::Error(std::string("two commands are called ") + name);
}

Command::Effect Command::Find(const std::string& name)
{
    const auto found = All().find(name);
    return found == All().end() ? nullptr : found->second;
}

}
