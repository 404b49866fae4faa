#include "engine/draw/Gl.h"

#include <algorithm>

namespace engine {

struct TextureCard::Sent {
    gl::Name Name{gl::Name::Texture};
    uint64_t Version = 0;
};

namespace {

uint8_t Share(uint8_t colour, uint8_t opacity)
{
    return static_cast<uint8_t>((colour * opacity + 127) / 255);
}

uint8_t Whole(uint8_t share, uint8_t opacity)
{
    return opacity ? static_cast<uint8_t>(std::min(255, (share * 255 + opacity / 2) / opacity)) : uint8_t{0};
}

// With smaller copies for drawing it small. A single pixel is spared the mixing: all plain colours are drawn
// with one.
void SetFilter(const Texture& texture, bool hasSmaller)
{
    const bool isPlain = texture.Width() == 1 && texture.Height() == 1;
    const GLint usual = isPlain ? GL_NEAREST : GL_LINEAR;
    glTexParameteri(
        GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasSmaller && !isPlain ? GL_LINEAR_MIPMAP_LINEAR : usual);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, usual);
}

}

TextureCard::Sent& TextureCard::Of(const Texture& texture)
{
    std::shared_ptr<void>& content = texture._card.Content;
    if (!content || !static_cast<Sent*>(content.get())->Name.IsAlive())
        content = std::make_shared<Sent>();
    return *static_cast<Sent*>(content.get());
}

void TextureCard::Send(const Texture& texture, Sent& sent)
{
    std::vector<Pixel> pixels(texture.Pixels().begin(), texture.Pixels().end());
    for (Pixel& pixel : pixels) {
        if (pixel.A != 255)
            pixel = {Share(pixel.R, pixel.A), Share(pixel.G, pixel.A), Share(pixel.B, pixel.A), pixel.A};
    }
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.Width(), texture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
        pixels.data());
    // What changes while it is shown, as a store of letters does, is drawn in its own size.
    const bool isSettled = sent.Version == 0;
    if (isSettled)
        glGenerateMipmap(GL_TEXTURE_2D);
    SetFilter(texture, isSettled);
    sent.Version = texture.Version();
}

void TextureCard::Bind(const Ref<Texture>& texture, GLint beyondEdges)
{
    static const Ref<Texture> white = MakeRef<Texture>(1, 1, Pixel{255, 255, 255, 255});
    const Texture& shown = texture ? *texture : *white;
    Sent& sent = Of(shown);
    glBindTexture(GL_TEXTURE_2D, sent.Name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, beyondEdges);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, beyondEdges);
    if (sent.Version != shown.Version())
        Send(shown, sent);
}

void TextureCard::Fill(const Ref<Texture>& texture, const gl::Surface& from)
{
    Sent& sent = Of(*texture);
    glBindTexture(GL_TEXTURE_2D, sent.Name);
    if (!sent.Version) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture->Width(), texture->Height(), 0, GL_RGBA,
            GL_UNSIGNED_BYTE, nullptr);
        SetFilter(*texture, false);
    }
    const gl::Name framebuffer(gl::Name::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, sent.Name, 0);
    from.CopyTo(framebuffer);
    sent.Version = texture->_version = NewVersion();
    texture->_fetch = [content = texture->_card.Content](std::span<Pixel> pixels) {
        const Sent& drawn = *static_cast<Sent*>(content.get());
        if (!drawn.Name.IsAlive())
            return;
        glBindTexture(GL_TEXTURE_2D, drawn.Name);
        glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        for (Pixel& pixel : pixels)
            pixel = {Whole(pixel.R, pixel.A), Whole(pixel.G, pixel.A), Whole(pixel.B, pixel.A), pixel.A};
    };
}

}
