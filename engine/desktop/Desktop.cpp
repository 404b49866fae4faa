/*
 * Sends reminders to the notification service and timers to systemd over the user's bus. NewCall
 * starts a message, the caller appends its arguments and Ask sends it; the reply reaches OnAnswer
 * only while Update runs sd_bus_process. So Update has to be called again and again, or
 * AwaitAnswers before the program ends. _unanswered counts the calls under way and ends both loops
 * at zero.
 */
#include "engine/desktop/Desktop.h"

#include "engine/base/Bytes.h"
#include "engine/base/Log.h"
#include "engine/base/Percent.h"
#include "engine/base/Text.h"

#include <fmt/format.h>
#include <systemd/sd-bus.h>

#include <chrono>

namespace engine {
namespace {

namespace fs = std::filesystem;

using Bus = std::unique_ptr<sd_bus, decltype(&sd_bus_close_unref)>;
using Message = std::unique_ptr<sd_bus_message, decltype(&sd_bus_message_unref)>;

struct Peer {
    const char *Name, *Path, *Interface;
};
constexpr Peer kNotifications{
    "org.freedesktop.Notifications", "/org/freedesktop/Notifications", "org.freedesktop.Notifications"};
constexpr Peer kSystemd{
    "org.freedesktop.systemd1", "/org/freedesktop/systemd1", "org.freedesktop.systemd1.Manager"};

constexpr uint64_t kSecond = 1'000'000; // microseconds
constexpr int kUsualTimeOnScreen = -1;

// systemd replaces variables in the arguments of a command.
std::string AsArgument(const fs::path& path) { return ReplaceAll(path.string(), "$", "$$"); }

// The error code keeps a failed read from throwing; the path is then empty.
fs::path ThisProgram()
{
    std::error_code unknown;
    return fs::read_symlink("/proc/self/exe", unknown);
}

class SessionDesktop final : public IDesktop {
public:
    // Members are initialised in the order of their declaration, and _unit reads _appName and
    // _folder, so it must stay declared after them. The folder is made absolute and normal first,
    // so that "a/../b" and "b" lead to the same unit name, and a later run can stop the timer of
    // an earlier one.
    SessionDesktop(Bus bus, std::string appName, const fs::path& dataFolder)
        : _bus(std::move(bus))
        , _appName(std::move(appName))
        , _folder(fs::absolute(dataFolder).lexically_normal())
        , _unit(fmt::format("{}-remind-{}", ToLower(_appName), Sha256(_folder.string()).substr(0, 16)))
    {
    }

    // Desktops read markup in the body of a notification, but not in its title.
    void Show(const LocalNotification& notification) override
    {
        const Message call = NewCall(kNotifications, "Notify");
        // Each letter gives the type of the next argument, and an array starts with its count: 0
        // actions, then 2 hints of name, type and value.
        sd_bus_message_append(call.get(), "susssasa{sv}i", _appName.c_str(), 0, "applications-games",
            notification.Title.c_str(), WithEntities(notification.Text).c_str(), 0, // no actions
            2, "frcolor", "s", notification.Colour.c_str(), "suppress-sound", "b", !notification.HasSound,
            kUsualTimeOnScreen);
        Ask(call);
    }

    void StartTimer(const std::vector<int64_t>& times) override
    {
        const Message call = NewCall(kSystemd, "StartTransientUnit");
        sd_bus_message* const to = call.get();
        sd_bus_message_append(to, "ss", (_unit + ".timer").c_str(), "replace");
        sd_bus_message_open_container(to, 'a', "(sv)");
        // The arguments are variadic, so each needs exactly the size its letter names: "t" reads
        // 64 bits, as kSecond has. Without AccuracyUSec systemd may delay a run by up to its
        // default of a minute. With RemainAfterElapse off, a timer that has run out is unloaded
        // and its name is free again.
        sd_bus_message_append(to, "(sv)(sv)", "AccuracyUSec", "t", kSecond, "RemainAfterElapse", "b", 0);
        // Each time becomes a property of its own, which is why the container is filled by hand.
        // 1700000000 is written as "@1700000000", which systemd reads as unix seconds.
        for (const int64_t time : times)
            sd_bus_message_append(
                to, "(sv)", "TimersCalendar", "a(ss)", 1, "OnCalendar", fmt::format("@{}", time).c_str());
        sd_bus_message_close_container(to);
        // A run that has failed is forgotten too, so that the next timer can have the same name.
        sd_bus_message_append(to, "a(sa(sv))", 1, (_unit + ".service").c_str(), 2, "CollectMode", "s",
            "inactive-or-failed", "ExecStart", "a(sasb)", 1, _program.c_str(), 3,
            AsArgument(_program).c_str(), "--remind", AsArgument(_folder).c_str(), 0);
        Ask(call);
    }

