#pragma once

#include <filesystem>

// Does what `touchline --remind FOLDER` asks for, which the desktop's timer runs after the game has ended: it
// shows the reminders that are due and strikes them. It opens no window and does not claim the folder.
// Returns the program's exit code.
int Remind(const std::filesystem::path& dataFolder);
