#include "engine/canvas/Canvas.h"

#include "engine/base/Log.h"
#include "engine/canvas/Painter.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Object.h"
#include "engine/scene/Runtime.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// The one that shows this layer on the screen.
const Camera* CameraOf(const std::string& layer)
{
    for (const Camera* const camera : Camera::All()) {
        if (camera->Sees(layer) && camera->TargetWidth <= 0)
            return camera;
    }
    return nullptr;
}

// Nothing but glyphs or other quads of one kind, so that any number of them can stand in for another.
bool IsRow(const PaintList& list)
{
    return list.Batches.size() == 1 && list.Indices.size() * 4 == list.Vertices.size() * 6;
}

bool FitsInPlaceOf(const PaintList& before, const PaintList& now, size_t room)
{
    const auto isAlike = [isRow = IsRow(before) && IsRow(now)](const PaintBatch& a, const PaintBatch& b) {
        return a.Texture == b.Texture && a.How == b.How && (isRow || a.Count == b.Count);
    };
    return now.Vertices.size() <= room && std::ranges::equal(before.Batches, now.Batches, isAlike);
}

}

Canvas& Canvas::Named(std::string_view name)
{
    Object* const object = Runtime::Current().FindObject(name);
    Canvas* const canvas = object ? object->Get<Canvas>() : nullptr;
    if (!canvas)
        throw ArgumentError("there is no canvas named " + std::string(name));
    return *canvas;
}

Canvas& Canvas::Outermost() const
{
    const Object* const parent = GetObject().Parent();
    Canvas* const above = parent ? parent->GetAbove<Canvas>() : nullptr;
    return above ? above->Outermost() : const_cast<Canvas&>(*this);
}

float Canvas::PixelsAUnit() const
{
    return Space == CanvasSpace::Screen ? Screen::Current().Size.y / kHeight : PixelsPerUnit;
}

glm::vec2 Canvas::FromScreen(const glm::vec2& pixels) const
{
    if (Space == CanvasSpace::Screen) {
        const glm::vec2 away = (pixels - Screen::Current().Size * 0.5f) / PixelsAUnit();
        return {away.x, -away.y};
    }
    const Camera* const camera = CameraOf(PaintLayer());
    if (!camera)
        return glm::vec2(1e9f);
    const Ray ray = camera->ScreenRay(pixels);
    const glm::vec3 from = Transform().PointToLocal(ray.Origin);
    const glm::vec3 way = Transform().PointToLocal(ray.Origin + ray.Direction) - from;
    const float distance = way.z != 0 ? -from.z / way.z : -1;
    return distance >= 0 ? glm::vec2(from + way * distance) : glm::vec2(1e9f);
}

glm::vec2 Canvas::ToScreen(const glm::vec2& point) const
{
    if (Space == CanvasSpace::Screen)
        return Screen::Current().Size * 0.5f + glm::vec2(point.x, -point.y) * PixelsAUnit();
    const Camera* const camera = CameraOf(PaintLayer());
    return camera ? glm::vec2(camera->WorldToScreen(Transform().PointToWorld({point, 0}))) : glm::vec2(0);
}

void Canvas::Enabled()
{
    _entry.emplace(*this);
    _treeVersion = 0;
    _work = Runtime::Current().OnPhase(Phase::Layout, [this] { Update(); });
}

void Canvas::Disabled()
{
    _entry.reset();
    _work.End();
    _nodes.clear();
    _graphics.clear();
    _parts.clear();
    _surfaces.clear();
    _list.Clear();
}

glm::mat4 Canvas::PaintToWorld() const { return Outermost().Transform().ToWorld(); }

const std::string& Canvas::PaintLayer() const { return GetObject().Layer(); }

bool Canvas::IsPainted() const { return IsActiveAndEnabled() && !_list.Batches.empty(); }

void Canvas::Update()
{
    if (!IsOutermost())
        return;
    // Lists add rows and views show their bars once they know their size: that is laid out as well.
    for (int attempt = 0; attempt < 3; ++attempt)
        UpdateLayout();
    const uint32_t atlas = CoverageAtlas::Get().Generation();
    if (!_isPainted || _atlas != atlas || HasMoved() || (!_isDrawn && !PaintChanged()))
        PaintAll();
}

