#pragma once

#include "engine/base/Event.h"
#include "engine/canvas/Arranger.h"
#include "engine/draw/Paint.h"
#include "engine/draw/Screen.h"

#include <glm/mat3x2.hpp>

#include <optional>
#include <string_view>
#include <vector>

namespace engine {

NAMED_ENUM(CanvasSpace, Screen, World)

struct CanvasHit {
    Object* Thing;
    int64_t Order; // higher is nearer
};

// The surface that an interface is drawn on: it keeps what lies below its object laid out and painted, and
// does work only for what changed. On the screen it is 720 units high and as wide as the screen is; where
// that is narrower than 4:3 it is 960 wide and higher. There it stands 10 world units high around the world's
// origin, where the camera "UICamera" sees it. In the world it is as large as its Rect says, a unit being a
// world unit.
class Canvas : public Part, public Painted {
public:
    static constexpr float kHeight = 720, kLeastWidth = 960;
    static constexpr float kWorldHeight = 10;

    CanvasSpace Space = CanvasSpace::Screen;
    // Lower ones are painted first. A canvas inside another paints as a part of that unless it has an order
    // from the start.
    std::optional<int> Order;
    float PixelsPerUnit = 64; // in the world: how finely letters are drawn

    // Returns the canvas of the object with this name. Throws when there is none.
    static Canvas& Named(std::string_view name);

    // Returns the canvas that lays this one out, which is itself unless it lies within another.
    Canvas& Outermost() const;
    bool IsOutermost() const { return &Outermost() == this; }

    glm::vec2 Size() const { return Rect().Size(); }
    float PixelsAUnit() const; // of the screen
    // These convert between pixels from the top left of the screen and canvas units from the middle of the
    // canvas.
    glm::vec2 FromScreen(const glm::vec2& pixels) const;
    glm::vec2 ToScreen(const glm::vec2& point) const;

    void MarkForRebuild(const engine::Rect& changed);
    void MarkForPaint() { _isPainted = false; }
    void MarkForRedraw() { _isDrawn = false; } // Only graphics that are marked themselves are painted again.
    void UpdateLayout(); // Lays out at once instead of at the end of the frame.
    Event<> LaidOut; // after each new layout

    // Adds the objects that would get a pointer at this point of the screen, the foremost first.
    void FindHits(const glm::vec2& pixels, std::vector<CanvasHit>& hits);

    const PaintList& Paint() override { return _list; }
    glm::mat4 PaintToWorld() const override;
    int PaintOrder() const override { return Order.value_or(0); }
    const std::string& PaintLayer() const override;
    bool IsPainted() const override;

    void Enabled() override;
    void Disabled() override;

    static const Table kTable;

private:
    friend class ArrangedChild;

    // An active object below the canvas, parents first. The pointers hold until the tree changes.
    struct Node {
        Object* Thing = nullptr;
        engine::Rect* Place = nullptr; // none: as large as its parent
        Arranger* Arranges = nullptr;
        uint32_t Parent = 0, End = 0; // End: behind all that is below it
        uint32_t FirstGraphic = 0, GraphicsEnd = 0, FirstPart = 0, PartsEnd = 0;
        uint32_t Surface = 0;
        glm::vec2 Size{0}, Start{0}, Wanted{-1}; // Start: from the parent's lower left corner
        glm::vec2 Pivot{0.5f};
        glm::mat3x2 ToCanvas{1};
        CanvasState State;
    };
    static constexpr uint32_t kNowhere = ~0u;
    struct Drawn {
        Graphic* What = nullptr;
        uint32_t Node = 0;
        uint32_t Moves = 0; // the transform's version that was painted
        // Where it stands in the surface's list, and how. What is out of sight has no place there.
        uint32_t First = kNowhere, FirstIndex = 0, Count = 0; // Count: vertices
        uint32_t Room = 0; // the most that it needed so far: texts change their length all the time
        glm::mat3x2 Place{0};
        float Alpha = 0;
        bool IsClipped = false;
    };

    static glm::vec2 SizeOfScreen(); // in canvas units

    void UpdateAll();
    void FitToScreen();
    void ListTree();
    void ListObject(Object& object, uint32_t parent, uint32_t surface);

    void Arrange(uint32_t first);
    std::vector<ArrangedChild> ChildrenOf(uint32_t node, Axis axis);
    void ArrangeChildren(uint32_t node, Axis axis);
    void PlaceByAnchors(uint32_t node, Axis axis);
    float WantedOf(uint32_t node, Axis axis);
    void PlaceTransforms(uint32_t first);

    bool HasMoved() const;
    void PaintAll();
    void UpdateStates();
    void Draw(Graphic& graphic, const Box& area);
    bool PaintChanged();
    glm::mat3x2 PlaceOf(const Node& node) const;
    void AddToList(Drawn& drawn);

    std::vector<Node> _nodes;
    std::vector<Drawn> _graphics;
    std::vector<Part*> _parts; // those that change the state of what is below them
    std::vector<Canvas*> _surfaces; // this one and those inside that paint for themselves
    uint32_t _treeVersion = 0;
    uint32_t _atlas = 0; // the generation it was painted with
    float _pixels = 0;
    bool _isLaidOut = false;
    std::vector<uint32_t> _changed; // nodes whose contents have to be arranged anew
    bool _isPainted = false;
    bool _isDrawn = false;
    PaintList _list;
    uint32_t _vertices = 0, _indices = 0; // how much of the list is filled while everything is painted
    PaintList _before; // scratch
    Subscription _work;
    std::optional<PaintedEntry> _entry;
};

}
