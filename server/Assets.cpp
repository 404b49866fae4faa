/*
 * Answers requests for files below one folder. The handler takes the name from the URL, ReadAsset
 * yields the bytes or nothing, and nothing becomes a 404 whatever the reason, so the answer does
 * not tell a missing file from a refused one.
 */
#include "server/Assets.h"

#include "engine/base/Files.h"

#include <httplib.h>

#include <algorithm>

namespace server {
namespace {

namespace fs = std::filesystem;

std::optional<std::string> ReadAsset(const fs::path& folder, const std::string& name)
{
    // The system's calls would end the path at a zero byte, while the string goes on behind it.
    if (name.find('\0') != std::string::npos)
        return {};
    std::error_code missing;
    // Resolves links and ".." in both paths; on an error the result is empty.
    const fs::path root = fs::canonical(folder, missing), file = fs::canonical(folder / name, missing);
    // Compares whole parts of the paths, not letters: "/srv/assets2/a.png" is not inside
    // "/srv/assets", since the second part differs.
    const bool isInside = !root.empty() && std::ranges::mismatch(root, file).in1 == root.end();
    return isInside && fs::is_regular_file(file, missing) ? engine::ReadFile(file) : std::nullopt;
}

const char* TypeOf(std::string_view name)
{
    if (name.ends_with(".png"))
        return "image/png";
    return name.ends_with(".jpg") ? "image/jpeg" : "application/octet-stream";
}

}

void ServeAssets(httplib::Server& http, const fs::path& folder)
{
    // The pattern's length is bounded, because the library matches it by recursion.
    http.Get("/assets/(.{1,200})", [folder](const httplib::Request& request, httplib::Response& response) {
        response.set_header("Connection", "close"); // Only a POST keeps its connection.
        if (const std::optional<std::string> bytes = ReadAsset(folder, request.matches[1]))
            response.set_content(*bytes, TypeOf(request.path));
        else
            response.status = 404;
    });
}

}
