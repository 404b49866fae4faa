#include "resources/TextureLoader.h"

#include "net/Fetch.h"
#include "resources/DBCache.h"
#include "resources/SerializedTextureObject.h"

#include <utility>

namespace resources {
namespace {

constexpr size_t kMostBytes = 8 << 20;

}

const engine::Table TextureLoader::kTable = engine::Describe<TextureLoader, engine::Component>(
    "TextureLoader", {{"TestImage", &TextureLoader::TestImage}});

void TextureLoader::GetTexture(const std::string& url, OnComplete onComplete)
{
    if (const engine::Ref<engine::Texture> texture = FromCache(url); !texture)
        StartRoutine(Download(url, std::move(onComplete)));
    else
        Deliver(texture, onComplete);
}

engine::Ref<engine::Texture> TextureLoader::ObjectFromBytes(std::string_view bytes)
{
    return bytes.size() <= kMostBytes ? engine::Texture::FromPng(bytes) : nullptr;
}

engine::Ref<engine::Texture> TextureLoader::FromCache(const std::string& url) const
{
    if (!_cache.Ensured() || !_cache->CacheValid())
        return {};
    const auto entries = _cache->CacheHandler().Fetch<SerializedTextureObject>(DBCacheConfig::TEXTURES, url);
    return entries && !entries->empty() ? entries->front().Deserialize() : nullptr;
}

engine::Routine TextureLoader::Download(std::string url, OnComplete onComplete)
{
    const engine::Ref<net::WebRequest> request = net::MakeDownload(url);
    co_await net::Fetch(_transport.Service(), request);
    const auto texture = request->Error.empty() ? ObjectFromBytes(request->Result) : nullptr;
    if (texture && _cache.Ensured() && _cache->CachingEnabled()) {
        _cache->CacheHandler().Insert(
            DBCacheConfig::TEXTURES, SerializedTextureObject::Serialize(*texture), url);
        _cache->WriteCache();
    }
    Deliver(texture, onComplete);
}

void TextureLoader::Deliver(const engine::Ref<engine::Texture>& texture, const OnComplete& onComplete) const
{
    if (TestImage && texture)
        TestImage->SetTexture(texture);
    if (onComplete)
        onComplete(texture);
}

}
