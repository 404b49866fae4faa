#include "Options.h"

#include "engine/base/Table.h"

#include <fmt/format.h>

#include <cstdlib>
#include <string_view>

namespace {

constexpr std::string_view kHelp = R"(touchline [options]
  --headless     without window and sound
  --frames N     end after N frames
  --data DIR     keep this player's things in DIR
  --scene NAME   begin with content/NAME.prefab
  --remind DIR   show the reminders that are due in DIR, and end
  --dev          run as a development build
)";

}

Options Options::Read(int count, char** arguments)
{
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string_view option = arguments[i];
        const auto value = [&]() -> std::string {
            if (++i < count)
                return arguments[i];
            fmt::print(stderr, "touchline: {} needs a value\n", option);
            std::exit(2);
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
                || options.Frames < 0) {
                fmt::print(stderr, "touchline: --frames needs a number\n");
                std::exit(2);
            }
        } else {
            fmt::print(option == "--help" ? stdout : stderr, "{}", kHelp);
            std::exit(option == "--help" ? 0 : 2);
        }
    }
    return options;
}
