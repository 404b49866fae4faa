#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The files that the game ships under content/. Paths leave that folder out: "config.xml".
namespace content {

// Returns the nearest such folder beside or above the program, unless $TOUCHLINE_CONTENT names another.
std::filesystem::path Folder();
// Returns nothing for a missing file and for a path that would lead out of the folder.
std::optional<std::string> Read(const std::string& path);
bool Exists(const std::string& path);
// Returns the sorted paths of all files below a folder. An empty `ending` means all files.
std::vector<std::string> List(const std::string& folder, std::string_view ending = {});

}

// Returns the folder of the player's own files. It is $XDG_DATA_HOME/touchline unless another is set before
// anything is read there.
const std::filesystem::path& DataFolder();
void SetDataFolder(const std::filesystem::path& folder);
// Keeps every other program that claims it out of this folder until this one ends. Throws when another has
// it, after waiting a moment for one that is just ending, and when nothing can be kept there.
void ClaimDataFolder();

// Returns nothing when the file is missing or cannot be read.
std::optional<std::string> ReadFile(const std::filesystem::path& file);
enum class Access { Everybody, OwnerOnly };
// Writes the file whole or not at all: the bytes go beside it, are synchronised and then take its name.
// Returns false, and logs it, when that fails. Only one thread at a time may write a file.
bool WriteFile(const std::filesystem::path& file, std::string_view bytes, Access access = Access::Everybody);

// Renames a damaged file, settings.json to settings.damaged, and warns of it.
void SetAside(const std::filesystem::path& file);

// Returns the 64 hexadecimal digits in this file, which only its owner can read, and makes them at random
// when there is no file. Throws when they are damaged or cannot be kept, because other digits would name
// another player.
std::string StoredSecret(const std::filesystem::path& file);
// Returns the secret by which the server knows this installation from its first start on.
const std::string& InstallSecret();

}
