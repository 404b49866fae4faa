#pragma once

#include "core/PagedList.h"
#include "engine/canvas/Events.h"
#include "engine/canvas/Label.h"

#include <string>

namespace ui {

// Returns "2/5" for the page with the index 1 of five, and "0/0" when there is none.
std::string PageText(int page, int count);

// Shows each arrow only while there is a page in its direction. An arrow that goes hands the keys to the
// other.
void ShowArrows(const engine::Handle<engine::Object>& previous, const engine::Handle<engine::Object>& next,
    int page, int count);

// What pagers and swipe bars turn.
class IPagedListProvider {
public:
    virtual ~IPagedListProvider() = default;
    virtual void NextPage() = 0;
    virtual void PreviousPage() = 0;
    virtual void JumpToPage(int pageIndex) = 0;
    virtual core::IPagedList& Data() = 0;
};

// The text and the two arrows of a `PagedListConfig`.
class PagerViewModel final : public engine::Component {
public:
    void UpdateData(const engine::Handle<IPagedListProvider>& provider);
    void OnNextPage();
    void OnPreviousPage();
    const std::string& PageLabel() const { return _pageLabel; }
    bool NextPageEnabled() const { return _dataProvider && _dataProvider->Data().HasNextPage(); }
    bool PreviousPageEnabled() const { return _dataProvider && _dataProvider->Data().HasPreviousPage(); }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _label;
    engine::Handle<engine::Object> _prevPage, _nextPage;
    engine::Handle<IPagedListProvider> _dataProvider;
    std::string _pageLabel;
};

// Takes the pager's place for fingers: a swipe across it turns the page.
class SwipebarViewModel final : public engine::Component, public engine::IDrag {
public:
    void UpdateData(const engine::Handle<IPagedListProvider>& provider);
    void OnDrag(engine::PointerEvent&) override { }
    void OnEndDrag(engine::PointerEvent& event) override;

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _swipeIcon;
    engine::Handle<engine::Label> _label;
    engine::Handle<IPagedListProvider> _dataProvider;
};

// The dot of one page. A click on it asks the pager above it, by "JumpToPage", to go there.
class PagerIconViewModel final : public engine::Component {
public:
    void Show(int index, int currentPage);
    int Index() const { return _index; }
    void JumpToPage();

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _paagerIconActive, _pagerIconInActive;
    int _index = 0;
};

}
