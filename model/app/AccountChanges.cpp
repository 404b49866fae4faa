#include "model/app/AccountChanges.h"

#include "engine/base/Text.h"
#include "model/Change.h"

#include <algorithm>

namespace app {
namespace {

constexpr size_t kLongestName = 40; // letters
constexpr size_t kLongestAvatarId = 64; // letters

// Returns whether it looks like a space without being one.
bool IsBlank(char32_t c)
{
    return c == 0xa0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200a) || c == 0x202f || c == 0x205f
        || c == 0x2800 || c == 0x3000;
}

}

bool IsInvisible(char32_t c)
{
    return c < 0x20 || (c >= 0x7f && c < 0xa0) || c == 0xad || c == 0x34f || c == 0x61c || c == 0x115f
        || c == 0x1160 || c == 0x17b4 || c == 0x17b5 || (c >= 0x180b && c <= 0x180f) || c == 0x200b
        || c == 0x200e || c == 0x200f || (c >= 0x2028 && c <= 0x202e) || (c >= 0x2060 && c <= 0x206f)
        || c == 0x3164 || c == 0xfeff || c == 0xffa0 || (c >= 0xe0000 && c <= 0xe0fff);
}

bool ShapesOthers(char32_t c) { return c == 0x200c || c == 0x200d || (c >= 0xfe00 && c <= 0xfe0f); }

std::string NameFrom(std::string_view text)
{
    const std::string name = LineFrom(text, kLongestName);
    const bool isSeen = std::ranges::any_of(
        engine::ToCodePoints(name), [](char32_t c) { return c != U' ' && !ShapesOthers(c); });
    return isSeen ? name : std::string();
}

std::string LineFrom(std::string_view text, size_t mostLetters)
{
    std::u32string letters = engine::ToCodePoints(text);
    std::erase_if(letters, IsInvisible);
    std::ranges::replace_if(letters, IsBlank, U' ');
    const std::u32string trimmed = engine::ToCodePoints(engine::Trim(engine::ToUtf8(letters)));
    return std::string(engine::Trim(engine::ToUtf8(trimmed.substr(0, mostLetters))));
}

const engine::Table SetLoginPasswordCommand::kTable =
    model::DescribeChange<SetLoginPasswordCommand>("setLoginPassword",
        {
            {"login", &SetLoginPasswordCommand::Login},
            {"password", &SetLoginPasswordCommand::Password},
        });

void SetLoginPasswordCommand::Apply(model::Club& club)
{
    const std::string name = NameFrom(Login);
    if (name.empty())
        throw engine::Error("a name has letters");
    club.User->Username = name;
    club.User->Settings->AllowFriendRequests = true;
    club.User->Settings->UsernameValidated = true;
    club.Tell(UserNameChangedMessage{&club, {name, true}});
}

const engine::Table SaveSettingsCommand::kTable = model::DescribeChange<SaveSettingsCommand>(
    "saveSettings", {{"settings", &SaveSettingsCommand::Settings}});

void SaveSettingsCommand::Apply(model::Club& club)
{
    if (engine::CountCodePoints(Settings.AvatarId) > kLongestAvatarId)
        throw engine::Error("the id of the avatar is too long");
    *club.User->Settings = Settings;
}

}
