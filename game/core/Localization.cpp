#include "core/Localization.h"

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

bool Loca::Exists(std::string_view key)
{
    const Service<ILocalization> localization = Find();
    return localization && localization->HasKey(key);
}

}
