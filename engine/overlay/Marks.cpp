#include "engine/overlay/Marks.h"

#include "engine/draw/LineRenderer.h"
#include "engine/scene/Object.h"
#include "engine/scene/Runtime.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <vector>

namespace engine {
namespace {

// Of the height of the picture at the mark's distance.
constexpr float kLineWidth = 0.004f, kIconSize = 0.06f;

struct Line {
    std::vector<glm::vec3> Points;
    Colour Tint;
};

struct Icon {
    glm::vec3 Place;
    Ref<Sprite> Picture;
    Colour Tint;
};

struct Frame {
    int64_t Number = -1;
    Colour Tint;
    std::vector<Line> Lines;
    std::vector<std::pair<Bounds, Colour>> Boxes;
    std::vector<Icon> Icons;
};

// The marks of this frame.
Frame& Current()
{
    static Frame frame;
    const Runtime* runtime = Runtime::Find();
    const int64_t number = runtime ? runtime->Time().Frame : 0;
    if (frame.Number != number)
        frame = Frame{number};
    return frame;
}

// One mesh has one texture, so the icons that marks have shown are copied onto one picture.
struct Sheet {
    Ref<Texture> Picture;
    std::map<const Sprite*, std::pair<Ref<Sprite>, glm::ivec2>> Corners;
};

// Returns a sheet that has all icons of this frame.
const Sheet& CurrentSheet()
{
    constexpr int kGap = 8; // pixels, so that neighbours stay apart when drawn small
    static Sheet sheet;
    const size_t before = sheet.Corners.size();
    for (const Icon& icon : Current().Icons)
        sheet.Corners[icon.Picture.Get()].first = icon.Picture;
    if (sheet.Corners.size() == before)
        return sheet;

    int cell = 0;
    for (const auto& [sprite, corner] : sheet.Corners)
        cell = std::max({cell, sprite->Width + kGap, sprite->Height + kGap});
    const int columns = static_cast<int>(std::ceil(std::sqrt(sheet.Corners.size())));
    sheet.Picture = MakeRef<Texture>(columns * cell, columns * cell);
    for (int i = 0; auto& [sprite, corner] : sheet.Corners) {
        const glm::ivec2 at = corner.second = glm::ivec2(i % columns, i / columns) * cell;
        sheet.Picture->Paste(
            *sprite->Texture, sprite->X, sprite->Y, sprite->Width, sprite->Height, at.x, at.y);
        ++i;
    }
    return sheet;
}

std::array<glm::vec3, 8> CornersOf(const Bounds& box)
{
    std::array<glm::vec3, 8> corners;
    for (int i = 0; i < 8; ++i)
        corners[i] = {i & 1 ? box.Most.x : box.Least.x, i & 2 ? box.Most.y : box.Least.y,
            i & 4 ? box.Most.z : box.Least.z};
    return corners;
}

void AddSquare(
    Mesh& mesh, const std::array<glm::vec3, 4>& corners, const glm::vec4& picture, const Colour& colour)
{
    const auto first = static_cast<uint32_t>(mesh.Vertices.size());
    const glm::vec2 places[] = {
        {picture.x, picture.w}, {picture.z, picture.w}, {picture.z, picture.y}, {picture.x, picture.y}};
    for (int i = 0; i < 4; ++i)
        mesh.Vertices.push_back({corners[i], {0, 1, 0}, places[i], ToPixel(colour)});
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}

}

namespace marks {

void SetColour(const Colour& colour) { Current().Tint = colour; }

void Box(const Bounds& box) { Current().Boxes.emplace_back(box, Current().Tint); }

void WireBox(const Bounds& box)
{
    const std::array<glm::vec3, 8> corners = CornersOf(box);
    for (int corner = 0; corner < 8; ++corner) {
        for (const int axis : {1, 2, 4}) {
            if (!(corner & axis))
                Current().Lines.push_back({{corners[corner], corners[corner | axis]}, Current().Tint});
        }
    }
}

void Ray(const glm::vec3& from, const glm::vec3& way)
{
    Current().Lines.push_back({{from, from + way}, Current().Tint});
}

void WireBall(const glm::vec3& centre, float radius)
{
    constexpr int kSides = 24;
    for (int axis = 0; axis < 3; ++axis) {
        Line& ring = Current().Lines.emplace_back();
        ring.Tint = Current().Tint;
        for (int side = 0; side <= kSides; ++side) {
            const float turn = glm::two_pi<float>() * static_cast<float>(side % kSides) / kSides;
            glm::vec3 point = centre;
            point[(axis + 1) % 3] += std::cos(turn) * radius;
            point[(axis + 2) % 3] += std::sin(turn) * radius;
            ring.Points.push_back(point);
        }
    }
}

void Icon(const glm::vec3& place, const std::string& sprite)
{
    if (const Ref<Sprite> picture = Sprite::Load(sprite))
        Current().Icons.push_back({place, picture, Current().Tint});
}

}

const Table MarksRenderer::kTable = Describe<MarksRenderer, ShapeRenderer>("MarksRenderer");
const Table IconMarksRenderer::kTable = Describe<IconMarksRenderer, ShapeRenderer>("IconMarksRenderer");

void MarksRenderer::Shape(const Camera& camera, Mesh& mesh) const
{
    for (const auto& [box, tint] : Current().Boxes) {
        const std::array<glm::vec3, 8> corners = CornersOf(box);
        static constexpr int kSides[6][4] = {
            {0, 1, 3, 2}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 3, 7, 5}};
        for (const auto& side : kSides)
            AddSquare(mesh, {corners[side[0]], corners[side[1]], corners[side[2]], corners[side[3]]},
                {0, 0, 1, 1}, tint);
    }
    const glm::vec3 eye = camera.Transform().Position();
    for (const Line& line : Current().Lines) {
        const float width = glm::distance(eye, line.Points.front()) * kLineWidth;
        AddBand(mesh, line.Points, {width, width}, line.Tint, line.Tint,
            [&](const glm::vec3& point, const glm::vec3& way) { return glm::cross(way, eye - point); });
    }
}

const Material& MarksRenderer::Look() const
{
    static const Ref<Material> look = [] {
        Material plain;
        plain.Blend = Blend::Mixed;
        plain.Shines = plain.IsOnTop = true;
        return MakeRef<Material>(plain);
    }();
    return *look;
}

void IconMarksRenderer::Shape(const Camera& camera, Mesh& mesh) const
{
    const glm::quat view = camera.Transform().Rotation();
    const Sheet& sheet = CurrentSheet();
    for (const Icon& icon : Current().Icons) {
        const float half = glm::distance(camera.Transform().Position(), icon.Place) * kIconSize / 2;
        const glm::vec3 x = view * glm::vec3(half, 0, 0), y = view * glm::vec3(0, half, 0);
        const Sprite& sprite = *icon.Picture;
        const glm::vec2 whole(sheet.Picture->Width(), sheet.Picture->Height());
        const glm::vec2 corner = sheet.Corners.at(&sprite).second;
        const glm::vec4 picture(corner / whole, (corner + glm::vec2(sprite.Width, sprite.Height)) / whole);
        AddSquare(mesh, {icon.Place - x - y, icon.Place + x - y, icon.Place + x + y, icon.Place - x + y},
            picture, icon.Tint);
    }
}

const Material& IconMarksRenderer::Look() const
{
    _look.Blend = Blend::Mixed;
    _look.Shines = _look.IsOnTop = true;
    _look.Texture = CurrentSheet().Picture;
    return _look;
}

}
