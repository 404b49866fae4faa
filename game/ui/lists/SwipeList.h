#pragma once

#include "engine/canvas/RowList.h"
#include "ui/ViewModelBehavior.h"
#include "ui/lists/ListProvider.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace ui {

// Holds all lists still while something is dragged out of one, and lets them go again.
struct ChangeSwipeEnabledStateMessage : core::MessageBase {
    bool SwipeEnabled;
};

// Does the same for a screen that needs it.
struct SwipeControlMessage : core::MessageBase {
    std::string Type; // "block" or "release"
};

// Says where a list stands after it has got new data.
enum class ListPlace { Start, Keep };

// A list of any length that the player moves by wheel, drag, keys and pager. Only the rows in sight exist,
// and they are used again for other items, so `fill` must set everything that a row shows. The styles List,
// SideList and PagedList bring one.
//     Goods < styles/List
//         Window
//             Content
//                 Row < styles/ProductCard
class SwipeListConfig final : public ViewModelBehavior {
public:
    // `Row` is a component of the rows, or engine::Object. The list keeps a copy of the items and of `fill`,
    // which may take the index as a third parameter and may capture the screen that the list belongs to.
    //     _goods->Show<ProductCard>(products, [](auto& row, auto& product) { row.Show(product); });
    template <class Row, class Item, class Fill>
    void Show(std::vector<Item> items, Fill fill, ListPlace place = ListPlace::Start)
    {
        const auto kept = std::make_shared<const std::vector<Item>>(std::move(items));
        ShowRows(static_cast<int>(kept->size()), place, [kept, fill](engine::Object& row, int index) {
            FillRow(fill, RowOf<Row>(row), (*kept)[static_cast<size_t>(index)], index);
        });
    }

    void Refresh() { _rows->Refresh(); } // Fills the rows again, after the items have changed in place.
    int Count() const { return _rows->Count(); }

    // Returns the rows that exist now. There are none before the list has been laid out.
    template <class Row>
    std::vector<Row*> Rows() const
    {
        return RowsOf<Row>(_rows->Rows());
    }

    void JumpToItem(int index); // Brings that item into sight. An index outside the list is ignored.
    void JumpToPage(int index);
    void NextPage() { JumpToPage(CurrentPageIndex() + 1); }
    void PreviousPage() { JumpToPage(CurrentPageIndex() - 1); }
    int CurrentPageIndex() const { return _rows->View->Page(); }
    int PageCount() const { return Count() > 0 ? _rows->View->PageCount() : 0; }

    engine::Event<> OnSubsetChanged; // The page, or the number of pages, is another.

    static const engine::Table kTable;

private:
    void Init() override;
    void ShowRows(int count, ListPlace place, std::function<void(engine::Object&, int)> fill);
    void LookAtPages();

    engine::Handle<engine::RowList> _rows;
    engine::Handle<engine::Object> _empty; // It is shown while there are no items, if the prefab names it.
    int _page = -1, _pageCount = -1; // as they were told last
};

}
