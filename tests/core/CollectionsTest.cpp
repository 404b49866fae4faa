/*
 * Checks the small collection helpers: picking the cheapest element, a list whose index wraps
 * around, and names mapped to the bits of an int.
 */
#include "core/Collections.h"

#include "core/Flags.h"

#include <gtest/gtest.h>

#include <cmath>

namespace core {
namespace {

NAMED_ENUM(Sides, None = 0, C = 4, A = 1, B = 2, AB = 3, Far = 16)

using Names = std::vector<std::string>;

}

TEST(Best, TakesTheEarliestOfTheCheapest)
{
    const std::vector<float> costs{3, 1, 1, 2, NAN, INFINITY};
    int asked = 0;
    // Counts its calls, to show that each candidate is priced once.
    const auto cost = [&](size_t index) { return ++asked, costs[index]; };
    EXPECT_EQ(Best(std::vector<size_t>{0, 1, 2, 3}, cost), 1u);
    EXPECT_EQ(asked, 4);
    // Elements 2 and 1 both cost 1, and 2 comes first in the list. The NAN in front must not win
    // or block the others.
    EXPECT_EQ(BestOrDefault(std::vector<size_t>{4, 0, 2, 1}, cost, 9), 2u);
    EXPECT_EQ(BestOrDefault(std::vector<size_t>{4, 5}, cost, 9), 9u);
    EXPECT_THROW(Best(std::vector<size_t>(), cost), engine::ArgumentError);
}

TEST(RingList, BeginsAnewBehindItsEnd)
{
    std::vector<int> list{0, 1, 2, 3, 4};
    RingList ring(list);
    // The ring works on the caller's list: 7 % 5 writes index 2, then 5 % 5 inserts at the front,
    // and with six elements 11 % 6 removes the last.
    ring[7] = 9;
    ring.Insert(5, 8);
    ring.RemoveAt(11);
    EXPECT_TRUE(ring.Remove(8));
    EXPECT_FALSE(ring.Remove(8));
    EXPECT_EQ(list, (std::vector{0, 1, 9, 3}));
    EXPECT_THROW(ring[-1], engine::ArgumentError);
    list.clear();
    EXPECT_THROW(ring.Insert(0, 1), engine::ArgumentError);
}

TEST(BitField, HandsOutThirtyTwoBitsInOrder)
{
    // The repeated "a" takes no new bit, so the unknown "d" gets bit 3 and "d" with "b" makes 8 +
    // 2.
    BitField field{"a", "b", "c", "a"};
    EXPECT_EQ(field.GetBits({"d", "b"}), 10);
    EXPECT_EQ(field.GetNames(5), (Names{"a", "c"}));
    EXPECT_EQ(field.GetAllBits(), 15);
    for (int bit = 4; bit < 32; ++bit)
        field.GetBits(std::to_string(bit));
    EXPECT_THROW(field.GetBits("32"), engine::ArgumentError);
    EXPECT_EQ(field.GetBits("31"), INT32_MIN);
    EXPECT_EQ(field.GetAllBits(), -1);

    // Only single bits are named, so None and AB drop out. Far is missing too, as no name stands
    // for 8 before it.
    EXPECT_EQ(BitField(EnumInfoOf(Sides())).GetNames(-1), (Names{"A", "B", "C"}));
}

}
