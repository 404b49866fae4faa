#pragma once

#include <cstdint>
#include <string>

// What the command line asks for.
struct Options {
    bool Headless = false; // no window, no sound
    bool Development = false;
    int64_t Frames = -1; // then end; -1: until the player quits
    std::string Data; // another folder for what is kept between runs
    std::string Remind; // a data folder whose due reminders are to be shown, in place of playing
    std::string Scene = "scenes/start";

    // Ends the program with a line of help for what it does not know.
    static Options Read(int count, char** arguments);
};
