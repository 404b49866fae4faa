#include "world/CellExtensions.h"

#include "engine/overlay/Marks.h"

namespace world {

void DrawGizmo(Cell cell, const engine::Colour& colour, bool xed)
{
    namespace marks = engine::marks;
    const glm::vec3 corner = ToWorldPos(cell), x(1, 0, 0), z(0, 0, 1);
    marks::SetColour(colour);
    marks::Ray(corner, x);
    marks::Ray(corner, z);
    marks::Ray(corner + z, x);
    marks::Ray(corner + x, z);
    if (xed) {
        marks::Ray(corner, x + z);
        marks::Ray(corner + x, z - x);
    }
}

}
