#include "net/ServerAddress.h"

#include "engine/base/Bytes.h"
#include "engine/base/Text.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <memory>

namespace net {
namespace {

constexpr size_t kKeyDigits = 64;

// Returns an empty text when the URL is none, or has no such part.
std::string PartOf(const std::string& url, CURLUPart part, unsigned flags = 0)
{
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), &curl_url_cleanup);
    char* found = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0)
        || curl_url_get(parts.get(), part, &found, flags))
        return {};
    const std::string text = found;
    curl_free(found);
    return text;
}

std::string PortOf(const std::string& url) { return PartOf(url, CURLUPART_PORT, CURLU_DEFAULT_PORT); }

bool IsKey(const std::string& text)
{
    return text.size() == kKeyDigits && text.find_first_not_of("0123456789abcdef") == std::string::npos;
}

}

std::optional<ServerAddress> ServerAddress::Chosen;

std::string HostOf(const std::string& url) { return engine::ToLower(PartOf(url, CURLUPART_HOST)); }

bool IsThisMachine(const std::string& url)
{
    const std::string host = HostOf(url);
    in_addr address{};
    const bool isLoopback =
        inet_pton(AF_INET, host.c_str(), &address) == 1 && ntohl(address.s_addr) >> 24 == 127;
    return isLoopback || host == "localhost" || host == "[::1]";
}

std::optional<ServerAddress> ServerAddress::Read(std::string_view line)
{
    std::string url(engine::Trim(line));
    const bool isInvitation = url.find("://") == std::string::npos;
    if (isInvitation)
        url.insert(0, "https://");
    if (HostOf(url).empty() || url.find_first_of("@?# ") != std::string::npos)
        return {};
    if (!isInvitation) {
        if (!url.starts_with("https://") && !(url.starts_with("http://") && IsThisMachine(url)))
            return {};
        return ServerAddress{.Endpoint = url.ends_with('/') ? url : url + "/"};
    }
    const std::string key = engine::ToLower(PartOf(url, CURLUPART_PATH).substr(1));
    if (!IsKey(key) || PartOf(url, CURLUPART_PORT).empty())
        return {};
    return ServerAddress{"https://" + HostOf(url) + ":" + PortOf(url) + "/", key};
}

bool ServerAddress::Serves(const std::string& url) const
{
    return HostOf(url) == HostOf(Endpoint) && PortOf(url) == PortOf(Endpoint);
}

// A name made from an address never looks like a key, and holds nothing of the address that could lead
// elsewhere.
std::string ServerAddress::FolderName() const { return Key.empty() ? "at-" + engine::Sha256(Endpoint) : Key; }

}
