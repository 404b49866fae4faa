/*
 * Runs the game's server by itself until a signal ends it. Read turns the command line into
 * options or ends the program through Refuse. main then blocks the ending signals, builds the
 * server, prints how to reach it and sleeps in sigwait. Leaving that block destroys the server in
 * the ordinary way, which a signal's default action would not do.
 */
#include "Invitation.h"

#include "engine/base/Files.h"
#include "engine/base/Table.h"
#include "model/friends/FriendsSwitch.h"
#include "server/Server.h"

#include <fmt/format.h>

#include <csignal>
#include <cstdlib>
#include <string_view>

namespace {

constexpr std::string_view kHelp = R"(touchline-server [options]
  --folder DIR   keep the clubs in DIR
  --data DIR     serve the templates and texts in DIR
  --host HOST    listen there, with TLS, instead of on this machine alone; :: is every address
  --port N       listen on this port instead of any free one
  --friends      let clubs invite, write to and help each other
  --dev          tell games of this machine all accounts
  --settled      let new clubs begin past their first day, as tests want them
)";

// Exit code 2 stands for a mistake in the command line, while main returns 1 when the server
// cannot start.
[[noreturn]] void Refuse(std::string_view why)
{
    fmt::print(stderr, "touchline-server: {}\n", why);
    std::exit(2);
}

// Options without a value are dealt with first and go on to the next word; the rest take the word
// that follows. If an option is repeated, the last value holds.
server::Options Read(int count, char** arguments)
{
    server::Options options{.Folder = engine::DataFolder() / "server"};
    for (int i = 1; i < count; ++i) {
        const std::string_view option = arguments[i];
        if (option == "--dev") {
            options.IsDevelopment = true;
            continue;
        }
        if (option == "--friends") {
            friends::IsSwitchedOn = true;
            continue;
        }
        if (option == "--settled") {
            options.Beginning = server::Beginning::Settled;
            continue;
        }
        if (option == "--help") {
            fmt::print("{}", kHelp);
            std::exit(0);
        }
        // Checked before a value is fetched, so an unknown last word is reported as unknown and
        // not as lacking a value.
        if (option != "--folder" && option != "--data" && option != "--host" && option != "--port")
            Refuse(fmt::format("there is no option {}; --help lists them", option));
        // Moves on to the value, which the loop then does not see as an option. The value is taken
        // as it is: "--folder --dev" names a folder "--dev".
        if (++i == count)
            Refuse(fmt::format("{} needs a value", option));
        const std::string_view value = arguments[i];
        if (option == "--folder")
            options.Folder = value;
        else if (option == "--data")
            options.Data = value;
        else if (option == "--host")
            options.Host = value;
        else if (!engine::ReadText(*engine::ValueTypeOf<int>(), value, &options.Port))
            Refuse("--port needs a number");
    }
    return options;
}

}

int main(int count, char** arguments)
{
    const server::Options options = Read(count, arguments);

    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    struct sigaction hangUp = {};
    // Without a new action this only asks for the present one.
    sigaction(SIGHUP, nullptr, &hangUp);
    if (hangUp.sa_handler != SIG_IGN) // Whoever starts it with nohup wants it to outlive the terminal.
        sigaddset(&ends, SIGHUP);
    // Must come before the server is built, because a thread inherits the mask of the one that
    // starts it.
    pthread_sigmask(SIG_BLOCK, &ends, nullptr); // in all threads, so that they wait for sigwait

    try {
        engine::SetDataFolder(options.Folder); // It keeps nothing anywhere else.
        const server::Server server(options);
        if (server.Key().empty())
            fmt::print("{}\n", server.Endpoint());
        else
            PrintInvitations(server);
        // Whoever started this program through a pipe needs the address now, while the server
        // runs, and not when the buffer is emptied at the end.
        std::fflush(stdout);
        int signal = 0;
        sigwait(&ends, &signal);
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "touchline-server cannot start: {}\n", error.what());
        return 1;
    }
}
