#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What the game ships: files under content/, by path without the folder ("config.xml", "ui/Button.prefab").
namespace content {

// The nearest one beside or above the program, unless $TOUCHLINE_CONTENT names another.
std::filesystem::path Folder();
// Empty when there is none, and for a path that would lead out of the folder.
std::optional<std::string> Read(const std::string& path);
bool Exists(const std::string& path);
// Paths of all files below a folder, sorted: "ui/Button.prefab", ... Empty `ending` means all.
std::vector<std::string> List(const std::string& folder, std::string_view ending = {});

}

// Where this player's things are kept: $XDG_DATA_HOME/touchline unless set before anything is read there.
const std::filesystem::path& DataFolder();
void SetDataFolder(const std::filesystem::path& folder);
// Keeps every other program that claims it out of this folder until this one ends. Throws when another has
// it, after waiting a moment for one that is just ending, and when nothing can be kept there.
void ClaimDataFolder();

// Empty when there is none or it cannot be read.
std::optional<std::string> ReadFile(const std::filesystem::path& file);
enum class Access { Everybody, OwnerOnly };
// All or nothing: written beside it, synchronised, then renamed. False, and logged, when that fails. One
// thread at a time may write a file.
bool WriteFile(const std::filesystem::path& file, std::string_view bytes, Access access = Access::Everybody);

// Renames a damaged file, settings.json to settings.damaged, and warns of it.
void SetAside(const std::filesystem::path& file);

// The 64 hexadecimal digits in this file, which only its owner can read; made at random when there is none.
// Throws when they are damaged or cannot be kept: with others the player would be somebody else.
std::string StoredSecret(const std::filesystem::path& file);
// Who this installation is, from its first start on.
const std::string& InstallSecret();

}
