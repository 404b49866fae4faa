// What the calls of the friends cost on a full server, beside one with 100 clubs. None may be more than three
// times as slow.
#include "FastestRun.h"
#include "engine/base/Files.h"
#include "model/app/Settings.h"
#include "model/friends/FriendsSwitch.h"
#include "server/Responder.h"
#include "server/friends/Friendships.h"

#include <fmt/format.h>

#include <array>
#include <unistd.h>

namespace {

// The order is that of the timings in Measure, because the results are matched to these names by
// index alone.
constexpr std::array kCalls{"friends list", "invitation by name", "suggestions", "tick"};

// Pads the number with zeros to 64 digits. Founding and login both use it, so the login reaches
// the club that was founded under that number.
std::string IdentityOf(int club) { return fmt::format("{:064}", club); }

// Each club has invited the one that was founded before it.
void FoundClubs(const std::filesystem::path& file, const std::filesystem::path& data, int count)
{
    const server::GameData templates(data);
    server::Store store(file);
    // One transaction covers all the clubs, so the file is not committed once for each of them.
    server::Store::Transaction transaction(store);
    std::string former;
    for (int number = 0; number < count; ++number) {
        const server::Club club = server::NewClub(templates);
        club.User->Username = fmt::format("Club {}", number);
        club.User->Settings->UsernameValidated = true;
        // Levels go round from 1 to 20: club 45 gets level 6.
        club.User->CurrentLevel = 1 + number % 20;
        club.User->MaxFriendSlots = 30;
        store.Found(IdentityOf(number), club, server::kOwnAddress);
        // The first club has no predecessor and invites nobody.
        if (!former.empty())
            server::BeginFriendship(store.Tables(), club.User->Id.Value(), former);
        former = club.User->Id.Value();
    }
    transaction.Commit();
}

// Returns the microseconds of each call.
std::array<double, kCalls.size()> Measure(int clubs)
{
    // The number of the process keeps two runs at the same time apart. Both measurements of one
    // run use the same folder, so it must be gone before the second begins.
    const auto folder =
        std::filesystem::temp_directory_path() / fmt::format("touchline-friends-{}", ::getpid());
    const auto data = engine::content::Folder().parent_path() / "data";
    std::filesystem::create_directories(folder);
    FoundClubs(folder / "clubs.sqlite", data, clubs);
    server::Responder server(folder, data, false);
    // Counts up before each use, so the nine timed runs invite Club 21 to Club 29, a new one each
    // time. The caller is Club 10, whose earlier invitations concern only Clubs 9 and 11.
    int requests = 0, invited = 20;
    // Sends one request and throws unless the reply starts with an empty error. Otherwise a
    // refused call could pass for a fast one.
    const auto call = [&](const char* service, const char* method, const std::string& parameters) {
        const std::string body = fmt::format(R"({{"source":"{}","method":"{}","params":[{}],"id":{}}})",
            service, method, parameters, ++requests);
        if (const std::string reply = server.Answer(std::string(64, 'c'), body).Body;
            !reply.starts_with(R"({"error":null)"))
            throw engine::Error(reply);
    };
    // Comes before the timed calls and is not timed itself.
    call("user", "loginAction", fmt::format(R"("{}",{{}})", IdentityOf(10)));
    // The elements of a braced list are evaluated in order, so the list of friends is timed before
    // the new invitations are made.
    const std::array times{
        FastestRun([&] { call("friends", "getFriends", "30,0"); }),
        FastestRun(
            [&] { call("friends", "createInvite", fmt::format(R"("Club {}","username")", ++invited)); }),
        FastestRun([&] { call("friends", "getFriendSuggestions", ""); }),
        FastestRun(
            [&] { call("commands", "executeBatch", R"([{"command_name":"updateParkSimulation"}],"b")"); }),
    };
    std::filesystem::remove_all(folder);
    return times;
}

}

int main()
{
    // Set before the first server is made, so that both measurements run with the friends switched
    // on.
    friends::IsSwitchedOn = true;
    const auto few = Measure(100);
    const auto many = Measure(2000);
    // The last figure is the one with the limit of three: 200 us and 500 us give 2.50.
    for (size_t i = 0; i < kCalls.size(); ++i)
        fmt::print("{:20} {:8.0f} us with 100 clubs, {:8.0f} us with 2000: {:.2f} times\n", kCalls[i], few[i],
            many[i], many[i] / few[i]);
}
