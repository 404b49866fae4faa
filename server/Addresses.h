#pragma once

#include <string>
#include <string_view>
#include <vector>

struct sockaddr;

namespace server {

// The host's game, a reverse proxy and the measurements call from here, so no limit of an address holds for
// it.
inline constexpr std::string_view kOwnAddress = "127.0.0.1";
// The host of a server that listens on every address of its machine, of IPv4 and IPv6.
inline constexpr std::string_view kEveryAddress = "::";

// Returns the address under which a caller is counted. An IPv6 network of 48 bits is one address.
std::string CallerOf(const sockaddr& address);

bool IsLoopback(const std::string& host);
bool IsEveryAddress(const std::string& host); // of both kinds, or of IPv4 alone

// Returns where others reach a server that listens on this host, written as in a URL: "192.168.1.20",
// "[2001:db8::1]". On a machine without a network that is its own address.
std::vector<std::string> AddressesOf(const std::string& host);

}
