#include "server/relay/Referee.h"

#include "engine/base/Clock.h"
#include "engine/base/Json.h"

#include <fmt/format.h>

#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace server {
namespace {

constexpr double kPatience = 10; // seconds
constexpr int kGlance = 20; // milliseconds
constexpr size_t kLongestAnswer = 4 << 10;

struct Pipe {
    Pipe()
    {
        if (::pipe2(Ends, O_CLOEXEC) != 0)
            throw engine::Error(fmt::format("there is no pipe: {}", std::strerror(errno)));
    }
    ~Pipe()
    {
        Close(0);
        Close(1);
    }
    Pipe(const Pipe&) = delete;

    void Close(int end)
    {
        if (Ends[end] >= 0)
            ::close(std::exchange(Ends[end], -1));
    }

    int Ends[2] = {-1, -1}; // for reading and for writing
};

// A running referee, who does not outlive this object.
class Child {
public:
    Child(std::string program, int input, int output)
    {
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, input, STDIN_FILENO);
        posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
        // Otherwise he would keep the port of a server that is killed.
        posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
        std::string option = "--judge";
        char* const arguments[] = {program.data(), option.data(), nullptr};
        const int error = ::posix_spawn(&_process, program.c_str(), &files, nullptr, arguments, environ);
        posix_spawn_file_actions_destroy(&files);
        if (error)
            throw engine::Error(fmt::format("{} cannot be started: {}", program, std::strerror(error)));
    }
    ~Child()
    {
        ::kill(_process, SIGKILL);
        ::waitpid(_process, nullptr, 0);
    }
    Child(const Child&) = delete;

private:
    pid_t _process = 0;
};

}

std::filesystem::path RefereeProgram()
{
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "touchline-match";
}

online::RefereeAnswer AskReferee(
    const std::filesystem::path& program, std::string_view refereeCase, const std::atomic<bool>& isCalledOff)
{
    const double end = engine::Clock::Current().Seconds() + kPatience;
    Pipe input, output;
    const Child child(program.string(), input.Ends[0], output.Ends[1]);
    input.Close(0);
    output.Close(1);
    ::fcntl(input.Ends[1], F_SETFL, O_NONBLOCK);

    std::string answer;
    while (!answer.ends_with('\n')) {
        if (isCalledOff || engine::Clock::Current().Seconds() > end)
            throw engine::Error("he did not answer in time");
        pollfd watched[] = {{input.Ends[1], POLLOUT, 0}, {output.Ends[0], POLLIN, 0}};
        ::poll(watched, 2, kGlance);
        if (watched[0].revents) {
            const ssize_t written = ::write(input.Ends[1], refereeCase.data(), refereeCase.size());
            refereeCase.remove_prefix(written < 0 ? refereeCase.size() : static_cast<size_t>(written));
            if (refereeCase.empty())
                input.Close(1);
        }
        if (watched[1].revents) {
            char bytes[256];
            const ssize_t count = ::read(output.Ends[0], bytes, sizeof bytes);
            if (count <= 0 || answer.size() > kLongestAnswer)
                throw engine::Error("he gave no answer");
            answer.append(bytes, static_cast<size_t>(count));
        }
    }
    return engine::FromJson<online::RefereeAnswer>(answer);
}

}