void Canvas::UpdateLayout()
{
    if (!IsOutermost()) {
        Outermost().UpdateLayout();
        return;
    }
    if (Space == CanvasSpace::Screen)
        FitToScreen();
    if (_treeVersion != GetObject().TreeVersion())
        ListTree();
    if (_isLaidOut)
        return;
    _isLaidOut = true;
    Arrange();
    Guard([this] { LaidOut(); });
}

void Canvas::FitToScreen()
{
    constexpr float kScale = kWorldHeight / kHeight;
    if (Transform().LocalScale().x != kScale)
        Transform().SetLocalScale(glm::vec3(kScale));
    if (Size().x != FromScreen(Screen::Current().Size).x * 2)
        _isLaidOut = false;
}

void Canvas::ListTree()
{
    _nodes.clear();
    _graphics.clear();
    _parts.clear();
    _surfaces.assign(1, this);
    ListObject(GetObject(), 0, 0);
    _treeVersion = GetObject().TreeVersion();
    _isLaidOut = false;
    _isPainted = false;
}

void Canvas::ListObject(Object& object, uint32_t parent, uint32_t surface)
{
    const uint32_t index = static_cast<uint32_t>(_nodes.size());
    Node node;
    node.Thing = &object;
    node.Parent = parent;
    node.FirstGraphic = static_cast<uint32_t>(_graphics.size());
    node.FirstPart = static_cast<uint32_t>(_parts.size());
    for (const auto& component : object.Components()) {
        if (engine::Rect* const place = dynamic_cast<engine::Rect*>(component.get()))
            node.Place = place;
        Part* const part = dynamic_cast<Part*>(component.get());
        if (!part || !part->IsEnabled())
            continue;
        if (Graphic* const graphic = part->AsGraphic())
            _graphics.push_back({graphic, index});
        else if (Arranger* const arranger = part->AsArranger())
            node.Arranges = arranger;
        else if (Canvas* const canvas = dynamic_cast<Canvas*>(part); !canvas)
            _parts.push_back(part);
        else if (canvas != this && canvas->Order) {
            surface = static_cast<uint32_t>(_surfaces.size());
            _surfaces.push_back(canvas);
        }
    }
    node.GraphicsEnd = static_cast<uint32_t>(_graphics.size());
    node.PartsEnd = static_cast<uint32_t>(_parts.size());
    node.Surface = surface;
    const bool isArranged = index > 0 && _nodes[parent].Arranges;
    if (!node.Place && (index == 0 || isArranged || node.GraphicsEnd > node.FirstGraphic))
        node.Place = &Rect::Of(object);
    if (node.Place)
        node.Place->_canvas = this;
    _nodes.push_back(node);
    for (const auto& child : object.Children()) {
        if (child->IsActiveSelf() && !child->IsDestroyed())
            ListObject(*child, index, surface);
    }
    _nodes[index].End = static_cast<uint32_t>(_nodes.size());
}

bool Canvas::HasMoved() const
{
    for (const Drawn& drawn : _graphics) {
        if (_nodes[drawn.Node].Thing->Transform().Version() != drawn.Moves)
            return true;
    }
    return false;
}

void Canvas::PaintAll()
{
    UpdateStates();
    CoverageAtlas& atlas = CoverageAtlas::Get();
    // When the atlas is full it begins anew, and so does the painting.
    for (int attempt = 0; attempt < 3; ++attempt) {
        if (_atlas != atlas.Generation() || _pixels != PixelsAUnit()) {
            for (const Drawn& drawn : _graphics)
                drawn.What->_isDrawn = false;
        }
        _atlas = atlas.Generation();
        _pixels = PixelsAUnit();
        for (Canvas* const surface : _surfaces)
            surface->_list.Clear();
        for (Drawn& drawn : _graphics)
            AddToList(drawn);
        if (_atlas == atlas.Generation())
            break;
    }
    _isPainted = true;
    _isDrawn = true;
}

