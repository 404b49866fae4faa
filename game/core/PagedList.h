#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Event.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

namespace core {

// A list that tells when it has changed.
template <class T>
class OberservableList {
public:
    OberservableList() = default;
    virtual ~OberservableList() = default;
    OberservableList(const OberservableList&) = delete;
    OberservableList& operator=(const OberservableList&) = delete;

    engine::Event<> OnChanged;

    int Count() const { return static_cast<int>(_list.size()); }
    const T& operator[](int index) const { return _list.at(static_cast<size_t>(index)); }
    auto begin() const { return _list.begin(); }
    auto end() const { return _list.end(); }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    int IndexOf(const T& item) const // -1 when it is not there
    {
        const auto found = std::ranges::find(_list, item);
        return found == _list.end() ? -1 : static_cast<int>(found - _list.begin());
    }

    void Add(T item) { Insert(Count(), std::move(item)); }
    void AddRange(const std::vector<T>& items) { InsertRange(Count(), items); }
    void Insert(int index, T item)
    {
        _list.insert(At(index), std::move(item));
        Changed();
    }
    void InsertRange(int index, const std::vector<T>& items)
    {
        _list.insert(At(index), items.begin(), items.end());
        Changed();
    }
    void RemoveAt(int index) { RemoveRange(index, 1); }
    void RemoveRange(int index, int count)
    {
        _list.erase(At(index), At(index + count));
        Changed();
    }
    bool Remove(const T& item)
    {
        const int index = IndexOf(item);
        if (index >= 0)
            RemoveAt(index);
        return index >= 0;
    }
    template <class Predicate>
    int RemoveAll(Predicate predicate)
    {
        const auto count = static_cast<int>(std::erase_if(_list, predicate));
        if (count > 0)
            Changed();
        return count;
    }

protected:
    explicit OberservableList(std::vector<T> items)
        : _list(std::move(items))
    {
    }

    virtual void Changed() { OnChanged(); }

private:
    auto At(int index)
    {
        if (index < 0 || index > Count())
            throw engine::OutOfRange("the list has no such place");
        return _list.begin() + index;
    }

    std::vector<T> _list;
};

// The paging of a list, whatever its items are. An endless one goes on from the last page to the first.
class IPagedList {
public:
    virtual ~IPagedList() = default;

    engine::Event<> OnSubsetChanged; // the selected page has other items
    bool isEndlessList = false;

    int ItemsPerPage() const { return _itemsPerPage; }
    void SetItemsPerPage(int count); // at least 1
    int PageCount() const;
    int PageItemCount() const { return _pageItemCount; } // 0 until something changes

    int SelectedPageIndex() const { return _selectedPageIndex; }
    void SelectPage(int index); // the nearest there is
    void NextPage() { SelectPage(_selectedPageIndex + 1); }
    void PreviousPage() { SelectPage(_selectedPageIndex - 1); }
    bool HasNextPage() const { return _selectedPageIndex + 1 < PageCount(); }
    bool HasPreviousPage() const { return _selectedPageIndex > 0; }

protected:
    explicit IPagedList(int itemsPerPage)
        : _itemsPerPage(std::max(1, itemsPerPage))
    {
    }

    virtual int ItemCount() const = 0;
    void Rebuild();
    // First and last place of a page's items; a page past the end has none.
    std::pair<int, int> BoundsOf(int page) const;
    int PageToRead(int index) const;

private:
    int _itemsPerPage;
    int _selectedPageIndex = 0;
    int _pageItemCount = 0;
};

template <class T>
class PagedList final : public OberservableList<T>, public IPagedList {
public:
    explicit PagedList(int itemsPerPage = 5, std::vector<T> items = {})
        : OberservableList<T>(std::move(items))
        , IPagedList(itemsPerPage)
    {
    }

    std::vector<T> Subset() const { return ItemsOf(SelectedPageIndex()); }
    // Of any page: an endless list counts round, another has nothing past its end.
    std::vector<T> GetPageSubset(int index) const { return ItemsOf(PageToRead(index)); }

private:
    int ItemCount() const override { return this->Count(); }

    void Changed() override
    {
        Rebuild();
        OberservableList<T>::Changed();
    }

    std::vector<T> ItemsOf(int page) const
    {
        const auto [first, last] = BoundsOf(page);
        return {this->begin() + first, this->begin() + last};
    }
};

}
