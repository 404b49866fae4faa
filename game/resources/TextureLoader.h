#pragma once

#include "core/Services.h"
#include "engine/canvas/Image.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Component.h"

#include <functional>
#include <string>
#include <string_view>

namespace net {
class IHttpTransport;
}

namespace resources {

class DBCache;

// Fetches pictures from the web and keeps them in the disk cache, so that each is downloaded once. It lives
// in the start scene.
class TextureLoader final : public engine::Component {
public:
    // Gets an empty texture when none could be had.
    using OnComplete = std::function<void(const engine::Ref<engine::Texture>&)>;

    static inline engine::Handle<TextureLoader> Instance;

    engine::Handle<engine::Image> TestImage; // When it is set, it shows each picture that is delivered.

    void GetTexture(const std::string& url, OnComplete onComplete);
    // Returns an empty texture for what is no picture, or too large in bytes or pixels.
    static engine::Ref<engine::Texture> ObjectFromBytes(std::string_view bytes);

    static const engine::Table kTable;

private:
    void Created() override { Instance = this; }
    engine::Ref<engine::Texture> FromCache(const std::string& url) const;
    engine::Routine Download(std::string url, OnComplete onComplete);
    void Deliver(const engine::Ref<engine::Texture>& texture, const OnComplete& onComplete) const;

    core::EnsuredService<DBCache> _cache;
    core::EnsuredService<net::IHttpTransport> _transport;
};

}
