#pragma once

#include "engine/base/Asset.h"
#include "engine/canvas/Painter.h"
#include "engine/canvas/Part.h"

#include <optional>

namespace engine {

// A picture, or without one a plain shape: a panel, a line, a frame, a disc.
//
//     + Image Colour=$panel Corner=12
//     + Image Sprite=icons/ball
class Image : public Graphic {
public:
    const Ref<engine::Sprite>& Sprite() const { return _sprite.Get(); }
    void SetSprite(const Ref<engine::Sprite>& sprite);
    void SetTexture(const Ref<engine::Texture>& texture); // the whole of it

    // In a picture that is made for two colours, the red channel mixes from Colour to this one.
    void SetSecond(const std::optional<engine::Colour>& second);
    void SetGrey(bool isGrey);
    // Returns the part of the picture that is shown, from 0 to 1.
    float Filled() const { return _filled; }
    void SetFilled(float part);

    // These describe a plain shape. Call MarkForRedraw after changing them by code.
    float Corner = 0; // radius; larger than half the height is as round as can be
    float Line = 0; // Above 0, only an edge of this width is drawn.
    float Shadow = 0; // Above 0, a soft shadow of this width lies under it.
    FillFrom From = FillFrom::Left;
    bool KeepsShape = false; // the picture is not stretched

    float WantedWidth() override;
    float WantedHeight(float width) override;

    static const Table kTable;

protected:
    void Draw(Painter& painter, const Box& area) override;

private:
    bool HasOwnSize() const;

    Asset<engine::Sprite> _sprite;
    std::optional<engine::Colour> _second;
    bool _isGrey = false;
    float _filled = 1;
};

}
