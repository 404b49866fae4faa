/*
 * Keeps the waiting notifications sorted by Due and mirrors them in a JSON file. The constructor
 * loads them, and Schedule, Cancel and TakeDue save only if something has changed. TakeDue and
 * DueTimes rely on the order, which Schedule keeps by the place where it inserts.
 */
#include "engine/desktop/LocalNotifications.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"

#include <algorithm>

namespace engine {

const Table LocalNotification::kTable = Describe<LocalNotification>("LocalNotification",
    {
        {"id", &LocalNotification::Id},
        {"due", &LocalNotification::Due},
        {"title", &LocalNotification::Title},
        {"text", &LocalNotification::Text},
        {"colour", &LocalNotification::Colour},
        {"sound", &LocalNotification::HasSound},
    });

LocalNotifications::LocalNotifications(const std::filesystem::path& dataFolder)
    : _file(dataFolder / "reminders.json")
{
    try {
        // A missing file counts as an empty list. Text that does not parse leaves _waiting empty,
        // and the next Save writes the file anew.
        _waiting = FromJson<std::vector<LocalNotification>>(ReadFile(_file).value_or("[]"));
    } catch (const JsonError&) {
        SetAside(_file);
    }
}

void LocalNotifications::Schedule(const LocalNotification& notification)
{
    if (std::ranges::count(_waiting, notification) > 0)
        return;
    std::erase_if(_waiting, [&](const auto& other) { return other.Id == notification.Id; });
    // A notification goes behind those with the same time, so equal ones keep the order in which
    // they were scheduled.
    _waiting.insert(
        std::ranges::upper_bound(_waiting, notification.Due, {}, &LocalNotification::Due), notification);
    Save();
}

void LocalNotifications::Cancel(const std::function<bool(const LocalNotification&)>& isMeant)
{
    if (std::erase_if(_waiting, isMeant) > 0)
        Save();
}

std::vector<LocalNotification> LocalNotifications::TakeDue(int64_t now)
{
    // One that is due exactly now is taken too: of 10, 20 and 30, now = 20 takes the first two.
    const auto end = std::ranges::find_if(_waiting, [now](const auto& waiting) { return waiting.Due > now; });
    std::vector<LocalNotification> due(_waiting.begin(), end);
    _waiting.erase(_waiting.begin(), end);
    if (!due.empty())
        Save();
    return due;
}

std::vector<int64_t> LocalNotifications::DueTimes() const
{
    std::vector<int64_t> times;
    for (const LocalNotification& notification : _waiting) {
        // Comparing neighbours is enough in a sorted list: 10, 20, 20 gives 10, 20.
        if (times.empty() || times.back() != notification.Due)
            times.push_back(notification.Due);
    }
    return times;
}

void LocalNotifications::Save() const { WriteFile(_file, ToJson(_waiting, JsonStyle::Indented)); }

}
