#include "Options.h"

#include "engine/base/Table.h"

#include <fmt/format.h>

#include <cstdlib>
#include <string_view>

namespace {

constexpr std::string_view kHelp = R"(touchline [options]
  --invite       let friends play on this game's server, and print the line for them
  --port N       let that server listen on this port instead of 7460
  --join LINE    play on the server of whoever sent this line, or at https://NAME/
  --friends      let clubs invite, write to and help each other; the server needs it too
  --headless     without window and sound
  --frames N     end after N frames
  --data DIR     keep this player's things in DIR
  --scene NAME   begin with content/NAME.prefab
  --remind DIR   show the reminders that are due in DIR, and end
  --dev          run as a development build
)";

[[noreturn]] void Refuse(std::string_view why)
{
    fmt::print(stderr, "touchline: {}\n", why);
    std::exit(2);
}

}

Options Options::Read(int count, char** arguments)
{
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string_view option = arguments[i];
        const auto value = [&]() -> std::string {
            if (++i < count)
                return arguments[i];
            Refuse(fmt::format("{} needs a value", option));
        };
        if (option == "--headless") {
            options.Headless = true;
        } else if (option == "--dev") {
            options.Development = true;
        } else if (option == "--data") {
            options.Data = value();
        } else if (option == "--remind") {
            options.Remind = value();
        } else if (option == "--scene") {
            options.Scene = value();
        } else if (option == "--frames") {
            if (!engine::ReadText(*engine::ValueTypeOf<int64_t>(), value(), &options.Frames)
                || options.Frames < 0)
                Refuse("--frames needs a number");
        } else if (option == "--invite") {
            options.Invites = true;
        } else if (option == "--friends") {
            options.Friends = true;
        } else if (option == "--port") {
            if (!engine::ReadText(*engine::ValueTypeOf<int>(), value(), &options.Port.emplace()))
                Refuse("--port needs a number");
        } else if (option == "--join") {
            options.Join = net::ServerAddress::Read(value());
            if (!options.Join)
                Refuse("--join needs the whole line that your friend's game has printed, ADDRESS:PORT/KEY");
        } else if (option == "--help") {
            fmt::print("{}", kHelp);
            std::exit(0);
        } else {
            Refuse(fmt::format("there is no option {}; --help lists them", option));
        }
    }
    if (options.Join && (options.Invites || options.Port))
        Refuse("who joins has no server of his own, so --join goes with neither --invite nor --port");
    if (options.Invites && options.Development)
        Refuse("--dev cannot go with --invite, because a development server answers only this machine");
    return options;
}
