/*
 * Turns the list of nodes, which has parents before their children, into sizes and positions, one
 * axis at a time. Wishes are worked out from the contents upwards and kept in Wanted, while sizes
 * are handed down from parent to child. An arranger places the children that are not free, and
 * anchors and margins place the others. The results stay in the nodes until PlaceTransforms writes
 * them to the rectangles and transforms and marks what has to be drawn again.
 */
#include "engine/canvas/Canvas.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace engine {

float ArrangedChild::Wanted() const { return _canvas->WantedOf(_node, _axis); }

// Up to the nearest rectangle above that nobody asked how large its contents would like to be: what changes
// in there changes nothing outside.
void Canvas::MarkForRebuild(const engine::Rect& changed)
{
    if (!_isLaidOut || _treeVersion != GetObject().TreeVersion() || changed._node >= _nodes.size())
        return; // all of it will be
    // Wanted is also filled where a size was asked for, so both are tested. With an asked size of
    // (200, -1) and a Wanted of (200, 30), only the height follows the contents.
    const auto followsContents = [](const Node& node) {
        const glm::vec2 asked = node.Place ? node.Place->AskedSize() : glm::vec2(-1);
        return (node.Wanted.x >= 0 && asked.x < 0) || (node.Wanted.y >= 0 && asked.y < 0);
    };
    // The search starts at the parent because that is what places the changed rectangle, even if
    // its size is fixed.
    uint32_t node = _nodes[changed._node].Parent;
    while (node > 0 && followsContents(_nodes[node]))
        node = _nodes[node].Parent;
    _changed.push_back(node);
}

// Everything below that node. Widths first, from the outside in, then heights: a text knows how high it is
// once it knows how wide.
void Canvas::Arrange(uint32_t first)
{
    // Below the root, the first node keeps its Size and Wanted, since its own parent is not
    // arranged here. The root is reset with the rest because its size may come from its contents.
    const uint32_t end = _nodes[first].End;
    for (uint32_t i = first > 0 ? first + 1 : 0; i < end; ++i)
        _nodes[i].Wanted = glm::vec2(-1);
    for (const Axis axis : {kAcross, kUp}) {
        if (first == 0)
            _nodes[0].Size[axis] = Space == CanvasSpace::Screen ? SizeOfScreen()[axis] : WantedOf(0, axis);
        // A node's size on this axis is final before its children are placed in it, because
        // parents come first.
        for (uint32_t i = first; i < end; ++i)
            ArrangeChildren(i, axis);
    }
    PlaceTransforms(first);
}

std::vector<ArrangedChild> Canvas::ChildrenOf(uint32_t node, Axis axis)
{
    std::vector<ArrangedChild> children;
    // End leads from one child to the next. If child 1 ends at 4, the loop goes from 1 to 4 and
    // passes over 2 and 3, which lie below 1.
    for (uint32_t i = node + 1; i < _nodes[node].End; i = _nodes[i].End) {
        if (_nodes[i].Place && !_nodes[i].Place->IsFree) {
            ArrangedChild& child = children.emplace_back();
            child._rect = _nodes[i].Place;
            child._canvas = this;
            child._node = i;
            child._axis = axis;
        }
    }
    return children;
}

void Canvas::ArrangeChildren(uint32_t node, Axis axis)
{
    const Arranger* const arranger = _nodes[node].Arranges;
    for (uint32_t i = node + 1; i < _nodes[node].End; i = _nodes[i].End) {
        // The arranger is not given these children, so they are placed here even where there is
        // one.
        if (!arranger || !_nodes[i].Place || _nodes[i].Place->IsFree)
            PlaceByAnchors(i, axis);
    }
    if (!arranger)
        return;
    std::vector<ArrangedChild> children = ChildrenOf(node, axis);
    // While widths are arranged, the height in this size is not yet renewed.
    arranger->Arrange(axis, _nodes[node].Size, children);
    for (const ArrangedChild& child : children) {
        _nodes[child._node].Size[axis] = child.Size;
        _nodes[child._node].Start[axis] = child.Start;
    }
}

