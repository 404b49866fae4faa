#pragma once

#include "engine/base/Values.h"

#include <glm/vec2.hpp>

#include <algorithm>

namespace engine {

// An upright rectangle in canvas units: a screen is 720 of them high, y points up.
struct Box {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;

    static Box At(const glm::vec2& corner, const glm::vec2& size)
    {
        return {corner.x, corner.y, corner.x + size.x, corner.y + size.y};
    }

    float Width() const { return Right - Left; }
    float Height() const { return Top - Bottom; }
    glm::vec2 Corner() const { return {Left, Bottom}; }
    glm::vec2 Size() const { return {Width(), Height()}; }
    glm::vec2 Middle() const { return {(Left + Right) / 2, (Bottom + Top) / 2}; }
    bool IsEmpty() const { return Right <= Left || Top <= Bottom; }
    bool Contains(const glm::vec2& point) const
    {
        return point.x >= Left && point.x < Right && point.y >= Bottom && point.y < Top;
    }
    Box Within(const Box& other) const
    {
        return {std::max(Left, other.Left), std::max(Bottom, other.Bottom), std::min(Right, other.Right),
            std::min(Top, other.Top)};
    }
    Box Grown(float by) const { return {Left - by, Bottom - by, Right + by, Top + by}; }
    bool operator==(const Box&) const = default;
};

// Room to the edges, written "24" for all, "24 12" for left and right, top and bottom, or "left top right
// bottom".
struct Edges {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;

    glm::vec2 Sum() const { return {Left + Right, Top + Bottom}; }
    bool operator==(const Edges&) const = default;
};

template <>
struct Form<Edges> {
    static bool Read(std::string_view text, Edges& value);
    static std::string Write(const Edges& value);
};

// What a rectangle clings to, as parts of its parent. Written by the edges: "top left"; "top" alone fills the
// width; "center" is the middle of each direction that is not named; "fill" is both. Or four numbers: left,
// bottom, right, top from 0 to 1.
struct Anchors {
    glm::vec2 Min{0}, Max{1};
    bool operator==(const Anchors&) const = default;
};

template <>
struct Form<Anchors> {
    static bool Read(std::string_view text, Anchors& value);
    static std::string Write(const Anchors& value);
};

}
