#include "ui/lists/SwipeList.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Label.h"
#include "ui/lists/Pagers.h"

#include <numeric>
#include <utility>

namespace ui {

const engine::Table SwipeListConfig::kTable = engine::Describe<SwipeListConfig, ViewModelBehavior>(
    "SwipeListConfig", {{"Rows", &SwipeListConfig::_rows}, {"Empty", &SwipeListConfig::_empty}},
    {
        {"NextPage", &SwipeListConfig::NextPage},
        {"PreviousPage", &SwipeListConfig::PreviousPage},
    });

void SwipeListConfig::Init()
{
    ViewModelBehavior::Init();
    engine::ScrollView& view = *_rows->View;
    view.IsLocked = false;
    _page = -1;
    AddSubscribtionForCleanup(view.Moved.Subscribe([this] { LookAtPages(); }));
    if (engine::Canvas* const canvas = view.Rect().Canvas())
        AddSubscribtionForCleanup(canvas->LaidOut.Subscribe([this] { LookAtPages(); }));
    if (!_bus.Ensured())
        return; // A picture of a prefab has no game around it.
    On<ChangeSwipeEnabledStateMessage>(
        [this](auto& message) { _rows->View->IsLocked = !message.SwipeEnabled; });
    On<SwipeControlMessage>([this](auto& message) {
        if (message.Type == "block" || message.Type == "release")
            _rows->View->IsLocked = message.Type == "block";
    });
}

void SwipeListConfig::ShowRows(int count, ListPlace place, std::function<void(engine::Object&, int)> fill)
{
    if (_empty)
        _empty->SetActive(count == 0);
    _rows->Show(count, std::move(fill));
    if (place == ListPlace::Start)
        _rows->ScrollTo(0);
    LookAtPages();
}

void SwipeListConfig::JumpToItem(int index)
{
    if (index >= 0 && index < Count())
        _rows->Reveal(index);
    LookAtPages();
}

void SwipeListConfig::JumpToPage(int index)
{
    _rows->View->TurnTo(index);
    LookAtPages();
}

void SwipeListConfig::LookAtPages()
{
    const int page = CurrentPageIndex(), count = PageCount();
    if (page == _page && count == _pageCount)
        return;
    _page = page;
    _pageCount = count;
    OnSubsetChanged();
}

namespace {

// Base of what shows the pages of a list. Its object stays active, to hear of them; `Shown` is what it hides
// while there is only one page.
class SwipeListFollower : public engine::Component {
public:
    static const engine::Table kTable;

protected:
    virtual void Show(int page, int count) = 0;

    engine::Handle<SwipeListConfig> _list;

private:
    void Created() override
    {
        _changed = _list->OnSubsetChanged.Subscribe([this] {
            _shown->SetActive(_list->PageCount() > 1);
            Show(_list->CurrentPageIndex(), _list->PageCount());
        });
    }

    engine::Handle<engine::Object> _shown;
    engine::Subscription _changed;
};

const engine::Table SwipeListFollower::kTable = engine::Describe<SwipeListFollower, engine::Component>(
    "SwipeListFollower", {{"List", &SwipeListFollower::_list}, {"Shown", &SwipeListFollower::_shown}});

// The arrows, the text and the dots of a paged list. Each of them may be left out.
class SwipeListPager final : public SwipeListFollower {
public:
    void NextPage() { _list->NextPage(); }
    void PrevPage() { _list->PreviousPage(); }
    void JumpToPage(const engine::Handle<PagerIconViewModel>& dot) { _list->JumpToPage(dot->Index()); }

    static const engine::Table kTable;

private:
    void Show(int page, int count) override
    {
        ShowArrows(_prevArrow, _nextArrow, page, count);
        const bool hasDots = _dotListConfig && count <= _mostDots;
        if (_pageLabel) {
            _pageLabel->SetText(PageText(page, count));
            _pageLabel->GetObject().SetActive(!hasDots);
        }
        if (!_dotListConfig)
            return;
        std::vector<int> pages(static_cast<size_t>(hasDots ? count : 0));
        std::iota(pages.begin(), pages.end(), 0);
        _dotListConfig->Show<PagerIconViewModel>(
            pages, [page](auto& dot, int index) { dot.Show(index, page); });
    }

    engine::Handle<engine::Object> _prevArrow, _nextArrow;
    engine::Handle<engine::Label> _pageLabel;
    engine::Handle<ListConfig> _dotListConfig;
    int _mostDots = 8; // With more pages the text takes the place of the dots.
};

const engine::Table SwipeListPager::kTable =
    engine::Describe<SwipeListPager, SwipeListFollower>("SwipeListPager",
        {
            {"PrevArrow", &SwipeListPager::_prevArrow},
            {"NextArrow", &SwipeListPager::_nextArrow},
            {"PageLabel", &SwipeListPager::_pageLabel},
            {"DotListConfig", &SwipeListPager::_dotListConfig},
            {"MostDots", &SwipeListPager::_mostDots},
        },
        {
            {"NextPage", &SwipeListPager::NextPage},
            {"PrevPage", &SwipeListPager::PrevPage},
            {"JumpToPage", &SwipeListPager::JumpToPage},
        });

// Shows the page of a paged list on a bar.
class SwipeListScrollBar final : public SwipeListFollower {
public:
    static const engine::Table kTable;

private:
    void Show(int page, int count) override
    {
        const float share = 1 / static_cast<float>(std::max(count, 1));
        _scrollbar->SetSeen(share);
        _scrollbar->SetValue(page == 0 ? 0 : static_cast<float>(page + 1) * share);
    }

    engine::Handle<engine::ScrollBar> _scrollbar;
};

const engine::Table SwipeListScrollBar::kTable = engine::Describe<SwipeListScrollBar, SwipeListFollower>(
    "SwipeListScrollBar", {{"Scrollbar", &SwipeListScrollBar::_scrollbar}});

}
}
