#pragma once

#include "support/TemporaryFolder.h"

#include <string>
#include <vector>

namespace test {

// A server that is a program of its own, and can be killed at any moment.
class ServerProcess {
public:
    explicit ServerProcess(std::vector<std::string> moreArguments = {})
        : _moreArguments(std::move(moreArguments))
    {
        Start();
    }
    ~ServerProcess() { Kill(); }
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    void Start(); // on the same port as before, with what it kept
    void Kill(); // without a warning
    void Signal(int signal);
    int AwaitEnd(); // Returns the status that waitpid gives.

    TemporaryFolder Folder;
    std::string Endpoint; // "http://127.0.0.1:40123/"

private:
    std::vector<std::string> _moreArguments;
    int _process = 0;
};

}
