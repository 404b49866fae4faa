#include "geometry/DynamicAABBTree.h"

#include "geometry/RandomGenerator.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <map>
#include <memory>

namespace geometry {
namespace {

using Tree = DynamicAABBTree<int>;
using Pairs = std::vector<std::pair<int, int>>;

template <class Range>
std::vector<int> List(const Range& range)
{
    std::vector<int> list;
    std::ranges::copy(range, std::back_inserter(list));
    return list;
}

template <class Range>
Pairs ListPairs(const Range& range)
{
    Pairs pairs;
    for (const Tree::Pair pair : range)
        pairs.emplace_back(pair.A, pair.B);
    return pairs;
}

template <class T>
std::vector<T> Sorted(std::vector<T> items)
{
    std::sort(items.begin(), items.end());
    return items;
}

// A box on whole numbers, so that edges touch. It carries the flag 1 or 2, and perhaps 4.
struct Box {
    int Left, Top, Right, Bottom;
    int Flags = 0, Id = 0;

    static Box Any(RandomGenerator& random)
    {
        const int left = random.Next(-15, 15);
        const int top = random.Next(-15, 15);
        return {left, top, left + random.Next(7), top + random.Next(7)};
    }
    bool Meets(const Box& other) const
    {
        return !(Right < other.Left || other.Right < Left || Bottom < other.Top || other.Bottom < Top);
    }
    Rectangle2D Rect() const { return Rectangle2D::FromPoints(Point2D{Left, Top}, Point2D{Right, Bottom}); }
};

void ExpectSameAnswers(const Tree& tree, const std::map<int, Box>& boxes, const Box& sought, int flags)
{
    std::vector<int> flagged, met, both;
    Pairs all, masked;
    for (const auto& [name, box] : boxes) {
        const bool hasFlags = (~box.Flags & flags) == 0;
        if (hasFlags)
            flagged.push_back(name);
        if (box.Meets(sought))
            met.push_back(name);
        if (hasFlags && box.Meets(sought))
            both.push_back(name);
        for (const auto& [otherName, other] : boxes) {
            if (name < otherName && box.Meets(other))
                all.emplace_back(name, otherName);
            if ((box.Flags & 1) != 0 && (other.Flags & 2) != 0 && box.Meets(other))
                masked.emplace_back(name, otherName);
        }
    }
    const auto meets = [rect = sought.Rect()](const Rectangle2D& box) { return box.Overlaps(rect); };
    EXPECT_EQ(Sorted(List(tree.Query(flags))), flagged);
    EXPECT_EQ(Sorted(List(tree.Query(meets))), met);
    EXPECT_EQ(Sorted(List(tree.Query(meets, flags))), both);
    EXPECT_EQ(Sorted(ListPairs(tree.EnumerateOverlappingLeafs(1, 2))), masked);
    Pairs found = ListPairs(tree.EnumerateOverlappingLeafs());
    for (auto& [a, b] : found) {
        if (b < a)
            std::swap(a, b);
    }
    EXPECT_EQ(Sorted(found), all);
}

}

TEST(DynamicAABBTree, AnswersAsAPlainListDoesAfterEachChange)
{
    RandomGenerator random(5);
    Tree tree;
    std::map<int, Box> boxes; // by what their leaves carry
    for (int step = 0; step < 2400 && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        const int wanted = std::abs(step % 800 - 400) / 10; // The tree grows and shrinks to nothing in turn.
        Box box = Box::Any(random);
        if (static_cast<int>(boxes.size()) <= random.Next(wanted + 1)) {
            box.Flags = random.PickOne(std::array{1, 2, 5, 6});
            box.Id = tree.Insert(step, box.Rect(), box.Flags);
            boxes[step] = box;
        } else {
            const auto chosen = std::next(boxes.begin(), random.Next(static_cast<int>(boxes.size())));
            Box& old = chosen->second;
            EXPECT_EQ(tree.GetData(old.Id), chosen->first);
            EXPECT_EQ(tree.GetAABB(old.Id), old.Rect());
            if (random.Next(static_cast<int>(boxes.size()) > wanted ? 2 : 8) == 0) {
                tree.Remove(old.Id);
                boxes.erase(chosen);
            } else {
                tree.Move(old.Id, box.Rect());
                old = {box.Left, box.Top, box.Right, box.Bottom, old.Flags, old.Id};
            }
        }
        tree.Validate();
        EXPECT_EQ(tree.ComputeLeafCount(), static_cast<int>(boxes.size()));
        const Box sought = Box::Any(random);
        ExpectSameAnswers(tree, boxes, sought, random.Next(8));
    }
}

TEST(DynamicAABBTree, HasTheShapeAndTheOrdersOfItsRules)
{
    Tree tree;
    EXPECT_EQ(tree.TreeHeight(), -1);
    EXPECT_EQ(tree.ComputeTreeQuality(), 0);
    EXPECT_EQ(tree.Insert(10, {0, 0, 1, 1}), 0);
    EXPECT_EQ(tree.Insert(11, {1, 0, 1, 1}), 1);
    EXPECT_EQ(tree.Root()->ID, 2);
    EXPECT_FLOAT_EQ(tree.ComputeTreeQuality(), 14.0f / 6);
    tree.Remove(0);
    EXPECT_EQ(tree.Root()->ID, 1);
    EXPECT_EQ(tree.Insert(12, {1, 0, 1, 1}), 0);

    // Equal costs lead to the second child, and the fourth leaf makes the root turn.
    EXPECT_EQ(tree.Insert(13, {1, 0, 1, 1}), 3);
    EXPECT_EQ(tree.ComputeTreeBalance(), 1);
    EXPECT_EQ(tree.Insert(14, {1, 0, 1, 1}), 5);
    EXPECT_EQ(
        List(tree.WalkTree() | std::views::transform(&TreeNode::ID)), (std::vector{4, 2, 1, 0, 6, 3, 5}));
    EXPECT_EQ(tree.ComputeTreeBalance(), 0);
    EXPECT_EQ(tree.NodeCount(), 7);
    EXPECT_EQ(List(tree.Query(0)), (std::vector{14, 13, 12, 11}));
    EXPECT_EQ(ListPairs(tree.EnumerateOverlappingLeafs()),
        (Pairs{{11, 13}, {11, 14}, {11, 12}, {12, 13}, {12, 14}, {13, 14}}));

    // A small leaf far away is cheaper as the sibling of the whole tree than further down.
    const int far = tree.Insert(15, {50, 50, 1, 1});
    EXPECT_EQ(tree.GetNode(tree.GetNode(far).Parent).Parent, tree.Root()->ID);
}

TEST(DynamicAABBTree, ALeafWithBothMasksCountsAsOneOfTheFirst)
{
    const struct {
        int earlier, later;
        Pairs pairs;
    } cases[] = {{1, 2, {{0, 1}}}, {2, 1, {{1, 0}}}, {3, 2, {{0, 1}}}, {3, 1, {}}, {1, 4, {}}};
    for (const auto& c : cases) {
        Tree tree;
        tree.Insert(0, {0, 0, 1, 1}, c.earlier);
        tree.Insert(1, {1, 1, 1, 1}, c.later);
        EXPECT_EQ(ListPairs(tree.EnumerateOverlappingLeafs(1, 2)), c.pairs) << c.earlier << " " << c.later;
    }
}

TEST(DynamicAABBTree, StaysShallowAndLosesNoEdgeToRounding)
{
    Tree tree;
    std::vector<Rectangle2D> boxes;
    for (int i = 0; i < 500; ++i) {
        boxes.emplace_back(
            -33.3f + 0.173f * static_cast<float>(i), 0.7f * static_cast<float>(i % 9 - 4), 0.1f, 0.3f);
        tree.Insert(i, boxes.back());
    }
    EXPECT_LT(tree.TreeHeight(), 20);
    for (const Rectangle2D& box : boxes) {
        const auto found =
            tree.Query([&](const Rectangle2D& other) { return other.Contains(box.BottomRight()); });
        EXPECT_EQ(std::ranges::distance(found), 1) << box.ToString();
    }
}

TEST(DynamicAABBTree, WalksMayNestButTheTreeMustStandStill)
{
    Tree tree;
    const auto all = tree.Query(0); // Nothing has begun yet.
    const int first = tree.Insert(1, {0, 0, 1, 1});
    tree.Insert(2, {1, 0, 1, 1});
    int sum = 0;
    for (const int outer : all) {
        for (const int inner : all)
            sum += outer * inner;
        EXPECT_THROW(tree.Insert(3, {}), engine::Error);
        EXPECT_THROW(tree.Remove(first), engine::Error);
    }
    EXPECT_EQ(sum, 9);
    {
        const auto pair = tree.EnumerateOverlappingLeafs();
        const auto abandoned = pair.begin();
        EXPECT_THROW(tree.Move(first, {}), engine::Error);
    }
    tree.Remove(first);
    EXPECT_EQ(List(all), std::vector{2});
}

TEST(DynamicAABBTree, RefusesWhatIsNoLeafOrNoBox)
{
    DynamicAABBTree<std::shared_ptr<int>> tree;
    const auto carried = std::make_shared<int>();
    const int leaf = tree.Insert({}, {0, 0, 1, 1});
    tree.Insert({}, {2, 0, 1, 1});
    const int removed = tree.Insert(carried, {4, 0, 1, 1});
    tree.Remove(removed);
    EXPECT_EQ(carried.use_count(), 1);
    for (const int id : {-1, 99, removed, tree.Root()->ID}) {
        EXPECT_THROW(tree.Remove(id), engine::ArgumentError);
        EXPECT_THROW(tree.Move(id, {}), engine::ArgumentError);
        EXPECT_THROW(tree.GetData(id), engine::ArgumentError);
        EXPECT_THROW(tree.GetAABB(id), engine::ArgumentError);
    }
    EXPECT_THROW(tree.Insert({}, {0, 0, NAN, 1}), engine::ArgumentError);
    EXPECT_THROW(tree.Move(leaf, {0, NAN, 1, 1}), engine::ArgumentError);
    EXPECT_EQ(tree.NodeCount(), 3);
    tree.Validate();
}

TEST(DynamicAABBTree, ValidateFindsEachKindOfDamage)
{
    const std::function<void(TreeNode&)> damages[] = {[](TreeNode& root) { ++root.Height; },
        [](TreeNode& root) { root.AABB.Width += 1; }, [](TreeNode& root) { root.Flags = 1; },
        [](TreeNode& root) { root.Parent = 0; }, [](TreeNode& root) { root.Child2 = root.Child1; },
        [](TreeNode& root) { root = {.ID = root.ID}; }};
    for (const auto& damage : damages) {
        Tree tree;
        tree.Insert(0, {0, 0, 1, 1}, 1);
        tree.Insert(1, {2, 2, 1, 1}, 2);
        damage(const_cast<TreeNode&>(*tree.Root()));
        EXPECT_THROW(tree.Validate(), engine::Error) << &damage - damages;
    }
}

}
