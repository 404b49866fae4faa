#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace net {

// Returns the host of a URL as it is written there, or an empty text.
std::string HostOf(const std::string& url);
bool IsThisMachine(const std::string& url);

// Where a server is, and by which key it is known.
struct ServerAddress {
    std::string Endpoint; // "https://192.168.1.20:7460/"
    std::string Key; // the SHA-256 of its public key; empty for a server with an ordinary certificate
    bool IsOwn = false; // It runs inside this game.

    // Reads the line of an invitation, "192.168.1.20:7460/KEY", or an address that begins with https://, or
    // with http:// on this machine. Returns nothing for any other text.
    static std::optional<ServerAddress> Read(std::string_view line);

    // Returns whether the URL has the host and the port of this server.
    bool Serves(const std::string& url) const;
    // Returns a name for the folder in which a game keeps what it has of this server, and of no other.
    std::string FolderName() const;

    // The server that the command line has chosen, whatever the configuration says. The program sets it
    // before it loads the start scene. If it has a key, no request goes to its address unless that key is
    // there.
    static std::optional<ServerAddress> Chosen;
    static bool IsAnothers() { return Chosen && !Chosen->IsOwn; } // The player has joined a friend there.
};

}
