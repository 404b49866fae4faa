/*
 * Answers questions about the machine from the kernel, a system file and the environment. The
 * language is found by taking the first locale variable that is set, letting the preference list
 * override it, and looking up the language code in a fixed table. Anything that cannot be
 * determined gives an empty text or Unknown, not an exception.
 */
#include "engine/base/Device.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"

#include <sys/utsname.h>

#include <cstdlib>
#include <map>

namespace engine {
namespace {

// Keys are lower-case language codes without a region. Several codes may share a language, and
// "zh" means simplified because the traditional regions are caught before the lookup.
const std::map<std::string, SystemLanguage, std::less<>> kLanguages{
    {"af", SystemLanguage::Afrikaans},
    {"ar", SystemLanguage::Arabic},
    {"be", SystemLanguage::Belarusian},
    {"bg", SystemLanguage::Bulgarian},
    {"bs", SystemLanguage::SerboCroatian},
    {"ca", SystemLanguage::Catalan},
    {"cs", SystemLanguage::Czech},
    {"da", SystemLanguage::Danish},
    {"de", SystemLanguage::German},
    {"el", SystemLanguage::Greek},
    {"en", SystemLanguage::English},
    {"es", SystemLanguage::Spanish},
    {"et", SystemLanguage::Estonian},
    {"eu", SystemLanguage::Basque},
    {"fi", SystemLanguage::Finnish},
    {"fo", SystemLanguage::Faroese},
    {"fr", SystemLanguage::French},
    {"he", SystemLanguage::Hebrew},
    {"hr", SystemLanguage::SerboCroatian},
    {"hu", SystemLanguage::Hungarian},
    {"id", SystemLanguage::Indonesian},
    {"is", SystemLanguage::Icelandic},
    {"it", SystemLanguage::Italian},
    {"ja", SystemLanguage::Japanese},
    {"ko", SystemLanguage::Korean},
    {"lt", SystemLanguage::Lithuanian},
    {"lv", SystemLanguage::Latvian},
    {"nb", SystemLanguage::Norwegian},
    {"nl", SystemLanguage::Dutch},
    {"nn", SystemLanguage::Norwegian},
    {"no", SystemLanguage::Norwegian},
    {"pl", SystemLanguage::Polish},
    {"pt", SystemLanguage::Portuguese},
    {"ro", SystemLanguage::Romanian},
    {"ru", SystemLanguage::Russian},
    {"sk", SystemLanguage::Slovak},
    {"sl", SystemLanguage::Slovenian},
    {"sr", SystemLanguage::SerboCroatian},
    {"sv", SystemLanguage::Swedish},
    {"th", SystemLanguage::Thai},
    {"tr", SystemLanguage::Turkish},
    {"uk", SystemLanguage::Ukrainian},
    {"vi", SystemLanguage::Vietnamese},
    {"zh", SystemLanguage::ChineseSimplified},
};

std::string Variable(const char* name)
{
    const char* value = std::getenv(name);
    return value ? value : "";
}

}

std::string Device::Model()
{
    // An unreadable file gives an empty model; trimming removes the line break that ends the
    // file's text.
    const std::string model = ReadFile("/sys/class/dmi/id/product_name").value_or("");
    return std::string(Trim(model));
}

std::string Device::OperatingSystem()
{
    utsname system{};
    uname(&system);
    return std::string(system.sysname) + " " + system.release;
}

SystemLanguage Device::Language()
{
    std::string locale;
    // The order is the precedence: LC_ALL overrides LC_MESSAGES, which overrides LANG. A variable
    // that is set but empty counts as unset.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        locale = Variable(name);
        if (!locale.empty())
            break;
    }
    // The plain C locale, also as "C.UTF-8", names no language. This must come before LANGUAGE is
    // read, which would otherwise take effect without a real locale.
    if (locale.empty() || locale == "C" || locale.starts_with("C."))
        return SystemLanguage::Unknown;
    const std::string preferred = Variable("LANGUAGE"); // "de:en"; counts only beside a real locale
    if (!preferred.empty())
        locale = Split(preferred, ':').front();
    // Needs the region, so it comes before the lookup, which cuts it off.
    if (locale.starts_with("zh_TW") || locale.starts_with("zh_HK"))
        return SystemLanguage::ChineseTraditional;
    // "de_AT.UTF-8" is cut at the first separator to "de"; a bare "de" has none and stays whole.
    const auto found = kLanguages.find(ToLower(locale.substr(0, locale.find_first_of("_.@"))));
    return found == kLanguages.end() ? SystemLanguage::Unknown : found->second;
}

}
