/*
 * Turns socket addresses into text for two purposes: CallerOf names the caller under whom requests
 * are counted, and AddressesOf lists where others can reach a server. Both go through TextOf and
 * the two casts, which rely on the address family having been checked first.
 */
#include "server/Addresses.h"

#include <algorithm>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

namespace server {
namespace {

// The buffer holds the longest IPv6 text with its final zero, and stays an empty text if the
// conversion fails.
std::string TextOf(int family, const void* address)
{
    char text[INET6_ADDRSTRLEN] = "";
    inet_ntop(family, address, text, sizeof text);
    return text;
}

const in_addr& Version4(const sockaddr& address)
{
    return reinterpret_cast<const sockaddr_in&>(address).sin_addr;
}
const in6_addr& Version6(const sockaddr& address)
{
    return reinterpret_cast<const sockaddr_in6&>(address).sin6_addr;
}

}

std::string CallerOf(const sockaddr& address)
{
    if (address.sa_family == AF_INET)
        return TextOf(AF_INET, &Version4(address));
    // Any family but AF_INET is read as IPv6, so the caller must pass one of these two.
    in6_addr network = Version6(address);
    if (IN6_IS_ADDR_V4MAPPED(&network))
        return TextOf(AF_INET, network.s6_addr + 12);
    // Keeps the first 6 bytes, which are 48 bits: 2001:db8:1:2::5 becomes "2001:db8:1::/48".
    std::fill(network.s6_addr + 6, network.s6_addr + 16, 0);
    return TextOf(AF_INET6, &network) + "/48";
}

bool IsLoopback(const std::string& host)
{
    in_addr address{};
    if (inet_pton(AF_INET, host.c_str(), &address) == 1)
        return ntohl(address.s_addr) >> 24 == 127;
    return host == "localhost" || host == "::1";
}

bool IsEveryAddress(const std::string& host) { return host == kEveryAddress || host == "0.0.0.0"; }

std::vector<std::string> AddressesOf(const std::string& host)
{
    // A colon marks an IPv6 address, which a URL needs in brackets to tell it from the port.
    if (!IsEveryAddress(host))
        return {host.find(':') == std::string::npos ? host : "[" + host + "]"};
    std::vector<std::string> addresses;
    ifaddrs* all = nullptr;
    getifaddrs(&all);
    for (const ifaddrs* each = all; each; each = each->ifa_next) {
        // An interface may have no address at all, so that is tested before the family is read.
        if (!each->ifa_addr || !(each->ifa_flags & IFF_RUNNING) || (each->ifa_flags & IFF_LOOPBACK))
            continue;
        const sockaddr& address = *each->ifa_addr;
        if (address.sa_family == AF_INET)
            addresses.push_back(TextOf(AF_INET, &Version4(address)));
        else if (address.sa_family == AF_INET6 && host == kEveryAddress
            && !IN6_IS_ADDR_LINKLOCAL(&Version6(address)))
            addresses.push_back("[" + TextOf(AF_INET6, &Version6(address)) + "]");
    }
    freeifaddrs(all);
    if (addresses.empty())
        addresses.emplace_back(kOwnAddress);
    return addresses;
}

}
