/*
 * Fills a scene with lists of numbered entries: a long list, one of changing length, a paged one,
 * and two shelves that swap cards. ListsSample hands each list a run of numbers, and SampleEntry
 * turns a number into an icon, a name, a drag payload and a tooltip. The shelves keep their
 * numbers as state and redraw both lists when a card moves, whether it was dropped or chosen.
 * Cards and shelves meet through the name "Swap", which has to be the same in the call and in the
 * shelf's table.
 */
#include "core/Initializer.h"
#include "devtools/samples/Sample.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "ui/drag/DropHandler.h"
#include "ui/lists/PagedListProvider.h"
#include "ui/lists/SwipeList.h"
#include "ui/widgets/AmountPager.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

namespace devtools {
namespace {

// Counts up from first: Numbers(1, 5) gives 1 to 5, and a count of 0 gives an empty list. The
// count must not be negative, since the cast would turn it into a huge size.
std::vector<int> Numbers(int first, int count)
{
    std::vector<int> numbers(static_cast<size_t>(count));
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}

// A row or a card that stands for a number. It can be dragged and explains itself.
class SampleEntry final : public engine::Component,
                          public ui::IDragObjectDataProvider,
                          public feedback::ITextToolTipProvider {
public:
    void Show(int number)
    {
        constexpr const char* kIcons[] = {
            "icon_boots", "icon_gloves", "icon_whistle", "icon_ball", "icon_scarf"};
        constexpr const char* kNames[] = {"Boots", "Torwarthandschuhe", "Whistle", "Ball", "Fanschal"};
        _number = number;
        // The remainder picks one of five, so both arrays must keep that length. For 7 it is 2,
        // which gives the whistle and the text "Whistle 7", or "No. 7" without names.
        _icon->SetSprite(engine::Sprite::Load(kIcons[number % 5]));
        _name->SetText(fmt::format("{} {}", _isNamed ? kNames[number % 5] : "No.", number));
    }

    void Choose() { GetObject().SendUpwards("Swap", _number); }

    // The payload has to stay an int, because the shelf is a DropHandler<int>.
    std::any DragSource() const override { return _number; }
    engine::Ref<engine::Sprite> Sprite() const override { return _icon->Sprite(); }
    std::string ToolTipTitle() const override { return _name->Text(); }
    std::string ToolTipText() const override
    {
        return _number % 2 ? "Belongs to the club's equipment."
                           : "Gehört zur Ausrüstung der ersten Mannschaft.";
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Label> _name;
    bool _isNamed = false;
    int _number = 0;
};

const engine::Table SampleEntry::kTable = engine::Describe<SampleEntry, engine::Component>("SampleEntry",
    {{"Icon", &SampleEntry::_icon}, {"Name", &SampleEntry::_name}, {"IsNamed", &SampleEntry::_isNamed}},
    {{"Choose", &SampleEntry::Choose}});

// One of two lists that take each other's cards.
class SampleShelf final : public ui::DropHandler<int> {
public:
    // A chosen card sits on this shelf, so the other one takes it by the same path as a drop,
    // without asking MayDrop.
    void Swap(int number) { _other->InternalDrop(number); }

    static const engine::Table kTable;

private:
    void Started() override { Show(); }
    // Refuses a number that already lies here, such as a card dropped back on its own shelf;
    // otherwise it would be listed twice.
    bool MayDrop(const int& number) const override { return std::ranges::count(_numbers, number) == 0; }

    void InternalDrop(const int& number) override
    {
        // The number leaves the other shelf before it is added here, so it is never on both. With
        // 1, 2 there and 3 here, dropping 1 leaves 2 there and 3, 1 here.
        std::erase(_other->_numbers, number);
        _other->Show();
        _numbers.push_back(number);
        Show();
        // The new number was appended, so the last item is the one to bring into view.
        _list->JumpToItem(_list->Count() - 1);
    }

    void Show()
    {
        _list->Show<SampleEntry>(
            _numbers, [](auto& card, int number) { card.Show(number); }, ui::ListPlace::Keep);
    }

    engine::Handle<ui::SwipeListConfig> _list;
    // The two shelves must name each other, as each removes the moved number from its _other.
    engine::Handle<SampleShelf> _other;
    std::vector<int> _numbers;
};

const engine::Table SampleShelf::kTable = engine::Describe<SampleShelf, ui::BaseDropHandler>("SampleShelf",
    {{"List", &SampleShelf::_list}, {"Other", &SampleShelf::_other}, {"Numbers", &SampleShelf::_numbers}},
    {{"Swap", &SampleShelf::Swap}});

// Fills the scene that shows every kind of list: ./play --scene scenes/lists
class ListsSample final : public Sample {
public:
    void ShowCards(int count)
    {
        _cards->Show<SampleEntry>(Numbers(1, count), &ListsSample::Fill, ui::ListPlace::Keep);
    }

    static const engine::Table kTable;

private:
    static void Fill(SampleEntry& entry, int number) { entry.Show(number); }

    void Started() override
    {
        core::EnsuredService<core::IMessageBus>()->Publish(core::AllInitializedMessage{this});
        _lifting = core::EnsuredService<core::IMessageBus>()->Subscribe<ui::BeginDragMessage>(
            [](auto&) { core::EnsuredService<ui::DragDropManager>()->Cursor()->OnBounceCursor(); });
        _rows->Show<SampleEntry>(Numbers(1, 1000), &ListsSample::Fill);
        _amount->Init(0, 99, 14);
        // The provider needs the bound list, so it is made here and not with the component. Its
        // delegate is set before the data that it has to draw.
        _pages.emplace(_steps);
        _pages->UpdateDelegate = &ListsSample::Fill;
        _pages->UpdateData(Numbers(1, 5));
    }

    engine::Handle<ui::SwipeListConfig> _rows, _cards;
    engine::Handle<ui::AmountPager> _amount;
    engine::Handle<ui::PagedListConfig> _steps;
    std::optional<ui::PagedListProvider<int, SampleEntry>> _pages;
    engine::Subscription _lifting;
};

const engine::Table ListsSample::kTable = engine::Describe<ListsSample, Sample>("ListsSample",
    {
        {"Rows", &ListsSample::_rows},
        {"Cards", &ListsSample::_cards},
        {"Amount", &ListsSample::_amount},
        {"Steps", &ListsSample::_steps},
    },
    {{"ShowCards", &ListsSample::ShowCards}});

}
}
