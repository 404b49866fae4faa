#include "engine/base/Files.h"

#include "engine/base/Bytes.h"
#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <fmt/format.h>

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <map>
#include <mutex>
#include <thread>

namespace fs = std::filesystem;

namespace engine {
namespace {

fs::path FindContent()
{
    const fs::path program = fs::read_symlink("/proc/self/exe");
    for (fs::path folder = program.parent_path();; folder = folder.parent_path()) {
        if (fs::is_directory(folder / "content"))
            return folder / "content";
        if (folder == folder.root_path())
            throw Error("no folder \"content\" beside or above " + program.string());
    }
}

// Paths come from servers and files too; none may lead out of the content folder.
bool StaysInside(const fs::path& path)
{
    return path.is_relative() && std::ranges::find(path, "..") == path.end();
}

fs::path DefaultDataFolder()
{
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && fs::path(data).is_absolute())
        return fs::path(data) / "touchline";
    const char* home = std::getenv("HOME");
    if (!home || !*home) {
        const passwd* user = getpwuid(getuid());
        home = user ? user->pw_dir : "/";
    }
    return fs::path(home) / ".local/share/touchline";
}

fs::path& ChosenDataFolder()
{
    static fs::path folder = DefaultDataFolder();
    return folder;
}

bool WriteAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written < 0 && errno != EINTR)
            return false;
        bytes.remove_prefix(std::max<ssize_t>(written, 0));
    }
    return true;
}

bool WriteSynchronised(const fs::path& path, std::string_view bytes, mode_t mode)
{
    const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
    if (file < 0)
        return false;
    const bool written = WriteAll(file, bytes) && ::fsync(file) == 0;
    const int error = errno;
    const bool closed = ::close(file) == 0;
    if (!written)
        errno = error;
    return written && closed;
}

bool SynchroniseFolder(const fs::path& path)
{
    const int folder = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0)
        return false;
    const bool synchronised = ::fsync(folder) == 0 || errno == EINVAL; // some file systems cannot
    const int error = errno;
    ::close(folder);
    errno = error;
    return synchronised;
}

bool IsSecret(std::string_view text)
{
    return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

}

namespace content {

fs::path Folder()
{
    if (const char* chosen = std::getenv("TOUCHLINE_CONTENT"))
        return fs::absolute(chosen);
    static const fs::path found = FindContent();
    return found;
}

std::optional<std::string> Read(const std::string& path)
{
    return StaysInside(path) ? ReadFile(Folder() / path) : std::nullopt;
}

bool Exists(const std::string& path)
{
    std::error_code error; // for a name that is too long, say
    return StaysInside(path) && fs::is_regular_file(Folder() / path, error);
}

std::vector<std::string> List(const std::string& folder, std::string_view ending)
{
    std::vector<std::string> paths;
    std::error_code error;
    if (!StaysInside(folder))
        return paths;
    const fs::path root = Folder();
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(root / folder, error)) {
        std::string path = entry.path().lexically_relative(root).string();
        if (entry.is_regular_file() && path.ends_with(ending))
            paths.push_back(std::move(path));
    }
    std::ranges::sort(paths);
    return paths;
}

}

const fs::path& DataFolder() { return ChosenDataFolder(); }

void SetDataFolder(const fs::path& folder) { ChosenDataFolder() = fs::absolute(folder); }

void ClaimDataFolder()
{
    constexpr int kAttempts = 30; // ten a second
    std::error_code error;
    fs::create_directories(DataFolder(), error);
    const int file = ::open((DataFolder() / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0)
        throw Error(fmt::format("nothing can be kept in {}: {}", DataFolder().string(),
            error ? error.message() : std::strerror(errno)));
    for (int i = 1; ::flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++i) {
        if (i == kAttempts)
            throw Error("it is running already");
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

std::optional<std::string> ReadFile(const fs::path& path)
{
    std::error_code error;
    const uintmax_t size = fs::file_size(path, error);
    std::ifstream file(path, std::ios::binary);
    if (error || !file)
        return std::nullopt;
    std::string bytes(size, '\0');
    file.read(bytes.data(), static_cast<std::streamsize>(size));
    if (file.bad())
        return std::nullopt;
    bytes.resize(static_cast<size_t>(file.gcount())); // files of the system itself hold less than they say
    return bytes;
}

bool WriteFile(const fs::path& file, std::string_view bytes, Access access)
{
    const fs::path folder = fs::absolute(file).parent_path();
    const fs::path unfinished = file.string() + ".new";
    std::error_code error;
    fs::create_directories(folder, error);
    fs::remove(unfinished, error); // left by a game that was killed
    if (WriteSynchronised(unfinished, bytes, access == Access::OwnerOnly ? 0600 : 0666)
        && ::rename(unfinished.c_str(), file.c_str()) == 0 && SynchroniseFolder(folder))
        return true;
    Log(LogKind::Warning, fmt::format("cannot write {}: {}", file.string(), std::strerror(errno)));
    fs::remove(unfinished, error);
    return false;
}

void SetAside(const fs::path& file)
{
    const fs::path aside = fs::path(file).replace_extension("damaged");
    std::error_code error;
    fs::rename(file, aside, error);
    Log(LogKind::Warning,
        fmt::format("{} is damaged; {}", file.string(),
            error ? "it cannot be set aside: " + error.message() : "it is kept as " + aside.string()));
}

std::string StoredSecret(const fs::path& file)
{
    std::error_code error;
    const fs::file_status status = fs::status(file, error);
    if (fs::exists(status)) {
        if ((status.permissions() & (fs::perms::group_all | fs::perms::others_all)) != fs::perms::none) {
            fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write, error);
            Log(LogKind::Warning,
                fmt::format("others could read {}; {}", file.string(),
                    error ? "this cannot be changed: " + error.message() : "now only its owner can"));
        }
        const std::optional<std::string> secret = ReadFile(file);
        if (!secret)
            throw Error("cannot read " + file.string());
        if (!IsSecret(*secret))
            throw Error(file.string()
                + " is damaged. It is the key to your club: put a copy of it back, or remove it to begin "
                  "anew.");
        return *secret;
    }
    const std::string secret = ToHex(RandomBytes(32));
    if (!WriteFile(file, secret, Access::OwnerOnly))
        throw Error("cannot write " + file.string());
    return secret;
}

const std::string& InstallSecret()
{
    static std::mutex mutex;
    static std::map<fs::path, std::string> secrets; // by data folder
    const std::lock_guard lock(mutex);
    std::string& secret = secrets[DataFolder()];
    if (secret.empty())
        secret = StoredSecret(DataFolder() / "install-secret");
    return secret;
}

}
