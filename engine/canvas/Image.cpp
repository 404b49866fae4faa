#include "engine/canvas/Image.h"

namespace engine {

void Image::SetSprite(const Ref<engine::Sprite>& sprite)
{
    if (sprite == _sprite.Get())
        return;
    _sprite = Asset<engine::Sprite>(sprite);
    Rect().MarkForRebuild();
    MarkForRedraw();
}

void Image::SetTexture(const Ref<engine::Texture>& texture)
{
    const Ref<engine::Sprite> whole = texture ? MakeRef<engine::Sprite>() : Ref<engine::Sprite>();
    if (whole) {
        whole->Texture = texture;
        whole->Width = texture->Width();
        whole->Height = texture->Height();
    }
    SetSprite(whole);
}

void Image::SetSecond(const std::optional<engine::Colour>& second)
{
    if (second == _second)
        return;
    _second = second;
    MarkForRedraw();
}

void Image::SetGrey(bool isGrey)
{
    if (isGrey == _isGrey)
        return;
    _isGrey = isGrey;
    MarkForRedraw();
}

void Image::SetFilled(float part)
{
    part = std::clamp(part, 0.0f, 1.0f);
    if (part == _filled)
        return;
    _filled = part;
    MarkForRedraw();
}

bool Image::HasOwnSize() const
{
    const Ref<engine::Sprite>& sprite = Sprite();
    return sprite && !(sprite->Left || sprite->Top || sprite->Right || sprite->Bottom);
}

float Image::WantedWidth()
{
    return HasOwnSize() ? static_cast<float>(Sprite()->Width) * Sprite()->Scale : 0;
}

float Image::WantedHeight(float width)
{
    if (!HasOwnSize())
        return 0;
    const float height = static_cast<float>(Sprite()->Height);
    return KeepsShape ? width * height / static_cast<float>(Sprite()->Width) : height * Sprite()->Scale;
}

void Image::Draw(Painter& painter, const Box& area)
{
    if (area.IsEmpty() || _filled <= 0)
        return;
    Box box = area;
    const engine::Sprite* const sprite = Sprite().Get();
    if (sprite && KeepsShape) {
        const glm::vec2 picture(sprite->Width, sprite->Height);
        const glm::vec2 size = picture * std::min(area.Width() / picture.x, area.Height() / picture.y);
        box = Box::At(area.Middle() - size * 0.5f, size);
    }
    const Paint how = _isGrey ? Paint::Grey : _second ? Paint::TwoColours : Paint::Picture;
    const engine::Colour second = _second.value_or(engine::Colour());
    if (From == FillFrom::Clock && _filled < 1) {
        painter.Clock(sprite, box, _filled, Shade(), how, second);
        return;
    }
    const glm::vec2 shown = box.Size() * _filled;
    if (_filled < 1) {
        painter.LimitTo({From == FillFrom::Right ? box.Right - shown.x : box.Left,
            From == FillFrom::Top ? box.Top - shown.y : box.Bottom,
            From == FillFrom::Left ? box.Left + shown.x : box.Right,
            From == FillFrom::Bottom ? box.Bottom + shown.y : box.Top});
    }
    if (Shadow > 0) {
        const float below = Shadow / 4;
        painter.Shadow({box.Left, box.Bottom - below, box.Right, box.Top - below}, Corner, Shadow,
            {0, 0, 0, 0.45f * Shade().A});
    }
    if (sprite)
        painter.Picture(*sprite, box, Shade(), how, second);
    else
        painter.Rounded(box, Corner, Shade(), Line);
}

const Table Image::kTable = Describe<Image, Graphic>("Image",
    {
        {"Sprite", &Image::_sprite},
        {"Second", &Image::_second},
        {"IsGrey", &Image::_isGrey},
        {"Filled", &Image::_filled},
        {"From", &Image::From},
        {"Corner", &Image::Corner},
        {"Line", &Image::Line},
        {"Shadow", &Image::Shadow},
        {"KeepsShape", &Image::KeepsShape},
    });

}
