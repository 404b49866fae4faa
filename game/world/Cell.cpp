#include "world/Cell.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <cmath>

namespace world {
namespace {

constexpr int kLast = 32767;

}

const Cell Cell::Empty = GetCell(0, 0, 0);

Cell Cell::GetCell(int x, int y, int z)
{
    if (x > kLast || y > kLast || z > kLast)
        throw engine::OutOfRange(x > kLast ? "x" : y > kLast ? "y" : "z");
    Cell cell;
    cell._x = x;
    cell._y = y;
    cell._z = z;
    cell._exists = true;
    return cell;
}

Cell Cell::RotatedAround(float centerX, float centerY, double rad) const
{
    const double s = std::nearbyint(std::sin(rad));
    const double c = std::nearbyint(std::cos(rad));
    const double dx = X() - static_cast<double>(centerX);
    const double dy = Y() - static_cast<double>(centerY);
    return GetCell(
        engine::ToInt32(centerX + c * dx + s * dy), engine::ToInt32(centerY - s * dx + c * dy), Z());
}

double Cell::Distance(double x, double y, double z) const
{
    const double dx = X() - x;
    const double dy = Y() - y;
    const double dz = Z() - z;
    return std::sqrt(dx * dx + dy * dy + dz * dz);
}

double Cell::DistanceSqr(Cell cell) const
{
    const double dx = X() - cell.X();
    const double dy = Y() - cell.Y();
    const double dz = Z() - cell.Z();
    return dx * dx + dy * dy + dz * dz;
}

std::string Cell::ToString() const { return fmt::format("[{}:{}:{}]", X(), Y(), Z()); }

}

namespace engine {

bool Form<world::Cell>::Read(const JsonValue& json, world::Cell& cell)
{
    int place[3];
    for (int i = 0; i < 3; ++i) {
        const JsonValue value = json[std::string_view("xyz" + i, 1)];
        if (value.GetKind() != JsonValue::Kind::Integer || value.AsInteger() < INT32_MIN
            || value.AsInteger() > world::kLast)
            return false;
        place[i] = static_cast<int>(value.AsInteger());
    }
    cell = world::Cell::GetCell(place[0], place[1], place[2]);
    return true;
}

void Form<world::Cell>::Write(JsonWriter& json, const world::Cell& cell)
{
    if (!cell) {
        json.Null();
        return;
    }
    json.BeginObject();
    json.Key("x").Integer(cell.X()).Key("y").Integer(cell.Y()).Key("z").Integer(cell.Z());
    json.EndObject();
}

}
