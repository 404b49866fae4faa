#include "resources/SerializedTextureObject.h"

#include "engine/base/Bytes.h"
#include "engine/base/Table.h"
#include "engine/draw/Texture.h"

namespace resources {

const engine::Table SerializedTextureObject::kTable =
    engine::Describe<SerializedTextureObject>("SerializedTextureObject",
        {
            {"Width", &SerializedTextureObject::Width},
            {"Height", &SerializedTextureObject::Height},
            {"Base64", &SerializedTextureObject::Base64},
            {"Expiration", &SerializedTextureObject::Expiration},
        });

SerializedTextureObject SerializedTextureObject::Serialize(const engine::Texture& picture)
{
    return {picture.Width(), picture.Height(), engine::ToBase64(picture.ToPng()), {}};
}

engine::Ref<engine::Texture> SerializedTextureObject::Deserialize() const
{
    const std::optional<std::string> png = engine::FromBase64(Base64);
    return png ? engine::Texture::FromPng(*png) : engine::Ref<engine::Texture>();
}

}
