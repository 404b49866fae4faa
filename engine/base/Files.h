#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What the game ships: files under content/, by path without the folder ("config.xml", "ui/Button.prefab").
namespace content {

const std::filesystem::path& Folder();
std::optional<std::string> Read(const std::string& path);
bool Exists(const std::string& path);
// Paths below a folder, sorted: "ui/Button.prefab", ... Empty `ending` means all.
std::vector<std::string> List(const std::string& folder, std::string_view ending = {});

}

// Where this player's things are kept: $XDG_DATA_HOME/touchline unless set before the first use.
const std::filesystem::path& DataFolder();
void SetDataFolder(const std::filesystem::path& folder);

std::optional<std::string> ReadFile(const std::filesystem::path& file);
enum class Access { Everybody, OwnerOnly };
// All or nothing: written beside it, synchronised, then renamed. False, and logged, when that fails.
bool WriteFile(const std::filesystem::path& file, std::string_view bytes, Access access = Access::Everybody);

// 64 hexadecimal digits made at random on the first start, readable by the player only: who this installation
// is.
const std::string& InstallSecret();

}
