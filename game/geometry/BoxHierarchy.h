#pragma once

#include "engine/base/Errors.h"
#include "geometry/Rectangle2D.h"
#include "geometry/Sequence.h"

#include <utility>
#include <vector>

namespace geometry {

// A leaf or a branch of a BoxHierarchy. Nodes name each other by their ids.
struct TreeNode {
    static constexpr int kNone = -1;

    Rectangle2D AABB; // That of a branch encloses those of its children.
    int Parent = kNone;
    int Child1 = kNone, Child2 = kNone;
    int Height = 0; // 0 for a leaf
    int ID = 0;
    int Flags = 0; // A branch has all that its children have.

    bool IsLeaf() const { return Child1 == kNone; }
    bool IsBranch() const { return !IsLeaf(); }
    bool HasFlags(int flags) const { return (Flags & flags) == flags; }
};

// All of a DynamicAABBTree that does not depend on what its leaves carry.
class BoxHierarchy {
    // The walks stand first, because their types must be known to the functions that return them.

    // Counts as a walk under way from Take on, until it is released or destroyed. So does a copy of it.
    class WalkMark {
    public:
        WalkMark() = default;
        WalkMark(const WalkMark& other) { Take(other._count); }
        WalkMark& operator=(const WalkMark&) = delete;
        ~WalkMark() { Release(); }

        void Take(int* count)
        {
            _count = count;
            if (_count)
                ++*_count;
        }
        void Release()
        {
            if (_count)
                --*std::exchange(_count, nullptr);
        }

    private:
        int* _count = nullptr;
    };

    // Returns a walk over the ids of the accepted nodes, which leaves out all that lies below a refused one.
    // It finds its way back by the links to the parents, so it needs no stack.
    template <int TreeNode::*Earlier, int TreeNode::*Later, class Test>
    static auto Descent(const BoxHierarchy& tree, Test accepts)
    {
        return [&tree, accepts = std::move(accepts), mark = WalkMark(), hasBegun = false,
                   next = TreeNode::kNone]() mutable -> std::optional<int> {
            if (!std::exchange(hasBegun, true)) {
                mark.Take(&tree._walks);
                next = tree._root;
            }
            while (next != TreeNode::kNone) {
                const TreeNode& node = tree.At(next);
                const bool isAccepted = accepts(node);
                next = isAccepted && node.IsBranch() ? node.*Earlier : tree.After<Later>(node);
                if (isAccepted)
                    return node.ID;
            }
            mark.Release();
            return {};
        };
    }

    // Returns the node with which a descent goes on when it is done with this one and all below it.
    template <int TreeNode::*Later>
    int After(const TreeNode& done) const
    {
        for (const TreeNode* node = &done; node->Parent != TreeNode::kNone; node = &At(node->Parent)) {
            if (const int later = At(node->Parent).*Later; later != node->ID)
                return later;
        }
        return TreeNode::kNone;
    }

    template <class Walk>
    auto LeavesOf(Walk nodes) const
    {
        return [this, nodes = std::move(nodes)]() mutable {
            std::optional<int> id = nodes();
            while (id && At(*id).IsBranch())
                id = nodes();
            return id;
        };
    }

public:
    // A box that is not finite throws here and in Insert, and so does an id that names no leaf.
    void Move(int proxyID, const Rectangle2D& aabb);
    Rectangle2D GetAABB(int proxyID) const { return Leaf(proxyID).AABB; }

    // Nodes stay where they are until the next change. GetNode also takes the id of a branch.
    const TreeNode& GetNode(int id) const;
    const TreeNode* Root() const { return _root == TreeNode::kNone ? nullptr : &At(_root); }
    int NodeCount() const { return static_cast<int>(_nodes.size() - _freeNodes.size()); }
    int TreeHeight() const { return Root() ? Root()->Height : -1; }

    // Returns all nodes, each before its first child's and then its second child's.
    auto WalkTree() const
    {
        return Sequence(
                   Descent<&TreeNode::Child1, &TreeNode::Child2>(*this, [](const TreeNode&) { return true; }))
            | std::views::transform([this](int id) -> const TreeNode& { return At(id); });
    }

    void Validate() const; // Throws at the first link, height, box or flag that is wrong.
    int ComputeTreeBalance() const; // Returns the largest difference between the heights of two siblings.
    int ComputeLeafCount() const;
    float ComputeTreeQuality() const; // Returns all perimeters divided by the root's; less is better.

protected:
    int InsertProxy(const Rectangle2D& aabb, int flags);
    void RemoveProxy(int proxyID);
    const TreeNode& Leaf(int proxyID) const;

    // Returns the ids of the leaves that the test accepts together with all branches above them, from the
    // last leaf of the tree to the first.
    template <class Test>
    auto Leaves(Test accepts) const
    {
        return Sequence(LeavesOf(Descent<&TreeNode::Child2, &TreeNode::Child1>(*this, std::move(accepts))));
    }

    // Returns the ids of overlapping leaves, of which the first has the one mask and the second the other.
    auto OverlappingLeaves(int firstMask, int secondMask) const
    {
        const auto hasEither = [=](const TreeNode& node) {
            return node.HasFlags(firstMask) || node.HasFlags(secondMask);
        };
        return Sequence(
            [=, this, leaves = LeavesOf(Descent<&TreeNode::Child1, &TreeNode::Child2>(*this, hasEither)),
                leaf = TreeNode::kNone,
                partners = std::vector<int>()]() mutable -> std::optional<std::pair<int, int>> {
                while (partners.empty()) {
                    const std::optional<int> next = leaves();
                    if (!next)
                        return {};
                    leaf = *next;
                    Backtrack(At(leaf), At(leaf).HasFlags(firstMask) ? secondMask : firstMask, partners);
                }
                const int partner = partners.back();
                partners.pop_back();
                return At(leaf).HasFlags(firstMask) ? std::pair(leaf, partner) : std::pair(partner, leaf);
            });
    }

private:
    TreeNode& At(int id) { return _nodes[static_cast<size_t>(id)]; }
    const TreeNode& At(int id) const { return _nodes[static_cast<size_t>(id)]; }

    void Backtrack(const TreeNode& leaf, int mask, std::vector<int>& partners) const;
    void Expand(const TreeNode& leaf, const TreeNode& node, int mask, std::vector<int>& partners) const;

    void ThrowWhileWalked() const;
    int AllocateNode();
    void FreeNode(int id);
    int ChooseSibling(const Rectangle2D& box) const;
    void InsertLeaf(int id);
    void RemoveLeaf(int id);
    void SwapChild(int parent, int child, int replacement);
    void UpdateAncestors(int id);
    void Derive(TreeNode& branch) const;
    int Balance(int id);
    int Rotate(int id, int taller);

    std::vector<TreeNode> _nodes; // by their ids
    std::vector<int> _freeNodes; // The last is used again first.
    int _root = TreeNode::kNone;
    mutable int _walks = 0;
};

}
