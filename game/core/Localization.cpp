#include "core/Localization.h"

#include "engine/base/Device.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"

#include <map>

namespace core {
namespace {

Service<ILocalization> Find()
{
    const Service<ServiceManager> services = ServiceLocator::Instance();
    return services ? services->GetService<ILocalization>() : nullptr;
}

}

std::string Loca::Get(std::string_view key, const LocaTokens& tokens)
{
    const Service<ILocalization> localization = Find();
    return localization ? localization->GetString(key, tokens) : std::string(key);
}

std::string Loca::GetAlways(std::string_view key)
{
    if (Exists(key))
        return Get(key);
    const char* const file = GetISOSystemLanguage() == "de" ? "data/texts/de.json" : "data/texts/en.json";
    std::map<std::string, std::string> texts;
    if (const auto shipped = engine::ReadFile(engine::content::Folder().parent_path() / file))
        texts = engine::FromJson<std::map<std::string, std::string>>(*shipped);
    const auto found = texts.find(std::string(key));
    return found == texts.end() ? std::string(key) : found->second;
}

bool Loca::Exists(std::string_view key)
{
    const Service<ILocalization> localization = Find();
    return localization && localization->HasKey(key);
}

std::string Loca::GetISOSystemLanguage()
{
    using engine::SystemLanguage;
    static const std::map<SystemLanguage, const char*> codes{
        {SystemLanguage::Chinese, "cn"},
        {SystemLanguage::Czech, "cz"},
        {SystemLanguage::Danish, "dk"},
        {SystemLanguage::Dutch, "nl"},
        {SystemLanguage::French, "fr"},
        {SystemLanguage::German, "de"},
        {SystemLanguage::Greek, "gr"},
        {SystemLanguage::Italian, "it"},
        {SystemLanguage::Norwegian, "no"},
        {SystemLanguage::Polish, "pl"},
        {SystemLanguage::Romanian, "ro"},
        {SystemLanguage::Russian, "ru"},
        {SystemLanguage::Spanish, "es"},
        {SystemLanguage::Swedish, "se"},
        {SystemLanguage::Turkish, "tr"},
    };
    const auto found = codes.find(engine::Device::Language());
    return found == codes.end() ? "us" : found->second;
}

}
