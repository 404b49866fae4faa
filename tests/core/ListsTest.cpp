/*
 * Checks paging through a list, a value that tells its listeners of assignments, and a few free
 * helpers. The paging tests keep two things apart: reading a page by index, and selecting one,
 * which moves the current page and informs the subscribers.
 */
#include "core/Collections.h"
#include "core/Observable.h"
#include "core/PagedList.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace core {

TEST(PagedList, SelectingStopsAtTheEndsWhereReadingGoesOn)
{
    // With 12 items in pages of 5 there are three pages. An endless list reads index 5 as 5 mod 3,
    // page 2, but selecting 5 only steps over the end to page 0. Without endless, reading past the
    // end gives nothing, while reading before the start gives page 0.
    const struct {
        bool endless;
        int index, selected;
        std::vector<int> read; // page 2 of 3 has 11 and 12
    } cases[] = {
        {false, 7, 2, {}},
        {false, -1, 0, {1, 2, 3, 4, 5}},
        {true, 5, 0, {11, 12}},
        {true, -2, 2, {6, 7, 8, 9, 10}},
        {true, -4, 2, {11, 12}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.index);
        PagedList<int> list(5, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12});
        list.isEndlessList = c.endless;
        EXPECT_EQ(list.GetPageSubset(c.index), c.read);
        list.SelectPage(c.index);
        EXPECT_EQ(list.SelectedPageIndex(), c.selected);
    }
}

TEST(PagedList, TellsOfEachChangeOfThePage)
{
    PagedList<int> list(0, {1, 2});
    // A page size of 0 is raised to 1.
    EXPECT_EQ(list.ItemsPerPage(), 1);
    EXPECT_EQ(list.PageItemCount(), 0);
    std::string heard;
    const auto changed = list.OnChanged.Subscribe([&] { heard += "c"; });
    const auto page =
        list.OnSubsetChanged.Subscribe([&] { heard += "p" + std::to_string(list.PageItemCount()); });
    // Neither a step before the first page nor a failed removal may be announced.
    list.PreviousPage();
    EXPECT_FALSE(list.Remove(7));
    EXPECT_EQ(heard, "");
    list.NextPage();
    list.Add(3);
    // The step to page 1 gives "p1". Add gives "p1c", as the page is announced before the list.
    EXPECT_EQ(heard, "p1p1c");
    list.RemoveRange(0, 2); // the selected page is past the end now
    EXPECT_EQ(heard, "p1p1cp0c");
    EXPECT_TRUE(list.Subset().empty());
    EXPECT_THROW(list.RemoveAt(1), engine::OutOfRange);
}

TEST(Observable, IgnoresWhatItsListenersAssign)
{
    Observable<int> value(1);
    int told = 0;
    const auto token = value.ValueChanged.Subscribe([&] {
        ++told;
        // Assigning from inside the listener must neither stick nor call it again.
        value = 7;
    });
    value = 2;
    // Assigning an equal value is still announced, hence two calls.
    value = 2;
    EXPECT_EQ(value, 2);
    EXPECT_EQ(told, 2);

    IObservable& any = value;
    any.SetValue(3);
    EXPECT_THROW(any.SetValue("4"), engine::InvalidCast);
    EXPECT_EQ(std::any_cast<int>(any.GetValue()), 3);
    // An empty any resets the value to the default of its type.
    any.SetValue({});
    EXPECT_EQ(value, 0);
}

TEST(Collections, Helpers)
{
    const std::vector<int> all = {1, 2, 3, 4, 5};
    std::vector<int> drawn = GetRandomDistinctElements(all, 5);
    std::ranges::sort(drawn);
    EXPECT_EQ(drawn, all);
    EXPECT_THROW(GetRandomDistinctElements(all, 6), engine::ArgumentError);
    // The key is the last digit: 21 and 41 share the smallest, 1, and both are kept in order.
    EXPECT_EQ(
        ElemenentsWithMin(std::vector{13, 21, 32, 41}, [](int x) { return x % 10; }), (std::vector{21, 41}));
    EXPECT_EQ(PositiveModulo(-1, 5), 4);
}

}
