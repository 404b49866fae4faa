#pragma once

#include <filesystem>
#include <memory>
#include <string>

namespace engine {
class Clock;
}

namespace server {

struct Options {
    std::filesystem::path Folder; // where clubs are kept
    std::filesystem::path Data; // templates and texts; empty: those that come with the game
    std::string Host = "127.0.0.1"; // beyond this machine only behind something that speaks HTTPS
    int Port = 0; // 0: any free one
    bool IsDevelopment = false; // tells everybody all accounts, so only on this machine
    engine::Clock* Clock = nullptr; // It must outlive the server. Without one the system tells the time.
};

// The server that a game plays against, answering until it is destroyed. It has its own threads, log and
// folder.
class Server {
public:
    // Throws when its data are faulty, or another server uses the folder or the port.
    explicit Server(const Options& options);
    ~Server();

    int Port() const;
    std::string Endpoint() const; // "http://127.0.0.1:40123/"

private:
    class Shell;
    std::unique_ptr<Shell> _shell;
};

}
