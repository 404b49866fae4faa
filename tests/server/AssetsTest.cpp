#include "engine/base/Files.h"
#include "server/Server.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <httplib.h>

namespace server {
namespace {

namespace fs = std::filesystem;

TEST(Assets, OnlyFilesInsideTheirFolderAreServed)
{
    const test::TemporaryFolder folder;
    const fs::path data = folder / "data";
    fs::copy(engine::content::Folder().parent_path() / "data", data, fs::copy_options::recursive);
    engine::WriteFile(data / "assets/a.txt", "inside");
    engine::WriteFile(data / "assets-secret.txt", "outside");
    fs::create_symlink("a.txt", data / "assets/near");
    fs::create_symlink("../assets-secret.txt", data / "assets/far");
    const Server server({.Folder = folder / "clubs", .Data = data});
    httplib::Client client("127.0.0.1", server.Port());
    client.set_url_encode(false);

    for (const char* path : {"/assets/a.txt", "/assets/near"})
        EXPECT_EQ(client.Get(path)->body, "inside") << path;
    const std::string refused[] = {"/assets/", "/assets/news", "/assets/far", "/assets/../assets-secret.txt",
        "/assets/%2e%2e/news.json", "/assets/a.txt%00.png", "/assets/" + (data / "news.json").string(),
        "/assets/" + std::string(7000, 'a')};
    for (const std::string& path : refused)
        EXPECT_EQ(client.Get(path)->status, 404) << path;
}

}
}
