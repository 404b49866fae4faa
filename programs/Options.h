#pragma once

#include "net/ServerAddress.h"

#include <cstdint>
#include <optional>
#include <string>

// What the command line asks for.
struct Options {
    bool Headless = false; // no window, no sound
    bool Development = false;
    int64_t Frames = -1; // then end; -1: until the player quits
    std::string Data; // another folder for what is kept between runs
    std::string Remind; // a data folder whose due reminders are to be shown, in place of playing
    std::string Scene = "scenes/start";
    bool Invites = false; // The game's server lets others in.
    bool Friends = false;
    std::optional<int> Port; // of the game's server
    std::optional<net::ServerAddress> Join; // another's server, in place of the game's own

    // Ends the program with a line of help for what it does not know.
    static Options Read(int count, char** arguments);
};
