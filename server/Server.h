#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Clock;
}

namespace server {

// How the clubs that a server founds begin. A settled club is past its first day: it has finished the
// tutorial, has been welcomed and has taken the day's reward. Tests, pictures and sample scenes play such
// clubs.
enum class Beginning { New, Settled };

struct Options {
    std::filesystem::path Folder; // where clubs are kept
    std::filesystem::path Data; // templates and texts; empty: those that come with the game
    std::string Host = "127.0.0.1"; // Beyond this machine the server speaks TLS.
    int Port = 0; // 0: any free one
    bool IsDevelopment = false; // tells everybody all accounts, so only on this machine
    engine::Clock* Clock = nullptr; // It must outlive the server. Without one the system tells the time.
    server::Beginning Beginning = Beginning::New;
};

// The server that a game plays against, answering until it is destroyed. It has its own threads, log and
// folder.
class Server {
public:
    // Throws when its data are faulty, when another server uses the folder or the port, and when a server for
    // other machines has no referee.
    explicit Server(const Options& options);
    ~Server();

    int Port() const;
    std::string Endpoint() const; // for a game on this machine: "http://127.0.0.1:40123/"
    // Both are empty for a server that answers only this machine.
    std::string Key() const; // the SHA-256 of its public key
    std::vector<std::string> Invitations() const; // "192.168.1.20:7460/KEY", for each of its addresses

private:
    class Shell;
    std::unique_ptr<Shell> _shell;
};

}
