#include "resources/downloads/TextureCache.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/draw/Jpeg.h"
#include "net/Fetch.h"
#include "resources/TextureLoader.h"

namespace resources {

const engine::Table TextureCache::kTable = engine::Describe<TextureCache, FileCache>("TextureCache");

std::filesystem::path TextureCache::PathToCache() const
{
    return engine::DataFolder() / "Cache" / "Textures" / CacheName();
}

void TextureCache::AddToCache(
    const std::string& url, const engine::Texture& picture, const std::string& expireDate)
{
    const bool isJpeg = url.size() >= 5 && url.ends_with("jpg");
    AddToCache(url, isJpeg ? engine::ToJpeg(picture) : picture.ToPng(), expireDate);
}

engine::Routine TextureCache::DownloadAndCache(std::string url, std::string expireDate)
{
    const engine::Ref<net::WebRequest> request = net::MakeDownload(url);
    co_await net::Fetch(_transport.Service(), request);
    const engine::Ref<engine::Texture> picture =
        request->Error.empty() ? ObjectFromBytes(request->Result) : nullptr;
    if (!picture) {
        engine::Log(
            engine::LogKind::Warning, request->Error.empty() ? url + " is no picture" : request->Error);
        co_return;
    }
    AddToCache(url, *picture, expireDate);
    EventFileDownloaded(url, picture);
}

engine::Ref<engine::Texture> TextureCache::ObjectFromBytes(std::string_view bytes) const
{
    return TextureLoader::ObjectFromBytes(bytes);
}

}
