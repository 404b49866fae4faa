#include "animation/actors/TextureHelpers.h"
#include "engine/base/Files.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/scene/Object.h"
#include "world/SpriteSheet.h"

namespace animation {
namespace {

// Paints the mesh beside it as a board with one sprite of a sheet in its middle. The sheet's picture is
// content/NAME.png, and content/NAME.sheet says where its sprites lie.
class SheetSign final : public engine::Component {
public:
    void Created() override
    {
        world::SpriteSheet sheet;
        sheet.Load(engine::content::Read(_sheet.Name + ".sheet").value_or(""));
        const world::SpriteSheet::Entry& entry = sheet.GetEntry(_sprite);
        engine::Texture sprite(entry.sourceWidth, entry.sourceHeight);
        sprite.Paste(*_sheet, entry.sourceLeft, entry.sourceTop, entry.sourceWidth, entry.sourceHeight, 0, 0);

        const int height = _height * 7 / 8, width = height * sprite.Width() / sprite.Height();
        const auto board = engine::MakeRef<engine::Texture>(_width, _height, engine::ToPixel(_board));
        TextureCombine::Combine(*board, *TextureScale::ScaleBilinear(sprite, width, height),
            glm::vec2(_width - width, _height - height) / 2.f, TextureCombine::Alpha::Merge);
        engine::Material& material = GetObject().Get<engine::MeshRenderer>()->OwnMaterial();
        material.Colours = {};
        material.Texture = board;
    }

    static const engine::Table kTable;

private:
    engine::Asset<engine::Texture> _sheet;
    std::string _sprite;
    engine::Colour _board;
    int _width = 256, _height = 128; // of the board, in pixels
};

const engine::Table SheetSign::kTable = engine::Describe<SheetSign, engine::Component>("SheetSign",
    {
        {"Sheet", &SheetSign::_sheet},
        {"Sprite", &SheetSign::_sprite},
        {"Board", &SheetSign::_board},
        {"Width", &SheetSign::_width},
        {"Height", &SheetSign::_height},
    });

}
}
