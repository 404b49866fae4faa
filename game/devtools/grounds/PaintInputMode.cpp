#include "devtools/grounds/PaintInputMode.h"

#include "devtools/grounds/GroundsTools.h"

#include <cstdlib>

namespace devtools {

void PaintInputMode::SetDown(bool down, world::Cell cell, engine::Handle<world::GameEntity>)
{
    _brush = down ? cell : world::Cell();
    if (down)
        GroundsTools::LayTile(Kind, cell);
}

// The brush goes to the pointer cell by cell and never diagonally, so a quick drag leaves no gap in the path.
void PaintInputMode::OnCurrentCellSet(world::Cell cell, bool)
{
    while (_brush && _brush != cell) {
        const int dx = cell.X() - _brush.X(), dy = cell.Y() - _brush.Y();
        if (std::abs(dx) > std::abs(dy))
            _brush = _brush.Translated(dx > 0 ? 1 : -1, 0, 0);
        else
            _brush = _brush.Translated(0, dy > 0 ? 1 : -1, 0);
        GroundsTools::LayTile(Kind, _brush);
    }
}

}
