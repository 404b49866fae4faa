#include "engine/desktop/Desktop.h"
#include "engine/base/Errors.h"
#include "support/Program.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <systemd/sd-bus.h>

#include <csignal>
#include <cstdio>
#include <map>

namespace engine {
namespace {

// A session bus of its own, on which this plays the notification service and systemd and answers nothing.
class Session {
public:
    Session()
    {
        const std::string address = "unix:path=" + (_folder / "bus").string();
        setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), 1);
        _daemon = popen(("exec dbus-daemon --session --print-pid --address=" + address).c_str(), "r");
        if (std::fscanf(_daemon, "%d", &_process) != 1 || sd_bus_open_user(&_bus) < 0)
            throw Error("dbus-daemon does not start");
        sd_bus_request_name(_bus, "org.freedesktop.Notifications", 0);
        sd_bus_request_name(_bus, "org.freedesktop.systemd1", 0);
        sd_bus_add_fallback(_bus, nullptr, "/", Note, this);
    }
    ~Session()
    {
        sd_bus_close_unref(_bus);
        kill(_process, SIGTERM);
        pclose(_daemon);
    }

    // Returns the arguments of the call of that method, as the library prints them.
    std::string Await(IDesktop& desktop, const std::string& method)
    {
        for (int round = 0; round < 6000 && !_calls.contains(method); ++round) {
            desktop.Update();
            if (sd_bus_process(_bus, nullptr) == 0)
                sd_bus_wait(_bus, 10'000);
        }
        return _calls[method];
    }

private:
    static int Note(sd_bus_message* call, void* session, sd_bus_error*)
    {
        std::string text(8192, '\0');
        FILE* const file = fmemopen(text.data(), text.size(), "w");
        sd_bus_message_dump(call, file, 0);
        std::fclose(file);
        static_cast<Session*>(session)->_calls[sd_bus_message_get_member(call)] = text.c_str();
        return 1;
    }

    test::TemporaryFolder _folder;
    FILE* _daemon = nullptr;
    int _process = 0;
    sd_bus* _bus = nullptr;
    std::map<std::string, std::string> _calls;
};

TEST(Desktop, AsksTheSessionsServicesWithoutWaitingForThem)
{
    Session session;
    const auto desktop = ConnectDesktop("Touchline", "/home/$ann/club");
    desktop->Show({.Title = "Full", .Text = "<b>Tom & Jim"});
    desktop->StartTimer({1'800'000'000, 1'800'000'060});
    desktop->StopTimer();

    EXPECT_NE(session.Await(*desktop, "Notify").find("\"&lt;b&gt;Tom &amp; Jim\""), std::string::npos);
    const std::string stop = session.Await(*desktop, "StopUnit"),
                      start = session.Await(*desktop, "StartTransientUnit");
    const std::string timer = stop.substr(stop.find("touchline-remind-"), 39);
    EXPECT_TRUE(timer.ends_with(".timer")) << timer;
    for (const char* part : {timer.c_str(), "@1800000000", "@1800000060", "--remind", "/home/$$ann/club"})
        EXPECT_NE(start.find(part), std::string::npos) << part;
}

TEST(Desktop, WithoutASessionBusThereIsOneLineInTheLog)
{
    const test::LogWatch log;
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
    EXPECT_FALSE(ConnectDesktop("Touchline", "/home/ann/club"));
    EXPECT_EQ(log.Entries().size(), 1u);
}

}
}
