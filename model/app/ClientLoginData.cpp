#include "model/app/ClientLoginData.h"

#include "engine/base/Table.h"
#include "model/core/EncodingUtils.h"

namespace app {

const engine::Table ClientLoginData::kTable = engine::Describe<ClientLoginData>("ClientLoginData",
    {
        {"language", &ClientLoginData::Language},
        {"client_version", &ClientLoginData::ClientVersion},
        {"platform", &ClientLoginData::Platform},
        {"hardware", &ClientLoginData::Hardware},
        {"client_os", &ClientLoginData::ClientOs},
        {"login_type", &ClientLoginData::Logintype},
        {"old_identifier", &ClientLoginData::OldIdentifier},
    });

const engine::Table ValidateLoginResponse::kTable =
    engine::Describe<ValidateLoginResponse>("ValidateLoginResponse",
        {
            {"Auth", &ValidateLoginResponse::Auth},
            {"loca", &ValidateLoginResponse::PreLoginLoca},
            {"server_time", &ValidateLoginResponse::ServerTime},
        });

const engine::Table VOUserData::kTable = engine::Describe<VOUserData>("VOUserData",
    {
        {"user_id", &VOUserData::UserId},
        {"Username", &VOUserData::Username},
        {"UUid", &VOUserData::UUid},
    });

std::string GameVersionHash(std::string_view version, std::string_view platform)
{
    return core::EncodingUtils::GetMd5Sum(
        std::string(version) + std::string(platform) + std::string(GAME_VERSION_SALT));
}

}
