/*
 * Finds an installed application by its id and starts it as a process of its own. Find passes the
 * text from FileOf through MainGroupOf, Unescaped and ArgumentsOf, in this order, so that Command
 * holds finished arguments and no shell has to read them. Launch filters the environment, spawns
 * the command and remembers the process in a static list, from which later calls remove those that
 * have ended.
 */
#include "engine/desktop/DesktopEntry.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"

#include <csignal>
#include <cstdlib>
#include <map>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace engine {
namespace {

namespace fs = std::filesystem;

// A variable that is set but empty counts as missing.
std::string Variable(const char* name, const std::string& fallback)
{
    const char* const value = std::getenv(name);
    return value && *value ? value : fallback;
}

// The user's own folder comes first, and the first file with an id counts.
std::optional<fs::path> FileOf(std::string_view id)
{
    const std::string folders = Variable("XDG_DATA_HOME", Variable("HOME", "") + "/.local/share") + ":"
        + Variable("XDG_DATA_DIRS", "/usr/local/share:/usr/share");
    const std::string wanted = std::string(id) + ".desktop";
    for (const std::string_view data : Split(folders, ':')) {
        const fs::path folder = fs::path(data) / "applications";
        // An empty entry, as in "/a::/b", becomes the relative "applications" and is passed over,
        // so the current folder is not searched.
        if (folder.is_relative())
            continue;
        std::error_code error;
        // A folder that is missing or fails midway sets the error, which ends its loop, and the
        // search goes on with the next one.
        fs::recursive_directory_iterator file(folder, fs::directory_options::skip_permission_denied, error);
        for (; !error && file != fs::recursive_directory_iterator(); file.increment(error)) {
            // Subfolders are part of an id: "kde/viewer.desktop" is found as "kde-viewer".
            if (ReplaceAll(file->path().lexically_relative(folder), "/", "-") == wanted)
                return file->path();
        }
    }
    return {};
}

// Keys of other groups, such as the actions of an application, are passed over. Of a key that
// comes twice, emplace keeps the first value.
std::map<std::string, std::string> MainGroupOf(const std::string& text)
{
    std::map<std::string, std::string> values;
    bool isMain = false;
    for (const std::string_view whole : Split(text, '\n')) {
        const std::string_view line = Trim(whole);
        if (line.starts_with('['))
            isMain = line == "[Desktop Entry]";
        else if (const size_t equals = line.find('='); isMain && equals != std::string_view::npos)
            values.emplace(Trim(line.substr(0, equals)), Trim(line.substr(equals + 1)));
    }
    return values;
}

// Every value of the file has these escapes. The quoting of a command comes on top of them.
std::string Unescaped(std::string_view value)
{
    // Code and meaning share their position: "s" is a space, "n" a line break. A backslash before
    // any other character stays, so the \" of a quoted argument reaches ArgumentsOf untouched.
    constexpr std::string_view kCodes = "sntr\\", kMeanings = " \n\t\r\\";
    std::string text;
    for (size_t i = 0; i < value.size(); ++i) {
        const size_t code =
            value[i] == '\\' && i + 1 < value.size() ? kCodes.find(value[i + 1]) : kCodes.npos;
        text += code == kCodes.npos ? value[i] : kMeanings[code];
        i += code != kCodes.npos;
    }
    return text;
}

// For example, app "my game" %U gives "app" and "my game": the space within quotes does not split,
// and %U adds nothing, so no empty argument is left over. The loop runs one step past the end to
// store the last argument.
std::vector<std::string> ArgumentsOf(std::string_view line)
{
    std::vector<std::string> arguments;
    std::optional<std::string> argument; // It is empty between two of them.
    const auto add = [&](std::string_view text) { argument = argument.value_or("").append(text); };
    bool isQuoted = false;
    for (size_t i = 0; i <= line.size(); ++i) {
        if (i == line.size() || (line[i] == ' ' && !isQuoted)) {
            if (argument)
                arguments.push_back(*std::exchange(argument, std::nullopt));
        } else if (line[i] == '"') {
            isQuoted = !isQuoted;
            // Adds no text but begins an argument, so that "" yields an empty one.
            add("");
        } else if (line[i] == '%' && i + 1 < line.size()) {
            if (line[++i] == '%') // Any other letter stands for files, addresses or an icon.
                add("%");
        } else {
            // Within quotes a backslash is skipped and the character after it taken as it is, so
            // \" does not end the quotes.
            i += isQuoted && line[i] == '\\' && i + 1 < line.size();
            add(line.substr(i, 1));
        }
    }
    return arguments;
}

}

std::optional<DesktopEntry> DesktopEntry::Find(std::string_view id)
{
    const std::optional<fs::path> file = FileOf(id);
    const std::optional<std::string> text = file ? ReadFile(*file) : std::nullopt;
    if (!text)
        return {};
    std::map<std::string, std::string> values = MainGroupOf(*text);
    // A missing key reads as an empty text. Without Exec, Command is empty and Launch returns
    // false.
    if (values["Hidden"] == "true") // The user has removed it.
        return {};
    return DesktopEntry{ArgumentsOf(Unescaped(values["Exec"]))};
}

bool DesktopEntry::Launch() const
{
    static std::vector<pid_t> launched;
    // waitpid returns 0 while a process runs. Asking also collects those that have ended, which
    // would otherwise stay as zombies until this program ends.
    std::erase_if(launched, [](pid_t process) { return waitpid(process, nullptr, WNOHANG) != 0; });
    if (Command.empty())
        return false;

    // These point into Command and environ, which must stay unchanged until the spawn has
    // returned. Both lists need a null pointer at their end.
    std::vector<char*> arguments, variables;
    for (const std::string& argument : Command)
        arguments.push_back(const_cast<char*>(argument.c_str()));
    for (char** variable = environ; *variable; ++variable) {
        if (!std::string_view(*variable).starts_with("TOUCHLINE_")) // Some of these are secrets.
            variables.push_back(*variable);
    }
    arguments.push_back(nullptr);
    variables.push_back(nullptr);

    // It inherits neither the game's files, such as the claim of the data folder, nor its ignored signals.
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t signals;
    sigfillset(&signals);
    // An ignored signal stays ignored across exec, so all are set back to their default. The
    // signal set counts only with its flag below; the other flag gives the process its own
    // session, apart from this one's terminal.
    posix_spawnattr_setsigdefault(&attributes, &signals);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID | POSIX_SPAWN_SETSIGDEF);
    pid_t process = 0;
    const int error =
        posix_spawnp(&process, arguments[0], &files, &attributes, arguments.data(), variables.data());
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (error == 0)
        launched.push_back(process);
    return error == 0;
}

}
