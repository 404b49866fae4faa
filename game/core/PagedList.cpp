#include "core/PagedList.h"

#include "core/Collections.h"

namespace core {

void IPagedList::SetItemsPerPage(int count)
{
    count = std::max(1, count);
    if (std::exchange(_itemsPerPage, count) != count)
        Rebuild();
}

int IPagedList::PageCount() const
{
    return ItemCount() / _itemsPerPage + (ItemCount() % _itemsPerPage ? 1 : 0);
}

void IPagedList::SelectPage(int index)
{
    const int last = std::max(0, PageCount() - 1);
    if (isEndlessList)
        index = index < 0 ? last : index > last ? 0 : index;
    else
        index = std::clamp(index, 0, last);
    if (std::exchange(_selectedPageIndex, index) != index)
        Rebuild();
}

void IPagedList::Rebuild()
{
    const auto [first, last] = BoundsOf(_selectedPageIndex);
    _pageItemCount = last - first;
    OnSubsetChanged();
}

std::pair<int, int> IPagedList::BoundsOf(int page) const
{
    const int64_t first = int64_t{page} * _itemsPerPage;
    const int64_t count = ItemCount();
    return {
        static_cast<int>(std::min(first, count)), static_cast<int>(std::min(first + _itemsPerPage, count))};
}

int IPagedList::PageToRead(int index) const
{
    return isEndlessList && PageCount() > 0 ? PositiveModulo(index, PageCount()) : std::max(0, index);
}

}
