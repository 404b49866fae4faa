#pragma once

#include "ui/drag/DragDropManager.h"

#include <string>

namespace ui {

// A place on a screen that takes one kind of dragged item. A `DropManager` on the same object gives each item
// to the first of these that wants it.
//     Bin + Image + DropManager + DropPlayerHandler Action=Sell DragDropHighlighting=Mark
class BaseDropHandler : public engine::Component {
public:
    virtual bool CheckDrop() const = 0; // Returns whether it wants the item that is being dragged.
    virtual void Drop() = 0;

    void ShowHover(bool isHovered);
    void ShowDrag(bool isWanted);

    static const engine::Table kTable;

protected:
    std::string _action; // This operation of the components here and above is called with the item.

private:
    void Created() override;

    // All three are optional.
    engine::Handle<engine::Image> _hideImageOnDrag; // It is hidden while a fitting item is above it.
    engine::Handle<engine::Object> _dragDropHighlighting; // It is shown meanwhile.
    engine::Handle<engine::Object>
        _dragStartedHighlighting; // It is shown while such an item is dragged at all.
};

// Takes items that are exactly a T. A derived class names `BaseDropHandler` as the base in its table.
template <class T>
class DropHandler : public BaseDropHandler {
public:
    bool CheckDrop() const final
    {
        const T* const item = DragDropManager::Dragged<T>();
        return item && MayDrop(*item);
    }
    void Drop() final { InternalDrop(T(*DragDropManager::Dragged<T>())); }

protected:
    virtual bool MayDrop(const T&) const { return true; }
    virtual void InternalDrop(const T& item)
    {
        if (!_action.empty())
            GetObject().SendUpwards(_action, item);
    }
};

}
