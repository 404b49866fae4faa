#include "app/LanguageHelper.h"

#include "engine/base/Bytes.h"
#include "engine/base/Errors.h"

#include <algorithm>
#include <utility>

namespace app {
namespace {

using engine::SystemLanguage;

constexpr std::pair<SystemLanguage, const char*> kCodes[] = {
    {SystemLanguage::Afrikaans, "AF"},
    {SystemLanguage::Arabic, "AR"},
    {SystemLanguage::Basque, "EU"},
    {SystemLanguage::Belarusian, "BY"},
    {SystemLanguage::Bulgarian, "BG"},
    {SystemLanguage::Catalan, "CA"},
    {SystemLanguage::Chinese, "ZH"},
    {SystemLanguage::Czech, "CS"},
    {SystemLanguage::Danish, "DA"},
    {SystemLanguage::Dutch, "NL"},
    {SystemLanguage::English, "EN"},
    {SystemLanguage::Estonian, "ET"},
    {SystemLanguage::Faroese, "FO"},
    {SystemLanguage::Finnish, "FI"},
    {SystemLanguage::French, "FR"},
    {SystemLanguage::German, "DE"},
    {SystemLanguage::Greek, "EL"},
    {SystemLanguage::Hebrew, "IW"},
    {SystemLanguage::Hungarian, "HU"},
    {SystemLanguage::Icelandic, "IS"},
    {SystemLanguage::Indonesian, "IN"},
    {SystemLanguage::Italian, "IT"},
    {SystemLanguage::Japanese, "JA"},
    {SystemLanguage::Korean, "KO"},
    {SystemLanguage::Latvian, "LV"},
    {SystemLanguage::Lithuanian, "LT"},
    {SystemLanguage::Norwegian, "NO"},
    {SystemLanguage::Polish, "PL"},
    {SystemLanguage::Portuguese, "PT"},
    {SystemLanguage::Romanian, "RO"},
    {SystemLanguage::Russian, "RU"},
    {SystemLanguage::SerboCroatian, "HR"},
    {SystemLanguage::Slovak, "SK"},
    {SystemLanguage::Slovenian, "SL"},
    {SystemLanguage::Spanish, "ES"},
    {SystemLanguage::Swedish, "SV"},
    {SystemLanguage::Thai, "TH"},
    {SystemLanguage::Turkish, "TR"},
    {SystemLanguage::Ukrainian, "UK"},
    {SystemLanguage::Unknown, "EN"},
    {SystemLanguage::Vietnamese, "VI"},
    {SystemLanguage::ChineseSimplified, "ZH"},
    {SystemLanguage::ChineseTraditional, "ZH"},
};

constexpr std::pair<SystemLanguage, const char*> kPublisherCodes[] = {
    {SystemLanguage::Czech, "CZ"},
    {SystemLanguage::Danish, "DK"},
    {SystemLanguage::Greek, "GR"},
    {SystemLanguage::Portuguese, "BR"},
    {SystemLanguage::Swedish, "SE"},
    {SystemLanguage::Vietnamese, "VN"},
};

}

std::string LanguageHelper::GetLanguageCode(SystemLanguage language)
{
    const auto found = std::ranges::find(kCodes, language, &std::pair<SystemLanguage, const char*>::first);
    return found == std::end(kCodes) ? "EN" : found->second;
}

std::vector<SystemLanguage> LanguageHelper::GetAvailableLanguages()
{
    std::vector<SystemLanguage> languages;
    for (const auto& [language, code] : kCodes)
        languages.push_back(language);
    return languages;
}

std::vector<std::string> LanguageHelper::GetAvailableLanguageCodes()
{
    std::vector<std::string> codes;
    for (const auto& [language, code] : kCodes)
        codes.push_back(code);
    return codes;
}

std::string PublisherLanguageHelper::GetLanguageCode(SystemLanguage language)
{
    for (const auto& [other, code] : kPublisherCodes) {
        if (other == language)
            return code;
    }
    return LanguageHelper::GetLanguageCode(language);
}

std::string CryptoHelper::CreateMD5(std::string_view text) { return engine::Md5(text); }

std::string CryptoHelper::GetSHA256Hash(std::string_view text)
{
    const std::string digits = engine::Sha256(text);
    std::string bytes;
    for (size_t i = 0; i < digits.size(); i += 2)
        bytes += static_cast<char>(std::stoi(digits.substr(i, 2), nullptr, 16));
    return bytes;
}

std::string CryptoHelper::GetRandomString(size_t length)
{
    constexpr size_t kMost = 64;
    if (length > kMost)
        throw engine::OutOfRange("a random text has at most 64 digits");
    return engine::ToHex(engine::RandomBytes(kMost / 2)).substr(0, length);
}

const AppStoreObject OsAndStoreHelper::Amazon{"amazon", "https://www.amazon.com/appstore", "amzn://"};
const AppStoreObject OsAndStoreHelper::Apple{"apple", "https://apps.apple.com", "itms-apps://"};
const AppStoreObject OsAndStoreHelper::Google{"google", "https://play.google.com", "market://"};

const AppStoreObject& OsAndStoreHelper::AppStore()
{
    return engine::Device::Model().find("Amazon") == std::string::npos ? Google : Amazon;
}

}
