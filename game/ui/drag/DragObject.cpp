#include "engine/canvas/Group.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/ScrollView.h"
#include "ui/drag/DragDropManager.h"

#include <glm/common.hpp>

namespace ui {
namespace {

constexpr double kHoldSeconds = 0.3;
constexpr float kLiftedAlpha = 0.4f;
constexpr float kSwipe = 64; // After so many pixels along its list, a gesture is a swipe for good.

// Lets the player drag its object away, by a drag or after holding it for a moment. The component beside it
// that is an `IDragObjectDataProvider` says what he drags. A Group beside it fades meanwhile.
class DragObject : public engine::Component, public engine::IPress, public engine::IDrag {
public:
    void OnPointerDown(engine::PointerEvent& event) override
    {
        _holding.Stop();
        _holding = StartRoutine(Hold(event.Id));
    }
    void OnPointerUp(engine::PointerEvent&) override { _holding.Stop(); }

    void OnBeginDrag(engine::PointerEvent& event) override
    {
        _holding.Stop();
        if (!Lift(event))
            engine::Pointers::HandOver(event, GetObject()); // It is no click either.
    }
    void OnDrag(engine::PointerEvent&) override { }

    static const engine::Table kTable;

protected:
    // Starts the drag and gives the gesture to the manager. Returns whether it did.
    bool Lift(engine::PointerEvent& event)
    {
        if (!_data->MayDrag() || !_manager->DoDragDrop(*_data, GetObject().Get<engine::Rect>()))
            return false;
        if (engine::Group* const group = GetObject().Get<engine::Group>()) {
            group->SetAlpha(kLiftedAlpha);
            _ended = _manager->OnDragEnded.Subscribe([this, group] {
                group->SetAlpha(1);
                _ended.End();
            });
        }
        engine::Pointers::HandOver(event, _manager->GetObject());
        return true;
    }

private:
    void Created() override
    {
        _data = GetObject().Get<IDragObjectDataProvider>();
        if (!_data)
            throw engine::Error("no IDragObjectDataProvider found on gameObject with DragObject component");
    }

    engine::Routine Hold(int pointer)
    {
        co_await engine::Seconds(kHoldSeconds);
        if (engine::PointerEvent* const event = engine::Pointers::Current().FindDown(pointer))
            Lift(*event);
    }

    engine::Handle<IDragObjectDataProvider> _data;
    core::EnsuredService<DragDropManager> _manager;
    engine::RoutineHandle _holding;
    engine::Subscription _ended;
};

const engine::Table DragObject::kTable = engine::Describe<DragObject, engine::Component>("DragObject");

// The same for the rows of a list. Only a gesture that passes both thresholds lifts the row; until then it
// moves the list. The thresholds that it has by itself suit a list that runs sideways.
class SwipeListDragObject final : public DragObject {
public:
    void OnPointerDown(engine::PointerEvent&) override { }
    void OnBeginDrag(engine::PointerEvent& event) override { engine::Pointers::HandOver(event, GetObject()); }

    void OnDrag(engine::PointerEvent& event) override
    {
        engine::ScrollView* const list = GetObject().GetAbove<engine::ScrollView>();
        const glm::vec2 way = glm::abs(event.Position - event.PressPosition);
        const glm::vec2 thresholds(_thresholdX, _thresholdY);
        const int along = list && list->IsSideways ? 0 : 1;
        const bool isSwipe = list && way[along] > kSwipe && way[along] > 2 * way[1 - along];
        if (!isSwipe && way.x > thresholds.x && way.y > thresholds.y && Lift(event)) {
            OnEndDrag(event);
            event.Dragged->Get<engine::IDrag>()->OnDrag(event);
        } else if (list) {
            if (isSwipe)
                event.Dragged = &list->GetObject();
            list->OnDrag(event);
        }
    }

    void OnEndDrag(engine::PointerEvent& event) override
    {
        if (engine::ScrollView* const list = GetObject().GetAbove<engine::ScrollView>())
            list->OnEndDrag(event);
    }

    static const engine::Table kTable;

private:
    int _thresholdX = -1, _thresholdY = 24; // pixels
};

const engine::Table SwipeListDragObject::kTable = engine::Describe<SwipeListDragObject, DragObject>(
    "SwipeListDragObject",
    {{"ThresholdX", &SwipeListDragObject::_thresholdX}, {"ThresholdY", &SwipeListDragObject::_thresholdY}});

}
}