    void StopTimer() override
    {
        const Message call = NewCall(kSystemd, "StopUnit");
        sd_bus_message_append(call.get(), "ss", (_unit + ".timer").c_str(), "replace");
        Ask(call);
    }

    void Update() override
    {
        // sd_bus_process returns more than 0 as long as it got something done, 0 when nothing is
        // ready and less on an error, so the loop ends without waiting.
        while (_unanswered > 0 && sd_bus_process(_bus.get(), nullptr) > 0) { }
    }

    void AwaitAnswers(double seconds) override
    {
        using Clock = std::chrono::steady_clock;
        const auto end = Clock::now() + std::chrono::duration<double>(seconds);
        for (Update(); _unanswered > 0 && Clock::now() < end; Update()) {
            // Sleeps for a tenth of a second at most, so the deadline is overrun by little more
            // than that.
            if (sd_bus_wait(_bus.get(), kSecond / 10) < 0)
                return;
        }
    }

private:
    // If the message cannot be made, the pointer stays null through the caller's appends, and the
    // failure shows in Ask.
    Message NewCall(const Peer& peer, const char* method) const
    {
        sd_bus_message* call = nullptr;
        sd_bus_message_new_method_call(_bus.get(), &call, peer.Name, peer.Path, peer.Interface, method);
        return {call, &sd_bus_message_unref};
    }

    // The library refuses here a message that could not be built.
    void Ask(const Message& call)
    {
        // A call that is refused gets no answer, so it is not counted. The count must rise before
        // Update, whose loop does nothing at zero.
        if (const int result = sd_bus_call_async(_bus.get(), nullptr, call.get(), OnAnswer, this, 0);
            result < 0)
            Complain(std::generic_category().message(-result));
        else
            ++_unanswered;
        Update();
    }

    // A call that runs into the library's timeout arrives here too, as an error, so the count
    // still comes down.
    static int OnAnswer(sd_bus_message* answer, void* desktop, sd_bus_error*)
    {
        SessionDesktop& self = *static_cast<SessionDesktop*>(desktop);
        --self._unanswered;
        const sd_bus_error* const error = sd_bus_message_get_error(answer);
        // Stopping a timer that has run out or was never started is no failure.
        if (error && !sd_bus_error_has_name(error, "org.freedesktop.systemd1.NoSuchUnit"))
            self.Complain(error->message ? error->message : error->name);
        return 0;
    }

    void Complain(const std::string& reason)
    {
        // Only a reason that differs from the last one is logged: A, A, B gives two lines.
        if (std::exchange(_lastComplaint, reason) != reason)
            Log(LogKind::Warning, "the desktop cannot remind: " + reason);
    }

    Bus _bus;
    const std::string _appName;
    const fs::path _folder;
    const std::string _unit; // the name of the timer and of its service, without the ending
    const fs::path _program = ThisProgram(); // It is read early, because an update may replace the file.
    int _unanswered = 0;
    std::string _lastComplaint;
};

}

std::unique_ptr<IDesktop> ConnectDesktop(const std::string& appName, const fs::path& dataFolder)
{
    sd_bus* bus = nullptr;
    if (sd_bus_open_user(&bus) < 0) {
        Log(LogKind::Warning, "the desktop cannot remind: there is no session bus");
        return nullptr;
    }
    return std::make_unique<SessionDesktop>(Bus(bus, &sd_bus_close_unref), appName, dataFolder);
}

}