void Canvas::PlaceByAnchors(uint32_t index, Axis axis)
{
    Node& node = _nodes[index];
    const float room = _nodes[node.Parent].Size[axis];
    if (!node.Place) {
        node.Size[axis] = room;
        node.Start[axis] = 0;
        return;
    }
    const Edges& margin = node.Place->Margin();
    const float start = axis == kAcross ? margin.Left : margin.Bottom;
    const float inner = room - margin.Sum()[axis];
    // With a room of 400, a start of 20 and margins that sum to 40, inner is 360. Anchors from 0.5
    // to 1 then give low = 200 and high = 380.
    const float low = start + inner * node.Place->Anchors().Min[axis];
    const float high = start + inner * node.Place->Anchors().Max[axis];
    const float asked = node.Place->AskedSize()[axis];
    float size = asked;
    // Anchors that lie apart stretch the rectangle between them. Where they meet there is only a
    // point, so the contents decide.
    if (asked < 0 && low != high)
        size = high - low;
    else if (asked < 0)
        size = WantedOf(index, axis);
    // Texts and pictures do not grow over the edges: they make do with less.
    if (asked < 0 && axis == kAcross && node.End == index + 1)
        size = std::min(size, inner);
    if (axis == kAcross && node.Place->MaxWidth > 0)
        size = std::min(size, node.Place->MaxWidth);
    const float pivot = node.Place->Pivot()[axis];
    // Margins larger than the room make inner negative, and the size must not follow.
    node.Size[axis] = std::max(size, 0.0f);
    // The pivot of the rectangle comes to lie at the same share of the way between the anchors.
    // Between 200 and 380, a size of 100 with pivot 0.5 starts at 200 + 90 - 50 = 240.
    node.Start[axis] = low + (high - low) * pivot - node.Size[axis] * pivot;
}

// The room that a rectangle would like for itself. Heights are asked for when all widths are known.
float Canvas::WantedOf(uint32_t index, Axis axis)
{
    const Node& node = _nodes[index];
    // A negative value means not yet asked for in this layout. Without this memory, nested
    // contents would be measured again for each rectangle above them.
    if (node.Wanted[axis] >= 0)
        return node.Wanted[axis];
    float wanted = node.Place ? node.Place->AskedSize()[axis] : -1;
    if (wanted < 0) {
        wanted = 0;
        for (uint32_t i = node.FirstGraphic; i < node.GraphicsEnd; ++i) {
            Graphic& graphic = *_graphics[i].What;
            wanted =
                std::max(wanted, axis == kAcross ? graphic.WantedWidth() : graphic.WantedHeight(node.Size.x));
        }
        if (node.Arranges) {
            wanted = std::max(wanted, node.Arranges->Wanted(axis, node.Size.x, ChildrenOf(index, axis)));
        } else {
            // Without an arranger the children may overlap, so the largest counts and not the sum:
            // 80 with margins of 10 and 60 with margins of 40 make 100.
            for (const ArrangedChild& child : ChildrenOf(index, axis))
                wanted = std::max(wanted, child.Wanted() + child.Rect().Margin().Sum()[axis]);
        }
        if (axis == kAcross && node.Place && node.Place->MaxWidth > 0)
            wanted = std::min(wanted, node.Place->MaxWidth);
    }
    return _nodes[index].Wanted[axis] = wanted;
}

void Canvas::PlaceTransforms(uint32_t first)
{
    for (uint32_t i = first; i < _nodes[first].End; ++i) {
        Node& node = _nodes[i];
        const Node& parent = _nodes[node.Parent];
        // Without a rectangle a node has its parent's size and pivot, so both share one origin and
        // its transform is left alone.
        node.Pivot = node.Place ? node.Place->Pivot() : parent.Pivot;
        if (!node.Place)
            continue;
        if (node.Place->_size != node.Size) {
            node.Place->_size = node.Size;
            _isDrawn = false;
            if (node.FirstPart < node.PartsEnd)
                _isPainted = false; // it may be a mask
            for (uint32_t graphic = node.FirstGraphic; graphic < node.GraphicsEnd; ++graphic)
                _graphics[graphic].What->_isDrawn = false;
        }
        // The root has no parent to be placed in, so only its size is taken over.
        if (i == 0)
            continue;
        node.Place->_position = node.Place->Position(); // whoever moved the transform meant to move it
        // Start counts from the parent's corner, but a transform counts from the parent's pivot.
        // In a parent 400 wide, with both pivots 0.5, a start of 240 and a size of 100 give 240 +
        // 50 - 200 = 90, plus the position.
        const glm::vec2 place =
            node.Start + node.Pivot * node.Size - parent.Pivot * parent.Size + node.Place->_position;
        engine::Transform& transform = node.Thing->Transform();
        const glm::vec3 now = transform.LocalPosition();
        if (glm::vec2(now) != place)
            transform.SetLocalPosition({place, now.z});
        node.Place->_placed = place;
    }
}

}
