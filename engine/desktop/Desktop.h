#pragma once

#include "engine/desktop/LocalNotification.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// The services of the user's session that remind him of one data folder's game. They are asked without
// waiting, because one that hangs must not hold up a frame. What fails is logged.
class IDesktop {
public:
    virtual ~IDesktop() = default;

    virtual void Show(const LocalNotification& notification) = 0;
    // Has `PROGRAM --remind FOLDER` run at each of these unix times, until the user logs out.
    virtual void StartTimer(const std::vector<int64_t>& times) = 0;
    virtual void StopTimer() = 0;

    virtual void Update() = 0; // Carries on what was asked. It never waits.
    virtual void AwaitAnswers(double seconds) = 0; // for a program that is about to end
};

// Returns the desktop behind the session bus. Without such a bus it logs one line and returns null.
std::unique_ptr<IDesktop> ConnectDesktop(const std::string& appName, const std::filesystem::path& dataFolder);

}
