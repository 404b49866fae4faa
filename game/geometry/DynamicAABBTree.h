#pragma once

#include "geometry/BoxHierarchy.h"

#include <algorithm>
#include <concepts>

namespace geometry {

// Finds boxes by place and by flags without looking at all of them. Boxes that only touch overlap.
//
// Queries are lazy and keep their own state, so several may be under way, also one inside another. The tree
// must outlive them, and changing it throws while one has begun and is neither finished nor destroyed. Once
// the tree has its size, moves and queries allocate nothing.
//
// The cost of an insertion subtracts the perimeter of the new leaf, and not that of the branch. Large trees
// are slower to query for it, and their answers are the same.
template <class T>
class DynamicAABBTree final : public BoxHierarchy {
public:
    struct Pair {
        T A, B;
    };

    // Returns the id that names the leaf until it is removed.
    int Insert(T data, const Rectangle2D& aabb, int flags = 0)
    {
        const int id = InsertProxy(aabb, flags);
        _data.resize(std::max(_data.size(), static_cast<size_t>(id) + 1));
        _data[static_cast<size_t>(id)] = std::move(data);
        return id;
    }

    void Remove(int proxyID)
    {
        RemoveProxy(proxyID);
        _data[static_cast<size_t>(proxyID)].reset();
    }

    const T& GetData(int proxyID) const { return DataOf(Leaf(proxyID).ID); }

    // These return what the leaves carry that have all of the flags and whose boxes pass the filter. The
    // filter is also asked about the boxes of branches, and a branch that fails hides all below it.
    auto Query(int flags) const
    {
        return Query([](const Rectangle2D&) { return true; }, flags);
    }
    template <std::predicate<const Rectangle2D&> QueryPredicate>
    auto Query(QueryPredicate filter, int flags = 0) const
    {
        return Leaves([=](const TreeNode& node) { return node.HasFlags(flags) && filter(node.AABB); })
            | std::views::transform([this](int id) -> const T& { return DataOf(id); });
    }

    // Returns each pair of overlapping leaves once, A with the first mask and B with the second. A leaf that
    // has both masks counts as one of the first when it looks for partners among the leaves after it.
    auto EnumerateOverlappingLeafs(int firstMask = 0, int secondMask = 0) const
    {
        return OverlappingLeaves(firstMask, secondMask)
            | std::views::transform([this](std::pair<int, int> ids) {
                  return Pair{DataOf(ids.first), DataOf(ids.second)};
              });
    }

private:
    const T& DataOf(int id) const { return *_data[static_cast<size_t>(id)]; }

    std::vector<std::optional<T>> _data; // by the ids of the leaves
};

}
