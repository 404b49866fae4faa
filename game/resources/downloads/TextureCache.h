#pragma once

#include "core/Services.h"
#include "engine/draw/Texture.h"
#include "net/HttpTransport.h"
#include "resources/downloads/FileCache.h"

namespace resources {

// Keeps pictures from the web with a date of expiry, for a publisher's module that wants that. The game's own
// pictures go through TextureLoader.
class TextureCache final : public AbstractCache<engine::Texture> {
public:
    std::filesystem::path PathToCache() const override;

    using FileCache::AddToCache;
    // It is kept as JPEG when the address ends in "jpg", and otherwise as PNG.
    void AddToCache(
        const std::string& url, const engine::Texture& picture, const std::string& expireDate) override;

    static const engine::Table kTable;

private:
    engine::Routine DownloadAndCache(std::string url, std::string expireDate) override;
    engine::Ref<engine::Texture> ObjectFromBytes(std::string_view bytes) const override;

    core::EnsuredService<net::IHttpTransport> _transport;
};

}
