/*
 * Declares the queries about the machine and the list of languages one of them can return;
 * everything is static, so no object is needed.
 */
#pragma once

#include "engine/base/Enum.h"

#include <string>

namespace engine {

// Values count up from 0 in this order, so a name inserted in the middle shifts all that follow.
NAMED_ENUM(SystemLanguage, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish,
    Dutch, English, Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic,
    Indonesian, Italian, Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian,
    Russian, SerboCroatian, Slovak, Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese,
    ChineseSimplified, ChineseTraditional, Unknown)

// What this machine says of itself.
struct Device {
    static std::string Platform() { return "Linux"; }
    static std::string Model();
    static std::string OperatingSystem();
    static SystemLanguage Language(); // by the variables that all programs here follow
};

}
