#pragma once

#include <filesystem>

namespace httplib {
class Server;
}

namespace server {

// Lets the server answer GET for the files of this folder under "/assets/", such as the pictures of news. It
// lists no folder and follows no link that leads out of it.
void ServeAssets(httplib::Server& http, const std::filesystem::path& folder);

}
