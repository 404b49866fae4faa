#pragma once

#include "model/online/RefereeCase.h"

#include <atomic>
#include <filesystem>
#include <string_view>

namespace server {

// Returns where `touchline-match` lies: beside the running program.
std::filesystem::path RefereeProgram();

// Runs the program with --judge and waits for its answer. Throws with the reason when it cannot be started,
// fails, says something else or takes more than 10 seconds, and as soon as `isCalledOff` is set. The calling
// thread must have SIGPIPE blocked.
online::RefereeAnswer AskReferee(
    const std::filesystem::path& program, std::string_view refereeCase, const std::atomic<bool>& isCalledOff);

}
