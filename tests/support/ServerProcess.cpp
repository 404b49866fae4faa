#include "support/ServerProcess.h"

#include <csignal>
#include <cstdio>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace test {

void ServerProcess::Start()
{
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "touchline-server";
    const size_t colon = Endpoint.rfind(':');
    const std::string port = Endpoint.empty() ? "0" : std::to_string(std::stoi(Endpoint.substr(colon + 1)));
    std::vector<const char*> arguments{
        program.c_str(), "--folder", Folder.Path().c_str(), "--port", port.c_str(), "--settled"};
    for (const std::string& argument : _moreArguments)
        arguments.push_back(argument.c_str());
    arguments.push_back(nullptr);
    int output[2];
    ASSERT_EQ(pipe(output), 0);
    _process = fork();
    if (_process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL); // A test that crashes leaves no server behind.
        dup2(output[1], STDOUT_FILENO);
        execv(program.c_str(), const_cast<char**>(arguments.data()));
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
