#pragma once

#include "engine/movement/Tween.h"
#include "ui/lists/ListProvider.h"
#include "ui/lists/Pagers.h"

#include <functional>
#include <memory>
#include <vector>

namespace ui {

// A fixed number of slots that show one page at a time and slide out and in again when it is turned. The
// slots may be of any size and in any layout. A list that follows the finger is a `SwipeListConfig`.
class PagedListConfig final : public engine::Component {
public:
    int ItemsPerPage = 1;
    engine::Handle<engine::Object> Prefab; // the inactive template of a slot
    engine::Handle<engine::Object> LayoutGroup; // the parent of the slots, which slides
    engine::Handle<PagerViewModel> Pager; // optional
    engine::Handle<SwipebarViewModel> Swipebar; // optional; it replaces the pager while fingers are used
    float TweenInDuration = 0.1f, TweenOutDuration = 0.1f;
    engine::Ease TweenType = engine::Ease::SineOut; // None turns the page without a slide.

    static const engine::Table kTable;
};

// The part of `PagedListProvider` that does not depend on the kind of data. The screen owns it.
class BasePagedListProvider : public engine::Living, public IPagedListProvider {
public:
    explicit BasePagedListProvider(const engine::Handle<PagedListConfig>& config);
    ~BasePagedListProvider() override { _slide.Cancel(); }

    void NextPage() override { Turn(1); }
    void PreviousPage() override { Turn(-1); }
    void JumpToPage(int pageIndex) override;
    int PageCount() { return Data().PageCount(); }
    bool HasNextPage() { return Data().HasNextPage(); }
    bool HasPreviousPage() { return Data().HasPreviousPage(); }

protected:
    virtual void FillSlots() = 0;

    void FinishSlide();
    void Bind(int page); // Shows that page of a new list.

    engine::Handle<PagedListConfig> _config;
    std::vector<engine::Handle<engine::Object>> _slots;

private:
    void Turn(int step);
    engine::Tween Slide(float from, float to, float seconds);
    void Refresh();

    engine::Tween _slide;
};

enum class PageChoice { First, Keep };

// Shows data of the kind `Type` in the slots of a `PagedListConfig`, each of which has a `Comp`.
template <class Type, class Comp>
class PagedListProvider final : public BasePagedListProvider {
public:
    using BasePagedListProvider::BasePagedListProvider;

    std::function<void(Comp& slot, const Type& data)> UpdateDelegate;
    std::function<void(Comp& slot)> ResetDelegate; // Without it, an empty slot is hidden.

    void UpdateData(std::vector<Type> data, PageChoice choice = PageChoice::First)
    {
        FinishSlide();
        const int page = choice == PageChoice::Keep ? _pagedList->SelectedPageIndex() : 0;
        _pagedList = std::make_unique<core::PagedList<Type>>(_config->ItemsPerPage, std::move(data));
        Bind(page);
    }

    core::IPagedList& Data() override { return *_pagedList; }
    std::vector<Comp*> GetComponents() const { return RowsOf<Comp>(_slots); }

private:
    void FillSlots() override
    {
        const std::vector<Type> page = _pagedList->Subset();
        for (size_t i = 0; i < _slots.size(); ++i) {
            if (i < page.size() && UpdateDelegate)
                UpdateDelegate(RowOf<Comp>(*_slots[i]), page[i]);
            else if (i >= page.size() && ResetDelegate)
                ResetDelegate(RowOf<Comp>(*_slots[i]));
            if (!ResetDelegate)
                _slots[i]->SetActive(i < page.size());
        }
    }

    std::unique_ptr<core::PagedList<Type>> _pagedList = std::make_unique<core::PagedList<Type>>();
};

}
