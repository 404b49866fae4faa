#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// An application that is installed on this machine, as its file in the XDG folders describes it.
struct DesktopEntry {
    std::vector<std::string> Command; // the arguments of its Exec line, without those for files and addresses

    // The id is the file's name without ".desktop", such as "org.example.Game". It is only compared with the
    // names that are there, and never becomes a path.
    static std::optional<DesktopEntry> Find(std::string_view id);

    // Starts it without a shell, as a program that outlives this one. Returns false when that fails.
    bool Launch() const;
};

}
