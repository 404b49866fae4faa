#pragma once

#include "engine/canvas/Part.h"
#include "engine/text/TextBlock.h"

#include <span>
#include <vector>

namespace engine {

class Canvas;

// Layout runs over the width first and then over the height.
enum Axis { kAcross = 0, kUp = 1 };

// A child as the one who arranges it sees it, in one direction.
class ArrangedChild {
public:
    const engine::Rect& Rect() const { return *_rect; }
    float Wanted() const; // room that it would like
    bool IsFixed() const { return _rect->AskedSize()[_axis] >= 0; }

    float Start = 0; // from the parent's left or lower edge
    float Size = 0;

private:
    friend class Canvas;

    engine::Rect* _rect;
    Canvas* _canvas;
    uint32_t _node;
    Axis _axis;
};

// Puts the children of its object into places. Children that stand aside are not among them.
class Arranger : public Part {
public:
    Arranger* AsArranger() final { return this; }
    void FieldsChanged() override { Rect().MarkForRebuild(); }

    virtual float Wanted(Axis axis, float width, std::span<const ArrangedChild> children) const = 0;
    virtual void Arrange(Axis axis, const glm::vec2& size, std::span<ArrangedChild> children) const = 0;

    static const Table kTable;
};

// Children behind each other, from the left or from the top. Those with a size of their own keep it, the
// others fill the other direction. Those that grow share the room that the rest leaves; without any it goes
// to the sides that Align says.
class Lane : public Arranger {
public:
    float Gap = 12;
    Edges Padding;
    engine::Align Align = engine::Align::Left;

    float Wanted(Axis axis, float width, std::span<const ArrangedChild> children) const override;
    void Arrange(Axis axis, const glm::vec2& size, std::span<ArrangedChild> children) const override;

    static const Table kTable;

protected:
    virtual Axis Direction() const = 0;
};

class Row : public Lane {
public:
    static const Table kTable;

protected:
    Axis Direction() const override { return kAcross; }
};

class Column : public Lane {
public:
    Column() { Align = engine::Align::TopLeft; }

    static const Table kTable;

protected:
    Axis Direction() const override { return kUp; }
};

// Cells of one size, row by row from the top left.
class Grid : public Arranger {
public:
    int Columns = 0; // 0: as many as fit
    glm::vec2 Cell{0}; // 0: the columns share the width; as high as the highest child
    glm::vec2 Gap{12};
    Edges Padding;
    engine::Align Align = engine::Align::TopLeft;

    float Wanted(Axis axis, float width, std::span<const ArrangedChild> children) const override;
    void Arrange(Axis axis, const glm::vec2& size, std::span<ArrangedChild> children) const override;

    static const Table kTable;

private:
    int ColumnsIn(float width, size_t children) const;
    float CellHeight(std::span<const ArrangedChild> children) const;
};

}