void Canvas::UpdateStates()
{
    _nodes.front().ToCanvas = glm::mat3x2(1, 0, 0, 1, 0, 0);
    for (uint32_t i = 0; i < _nodes.size(); ++i) {
        Node& node = _nodes[i];
        const Node& parent = _nodes[node.Parent];
        if (i > 0) {
            const engine::Transform& place = node.Thing->Transform();
            const glm::mat3x2& up = parent.ToCanvas;
            glm::vec2 x{place.LocalScale().x, 0}, y{0, place.LocalScale().y};
            if (place.LocalRotation().w != 1) {
                x = glm::vec2(place.LocalRotation() * glm::vec3(x, 0));
                y = glm::vec2(place.LocalRotation() * glm::vec3(y, 0));
            }
            const glm::vec3& at = place.LocalPosition();
            node.ToCanvas = glm::mat3x2(
                up[0] * x.x + up[1] * x.y, up[0] * y.x + up[1] * y.y, up * glm::vec3(at.x, at.y, 1));
            node.State = parent.State;
            if (node.Surface != parent.Surface)
                node.State.Clip = CanvasState().Clip; // what paints for itself leaves the masks around it
        }
        if (node.FirstPart == node.PartsEnd)
            continue;
        const Box area = Box::At(-node.Pivot * node.Size, node.Size);
        const glm::vec2 a = node.ToCanvas * glm::vec3(area.Left, area.Bottom, 1);
        const glm::vec2 b = node.ToCanvas * glm::vec3(area.Right, area.Top, 1);
        const Box inCanvas{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
        for (uint32_t part = node.FirstPart; part < node.PartsEnd; ++part)
            _parts[part]->Change(node.State, inCanvas);
    }
}

void Canvas::Draw(Graphic& graphic, const Box& area)
{
    graphic._isDrawn = true;
    graphic._drawn.Clear();
    Painter painter(graphic._drawn, _pixels);
    Guard([&] { graphic.Draw(painter, area); });
}

// Puts what was drawn anew into the place of what it was before; false when it does not fit there.
bool Canvas::PaintChanged()
{
    for (const Drawn& drawn : _graphics) {
        Graphic& graphic = *drawn.What;
        if (graphic._isDrawn)
            continue;
        const Node& node = _nodes[drawn.Node];
        std::swap(graphic._drawn, _before);
        Draw(graphic, node.Place->Area());
        if (!(node.State.Clip == CanvasState().Clip) || !FitsInPlaceOf(_before, graphic._drawn, drawn.Count))
            return false;
        PaintList& list = _surfaces[node.Surface]->_list;
        ++list.Version;
        PaintVertex* const first = list.Vertices.data() + drawn.First;
        Transfer(drawn, first);
        std::fill(first + graphic._drawn.Vertices.size(), first + drawn.Count, PaintVertex{});
    }
    _isDrawn = true;
    return _atlas == CoverageAtlas::Get().Generation();
}

// From the object's space to that of the canvas; tells how far it reaches there.
Box Canvas::Transfer(const Drawn& drawn, PaintVertex* to) const
{
    const Node& node = _nodes[drawn.Node];
    glm::mat3x2 place = node.ToCanvas;
    if (Space == CanvasSpace::Screen && place[0] == glm::vec2(1, 0) && place[1] == glm::vec2(0, 1)) {
        // What stands upright stands on whole pixels: letters stay sharp.
        const glm::vec2 middle = Screen::Current().Size * 0.5f;
        place[2] = (glm::round(place[2] * _pixels + middle) - middle) / _pixels;
    }
    const uint32_t alpha = static_cast<uint32_t>(std::min(node.State.Alpha, 1.0f) * 256);
    Box reach{1e9f, 1e9f, -1e9f, -1e9f};
    for (const PaintVertex& vertex : drawn.What->_drawn.Vertices) {
        *to = vertex;
        to->Position = place * glm::vec3(vertex.Position, 1);
        to->Colour.A = static_cast<uint8_t>(vertex.Colour.A * alpha / 256);
        reach = {std::min(reach.Left, to->Position.x), std::min(reach.Bottom, to->Position.y),
            std::max(reach.Right, to->Position.x), std::max(reach.Top, to->Position.y)};
        ++to;
    }
    return reach;
}

void Canvas::AddToList(Drawn& drawn)
{
    const Node& node = _nodes[drawn.Node];
    drawn.Moves = node.Thing->Transform().Version();
    drawn.Count = 0;
    if (node.State.Alpha <= 0 || node.State.Clip.IsEmpty())
        return;
    Graphic& graphic = *drawn.What;
    if (!graphic._isDrawn)
        Draw(graphic, node.Place->Area());
    if (graphic._drawn.Vertices.empty())
        return;

    PaintList& list = _surfaces[node.Surface]->_list;
    drawn.First = static_cast<uint32_t>(list.Vertices.size());
    list.Vertices.resize(drawn.First + graphic._drawn.Vertices.size());
    const Box reach = Transfer(drawn, &list.Vertices[drawn.First]);
    const Box& clip = node.State.Clip;
    if (reach.Within(clip).IsEmpty()) {
        list.Vertices.resize(drawn.First);
        return;
    }
    const bool isClipped = !(reach.Within(clip) == reach);
    const glm::vec4 limits =
        isClipped ? glm::vec4(clip.Left, clip.Bottom, clip.Right, clip.Top) : PaintBatch().Clip;
    const uint32_t firstIndex = static_cast<uint32_t>(list.Indices.size());
    for (const uint32_t index : graphic._drawn.Indices)
        list.Indices.push_back(drawn.First + index);
    for (const PaintBatch& batch : graphic._drawn.Batches) {
        PaintBatch* const last = list.Batches.empty() ? nullptr : &list.Batches.back();
        if (last && last->Texture == batch.Texture && last->How == batch.How && last->Clip == limits) {
            last->Count += batch.Count;
            continue;
        }
        list.Batches.push_back(batch);
        list.Batches.back().First += firstIndex;
        list.Batches.back().Clip = limits;
    }
    drawn.Count = static_cast<uint32_t>(graphic._drawn.Vertices.size());
    drawn.Room = std::max(drawn.Room, drawn.Count);
    if (!IsRow(graphic._drawn))
        return;
    for (; drawn.Count < drawn.Room; drawn.Count += 4) {
        const uint32_t corner = static_cast<uint32_t>(list.Vertices.size()); // quads without size, for later
        list.Vertices.resize(corner + 4);
        list.Indices.insert(
            list.Indices.end(), {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
        list.Batches.back().Count += 6;
    }
}

void Canvas::FindHits(const glm::vec2& pixels, std::vector<CanvasHit>& hits)
{
    if (!IsActiveAndEnabled() || !IsOutermost())
        return;
    UpdateLayout();
    if (!_isPainted || HasMoved())
        UpdateStates();
    const glm::vec2 point = FromScreen(pixels);
    const int64_t space = Space == CanvasSpace::Screen ? int64_t{1} << 32 : 0; // before all in the world
    for (size_t i = _graphics.size(); i-- > 0;) {
        const Graphic& graphic = *_graphics[i].What;
        const Node& node = _nodes[_graphics[i].Node];
        if (!graphic.CatchesPointer || !node.State.CatchesPointer || !node.State.Clip.Contains(point))
            continue;
        const glm::mat2 turned(node.ToCanvas[0], node.ToCanvas[1]);
        if (glm::determinant(turned) == 0
            || !node.Place->Area().Contains(glm::inverse(turned) * (point - node.ToCanvas[2])))
            continue;
        hits.push_back({node.Thing, space + _surfaces[node.Surface]->PaintOrder()});
    }
}

const Table Canvas::kTable = Describe<Canvas, Part>("Canvas",
    {{"Space", &Canvas::Space}, {"Order", &Canvas::Order}, {"PixelsPerUnit", &Canvas::PixelsPerUnit}});

}
