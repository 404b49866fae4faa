#pragma once

#include "engine/desktop/LocalNotification.h"

#include <filesystem>
#include <functional>
#include <vector>

namespace engine {

// The notifications that wait for their time. They are kept in a file of the data folder, which each change
// writes at once. Times are unix seconds.
class LocalNotifications {
public:
    explicit LocalNotifications(const std::filesystem::path& dataFolder); // A damaged file is set aside.

    void Schedule(const LocalNotification& notification); // It replaces one with the same id.
    void Cancel(const std::function<bool(const LocalNotification&)>& isMeant);
    std::vector<LocalNotification> TakeDue(int64_t now); // Strikes them and returns them, the oldest first.

    const std::vector<LocalNotification>& Waiting() const { return _waiting; } // the next one first
    std::vector<int64_t> DueTimes() const; // Returns each time once.

private:
    void Save() const;

    std::filesystem::path _file;
    std::vector<LocalNotification> _waiting;
};

}
