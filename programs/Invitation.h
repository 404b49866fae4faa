#pragma once

#include "server/Server.h"

#include <fmt/format.h>

#include <cstdio>

inline constexpr int kPortForFriends = 7460;

// Tells whoever runs a server for others what to pass on.
inline void PrintInvitations(const server::Server& server)
{
    const std::vector<std::string> lines = server.Invitations();
    fmt::print("Send your friend {}. Port {} (TCP) must be open to him.\n\n",
        lines.size() == 1 ? "this line" : "the line with an address that he can reach", server.Port());
    for (const std::string& line : lines) // A shell would take the brackets of IPv6 for a pattern.
        fmt::print("    ./play --join {}\n", line.starts_with('[') ? "'" + line + "'" : line);
    std::fflush(stdout);
}
