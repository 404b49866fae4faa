#include "ui/lists/Pagers.h"

#include "engine/canvas/Pointers.h"

#include <fmt/format.h>

namespace ui {
namespace {

constexpr float kLeastSwipe = 30; // pixels

}

std::string PageText(int page, int count)
{
    return count < 1 ? "0/0" : fmt::format("{}/{}", page + 1, count);
}

void ShowArrows(const engine::Handle<engine::Object>& previous, const engine::Handle<engine::Object>& next,
    int page, int count)
{
    engine::Pointers* const pointers = engine::Pointers::Find();
    const engine::Handle<engine::Object> selected = pointers ? pointers->Selected() : nullptr;
    if (previous)
        previous->SetActive(page > 0);
    if (next)
        next->SetActive(page + 1 < count);
    if (!selected || selected->IsActive() || (selected != previous && selected != next))
        return;
    if (const auto other = selected == next ? previous : next; other && other->IsActive())
        pointers->Select(other.Get());
}

const engine::Table PagerViewModel::kTable =
    engine::Describe<PagerViewModel, engine::Component>("PagerViewModel",
        {
            {"Label", &PagerViewModel::_label},
            {"PrevPage", &PagerViewModel::_prevPage},
            {"NextPage", &PagerViewModel::_nextPage},
        },
        {{"OnNextPage", &PagerViewModel::OnNextPage}, {"OnPreviousPage", &PagerViewModel::OnPreviousPage}});

void PagerViewModel::UpdateData(const engine::Handle<IPagedListProvider>& provider)
{
    _dataProvider = provider;
    const core::IPagedList& data = provider->Data();
    if (_label) {
        _pageLabel = PageText(data.SelectedPageIndex(), data.PageCount());
        _label->SetText(_pageLabel);
    }
    ShowArrows(_prevPage, _nextPage, data.SelectedPageIndex(), data.PageCount());
}

void PagerViewModel::OnNextPage()
{
    if (NextPageEnabled())
        _dataProvider->NextPage();
}

void PagerViewModel::OnPreviousPage()
{
    if (PreviousPageEnabled())
        _dataProvider->PreviousPage();
}

const engine::Table SwipebarViewModel::kTable =
    engine::Describe<SwipebarViewModel, engine::Component>("SwipebarViewModel",
        {{"SwipeIcon", &SwipebarViewModel::_swipeIcon}, {"Label", &SwipebarViewModel::_label}});

void SwipebarViewModel::UpdateData(const engine::Handle<IPagedListProvider>& provider)
{
    _dataProvider = provider;
    const core::IPagedList& data = provider->Data();
    _swipeIcon->SetActive(data.PageCount() > 1);
    _label->SetText(PageText(data.SelectedPageIndex(), data.PageCount()));
}

void SwipebarViewModel::OnEndDrag(engine::PointerEvent& event)
{
    const float leftwards = event.PressPosition.x - event.Position.x;
    if (_dataProvider && leftwards > kLeastSwipe)
        _dataProvider->NextPage();
    else if (_dataProvider && leftwards < -kLeastSwipe)
        _dataProvider->PreviousPage();
}

const engine::Table PagerIconViewModel::kTable =
    engine::Describe<PagerIconViewModel, engine::Component>("PagerIconViewModel",
        {
            {"PaagerIconActive", &PagerIconViewModel::_paagerIconActive},
            {"PagerIconInActive", &PagerIconViewModel::_pagerIconInActive},
        },
        {{"JumpToPage", &PagerIconViewModel::JumpToPage}});

void PagerIconViewModel::Show(int index, int currentPage)
{
    _index = index;
    _paagerIconActive->SetActive(index == currentPage);
    _pagerIconInActive->SetActive(index != currentPage);
}

void PagerIconViewModel::JumpToPage()
{
    GetObject().Parent()->SendUpwards("JumpToPage", engine::Handle<PagerIconViewModel>(this));
}

namespace {

// Repeats a pager elsewhere on the screen.
class PagerComponent final : public engine::Component {
public:
    void OnNextPage() { _listProvider->OnNextPage(); }
    void OnPreviousPage() { _listProvider->OnPreviousPage(); }

    static const engine::Table kTable;

private:
    void Update(float) override { _label->SetText(_listProvider->PageLabel()); }

    engine::Handle<engine::Label> _label;
    engine::Handle<PagerViewModel> _listProvider;
};

const engine::Table PagerComponent::kTable = engine::Describe<PagerComponent, engine::Component>(
    "PagerComponent", {{"Label", &PagerComponent::_label}, {"ListProvider", &PagerComponent::_listProvider}},
    {{"OnNextPage", &PagerComponent::OnNextPage}, {"OnPreviousPage", &PagerComponent::OnPreviousPage}});

}
}
