#include "engine/canvas/Arranger.h"
#include "engine/movement/Ease.h"
#include "engine/scene/Runtime.h"

#include <glm/trigonometric.hpp>

#include <cmath>

namespace ui {
namespace {

NAMED_ENUM(DistributionMode, Default, EvenOffset)
NAMED_ENUM(CircleDirection, Counterclockwise, Clockwise)

// Base of the layouts that put the middle of each child at a point of their own. Children keep their sizes.
class PointLayoutGroup : public engine::Arranger {
public:
    float Wanted(engine::Axis, float, std::span<const engine::ArrangedChild>) const override { return 0; }

    void Arrange(
        engine::Axis axis, const glm::vec2& size, std::span<engine::ArrangedChild> children) const override
    {
        for (engine::ArrangedChild& child : children)
            child.Size = child.Wanted();
        for (size_t i = 0; i < children.size(); ++i)
            children[i].Start = (size[axis] - children[i].Size) / 2 + PlaceOf(i, axis, size[axis], children);
    }

    static const engine::Table kTable;

protected:
    // Returns how far the middle of a child lies from the middle of the group, in one direction.
    virtual float PlaceOf(size_t child, engine::Axis axis, float room,
        std::span<const engine::ArrangedChild> children) const = 0;

    // Returns 0 for the left or lower side, 0.5 for the middle, and 1 for the right or upper side.
    float Side(engine::Axis axis) const
    {
        const int place = static_cast<int>(_align);
        return static_cast<float>(axis == engine::kAcross ? place % 3 : 2 - place / 3) / 2;
    }

private:
    engine::Align _align = engine::Align::Center;
};

const engine::Table PointLayoutGroup::kTable = engine::Describe<PointLayoutGroup, engine::Arranger>(
    "PointLayoutGroup", {{"Align", &PointLayoutGroup::_align}});

// Places its children on a circle or an arc, which springs open when it first appears. It wants to be as high
// as they are together.
class RingLayoutGroup final : public PointLayoutGroup {
public:
    float Wanted(engine::Axis axis, float, std::span<const engine::ArrangedChild> children) const override
    {
        float height = 0;
        for (const engine::ArrangedChild& child : children)
            height += child.Wanted();
        return axis == engine::kUp ? height : 0;
    }

    static const engine::Table kTable;

private:
    void Started() override
    {
        if (GetObject().Children().size() > 1)
            StartRoutine(Open());
    }

    void Disabled() override { _opened = 1; } // Hiding it ends the opening.

    engine::Routine Open()
    {
        for (float time = 0; time < _animationDuration; time += engine::Runtime::Current().Time().RealDelta) {
            SetOpened(static_cast<float>(engine::Eased(engine::Ease::BackOut, time / _animationDuration)));
            if (_opened >= 1)
                break;
            co_await engine::NextFrame();
        }
        SetOpened(1);
    }

    void SetOpened(float part)
    {
        _opened = part;
        Rect().MarkForRebuild();
    }

    float PlaceOf(size_t child, engine::Axis axis, float room,
        std::span<const engine::ArrangedChild> children) const override
    {
        const bool isEven = _distribution == DistributionMode::EvenOffset;
        const auto steps = static_cast<float>(children.size() - (isEven ? 0 : 1));
        const float step = steps > 0 ? _fill * _opened / steps : 0;
        const float degrees = (static_cast<float>(child) + (isEven ? 0.5f : 0.0f)) * step + _startOffset;
        const float angle = glm::radians(_direction == CircleDirection::Clockwise ? -degrees : degrees);
        return (Side(axis) - 0.5f) * room
            + _radius * (axis == engine::kAcross ? std::cos(angle) : std::sin(angle));
    }

    float _radius = 50;
    float _fill = 360, _startOffset = 0; // degrees; 0 is to the right
    DistributionMode _distribution{};
    CircleDirection _direction{};
    float _animationDuration = 1;
    float _opened = 1; // the part of the arc that is open
};

const engine::Table RingLayoutGroup::kTable =
    engine::Describe<RingLayoutGroup, PointLayoutGroup>("RingLayoutGroup",
        {
            {"Radius", &RingLayoutGroup::_radius},
            {"Fill", &RingLayoutGroup::_fill},
            {"StartOffset", &RingLayoutGroup::_startOffset},
            {"Distribution", &RingLayoutGroup::_distribution},
            {"Direction", &RingLayoutGroup::_direction},
            {"AnimationDuration", &RingLayoutGroup::_animationDuration},
        });

// Places its children in a row that sags in the middle, so that a menu bends around what it belongs to.
class ContextMenuLayoutGroup final : public PointLayoutGroup {
public:
    static const engine::Table kTable;

private:
    float PlaceOf(size_t child, engine::Axis axis, float,
        std::span<const engine::ArrangedChild> children) const override
    {
        const size_t count = children.size();
        const auto pitch = [&](size_t i) {
            return children[i].Size + (axis == engine::kAcross ? _horizontalSpace : _verticalSpace);
        };
        if (axis == engine::kAcross)
            return static_cast<float>(child) * pitch(child)
                - Side(axis) * pitch(0) * static_cast<float>(count - 1);
        float height = (Side(axis) - (count < 3 ? 1.0f : 0.0f)) * pitch(0);
        for (size_t passed = 1; count >= 3 && passed <= child; ++passed) {
            if (2 * passed != count)
                height += 2 * passed < count ? -pitch(passed - 1) : pitch(passed - 1);
        }
        return height;
    }

    float _horizontalSpace = 20, _verticalSpace = 20;
};

const engine::Table ContextMenuLayoutGroup::kTable =
    engine::Describe<ContextMenuLayoutGroup, PointLayoutGroup>("ContextMenuLayoutGroup",
        {
            {"HorizontalSpace", &ContextMenuLayoutGroup::_horizontalSpace},
            {"VerticalSpace", &ContextMenuLayoutGroup::_verticalSpace},
        });

}
}
