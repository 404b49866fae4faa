#include "support/ServerProcess.h"

#include <csignal>
#include <cstdio>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace test {

void ServerProcess::Start()
{
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "touchline-server";
    const size_t colon = Endpoint.rfind(':');
    const std::string port = Endpoint.empty() ? "0" : std::to_string(std::stoi(Endpoint.substr(colon + 1)));
    int output[2];
    ASSERT_EQ(pipe(output), 0);
    _process = fork();
    if (_process == 0) {
        dup2(output[1], STDOUT_FILENO);
        execl(program.c_str(), program.c_str(), "--folder", Folder.Path().c_str(), "--port", port.c_str(),
            "--settled", nullptr);
        _exit(1);
    }
    close(output[1]);
    FILE* const lines = fdopen(output[0], "r");
    char line[100] = "";
    ASSERT_TRUE(fgets(line, sizeof line, lines)) << "no server came up";
    fclose(lines);
    Endpoint = std::string(line, std::string(line).find('\n'));
}

void ServerProcess::Kill()
{
    if (_process == 0)
        return;
    Signal(SIGKILL);
    AwaitEnd();
}

void ServerProcess::Signal(int signal) { kill(_process, signal); }

int ServerProcess::AwaitEnd()
{
    int status = 0;
    waitpid(std::exchange(_process, 0), &status, 0);
    return status;
}

}
