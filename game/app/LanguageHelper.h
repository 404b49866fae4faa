#pragma once

#include "engine/base/Device.h"

#include <string>
#include <string_view>
#include <vector>

namespace app {

// Codes of languages, as the game's servers know them.
class LanguageHelper {
public:
    static std::string GetLanguageCode(engine::SystemLanguage language);
    static std::string GetSystemLanguageCode() { return GetLanguageCode(engine::Device::Language()); }
    static std::vector<engine::SystemLanguage> GetAvailableLanguages();
    static std::vector<std::string> GetAvailableLanguageCodes();
};

// As the publisher's other services know them.
class PublisherLanguageHelper {
public:
    static std::string GetLanguageCode(engine::SystemLanguage language);
};

class CryptoHelper {
public:
    static std::string CreateMD5(std::string_view text);
    static std::string GetSHA256Hash(std::string_view text); // 32 bytes
    static std::string GetRandomString(size_t length); // up to 64 hexadecimal digits nobody can guess
};

struct AppStoreObject {
    std::string Name;
    std::string Url;
    std::string Scheme;
};

class OsAndStoreHelper {
public:
    static const AppStoreObject Amazon, Apple, Google;

    static std::string OS() { return "android"; } // also of whatever has no name of its own there
    static const AppStoreObject& AppStore();
};

}
