#include "ui/drag/DropHandler.h"

#include "ui/ViewModelBehavior.h"
#include "ui/drag/DragDropInputMode.h"

#include <algorithm>
#include <vector>

namespace ui {

const engine::Table BaseDropHandler::kTable =
    engine::Describe<BaseDropHandler, engine::Component>("DropHandler",
        {
            {"Action", &BaseDropHandler::_action},
            {"HideImageOnDrag", &BaseDropHandler::_hideImageOnDrag},
            {"DragDropHighlighting", &BaseDropHandler::_dragDropHighlighting},
            {"DragStartedHighlighting", &BaseDropHandler::_dragStartedHighlighting},
        });

void BaseDropHandler::Created()
{
    ShowHover(false);
    ShowDrag(false);
}

void BaseDropHandler::ShowHover(bool isHovered)
{
    if (_dragDropHighlighting)
        _dragDropHighlighting->SetActive(isHovered);
    if (_hideImageOnDrag)
        _hideImageOnDrag->SetEnabled(!isHovered);
}

void BaseDropHandler::ShowDrag(bool isWanted)
{
    if (_dragStartedHighlighting)
        _dragStartedHighlighting->SetActive(isWanted);
}

namespace {

// Makes its object a target for drags, on behalf of the drop handlers beside it.
class DropManager final : public ViewModelBehavior, public IUIDropHandler {
public:
    bool MayDrop(engine::PointerEvent&) override { return Taker() != nullptr; }

    bool OnDrop(engine::PointerEvent&) override
    {
        BaseDropHandler* const taker = Taker();
        if (taker)
            taker->Drop();
        return taker != nullptr;
    }

    void OnDragOver(engine::PointerEvent&) override
    {
        if (BaseDropHandler* const taker = Taker())
            taker->ShowHover(true);
    }

    void OnDragOut(engine::PointerEvent&) override
    {
        for (BaseDropHandler* const handler : Handlers())
            handler->ShowHover(false);
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<BeginDragMessage>([this](auto&) { ShowDrag(); });
        On<EndDragMessage>([this](auto&) { ShowDrag(); });
        ShowDrag();
    }

    void ShowDrag()
    {
        for (BaseDropHandler* const handler : Handlers())
            handler->ShowDrag(handler->CheckDrop());
    }

    std::vector<BaseDropHandler*> Handlers() const
    {
        std::vector<BaseDropHandler*> handlers;
        for (const auto& component : GetObject().Components()) {
            if (auto* const handler = dynamic_cast<BaseDropHandler*>(component.get()))
                handlers.push_back(handler);
        }
        return handlers;
    }

    BaseDropHandler* Taker() const
    {
        const std::vector<BaseDropHandler*> handlers = Handlers();
        const auto first = std::ranges::find_if(handlers, &BaseDropHandler::CheckDrop);
        return first == handlers.end() ? nullptr : *first;
    }
};

const engine::Table DropManager::kTable = engine::Describe<DropManager, ViewModelBehavior>("DropManager");

}
}
