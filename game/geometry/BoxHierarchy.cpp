#include "geometry/BoxHierarchy.h"

#include "geometry/CgMath.h"

#include <fmt/format.h>

namespace geometry {
namespace {

constexpr int kNone = TreeNode::kNone;
constexpr int kHeightWhenFree = -1;

void ThrowUnlessFinite(const Rectangle2D& box)
{
    if (!std::isfinite(box.Right()) || !std::isfinite(box.Bottom()))
        throw engine::ArgumentError("the box " + box.ToString() + " is not finite");
}

// Returns a size with which the start reaches the end. Their difference can be rounded to less than that.
float SizeToReach(float start, float end)
{
    const float size = end - start;
    return start + size < end ? CgMath::NextGreater(size) : size;
}

Rectangle2D Enclosing(const Rectangle2D& a, const Rectangle2D& b)
{
    const float left = std::min(a.X, b.X), top = std::min(a.Y, b.Y);
    return {left, top, SizeToReach(left, std::max(a.Right(), b.Right())),
        SizeToReach(top, std::max(a.Bottom(), b.Bottom()))};
}

float JointPerimeter(const Rectangle2D& a, const Rectangle2D& b)
{
    const float width = std::max(a.Right(), b.Right()) - std::min(a.X, b.X);
    const float height = std::max(a.Bottom(), b.Bottom()) - std::min(a.Y, b.Y);
    return (width + height) * 2;
}

}

const TreeNode& BoxHierarchy::GetNode(int id) const
{
    if (id < 0 || static_cast<size_t>(id) >= _nodes.size() || At(id).Height == kHeightWhenFree)
        throw engine::OutOfRange(fmt::format("the tree has no node {}", id));
    return At(id);
}

const TreeNode& BoxHierarchy::Leaf(int proxyID) const
{
    const TreeNode& node = GetNode(proxyID);
    if (node.IsBranch())
        throw engine::ArgumentError(fmt::format("the node {} of the tree is no leaf", proxyID));
    return node;
}

void BoxHierarchy::ThrowWhileWalked() const
{
    if (_walks > 0)
        throw engine::Error("the tree cannot be changed while it is being walked");
}

int BoxHierarchy::InsertProxy(const Rectangle2D& aabb, int flags)
{
    ThrowWhileWalked();
    ThrowUnlessFinite(aabb);
    const TreeNode leaf{.AABB = aabb, .ID = AllocateNode(), .Flags = flags};
    At(leaf.ID) = leaf;
    InsertLeaf(leaf.ID);
    return leaf.ID;
}

void BoxHierarchy::Move(int proxyID, const Rectangle2D& aabb)
{
    ThrowWhileWalked();
    ThrowUnlessFinite(aabb);
    At(Leaf(proxyID).ID).AABB = aabb;
    RemoveLeaf(proxyID);
    InsertLeaf(proxyID);
}

void BoxHierarchy::RemoveProxy(int proxyID)
{
    ThrowWhileWalked();
    RemoveLeaf(Leaf(proxyID).ID);
    FreeNode(proxyID);
}

// The caller fills the node.
int BoxHierarchy::AllocateNode()
{
    if (_freeNodes.empty()) {
        _nodes.emplace_back();
        _freeNodes.reserve(_nodes.capacity());
        return static_cast<int>(_nodes.size()) - 1;
    }
    const int id = _freeNodes.back();
    _freeNodes.pop_back();
    return id;
}

void BoxHierarchy::FreeNode(int id)
{
    At(id).Height = kHeightWhenFree;
    _freeNodes.push_back(id);
}

// Descends for as long as going on to a child is cheaper than making a new branch here.
int BoxHierarchy::ChooseSibling(const Rectangle2D& box) const
{
    const TreeNode* node = &At(_root);
    while (node->IsBranch()) {
        const float combined = JointPerimeter(box, node->AABB);
        const float inherited = 2 * (combined - box.Perimeter());
        const auto costOf = [&](const TreeNode& child) {
            return inherited + JointPerimeter(box, child.AABB)
                - (child.IsLeaf() ? 0 : child.AABB.Perimeter());
        };
        const TreeNode &child1 = At(node->Child1), &child2 = At(node->Child2);
        const float cost1 = costOf(child1), cost2 = costOf(child2);
        if (2 * combined < cost1 && 2 * combined < cost2)
            break;
        node = cost1 < cost2 ? &child1 : &child2;
    }
    return node->ID;
}

void BoxHierarchy::InsertLeaf(int id)
{
    if (_root == kNone) {
        SwapChild(kNone, kNone, id);
        return;
    }
    const int sibling = ChooseSibling(At(id).AABB);
    const int branch = AllocateNode();
    At(branch) = {.Child1 = sibling, .Child2 = id, .ID = branch};
    SwapChild(At(sibling).Parent, sibling, branch);
    At(sibling).Parent = At(id).Parent = branch;
    Derive(At(branch));
    UpdateAncestors(branch);
}

void BoxHierarchy::RemoveLeaf(int id)
{
    if (id == _root) {
        _root = kNone;
        return;
    }
    const TreeNode& parent = At(At(id).Parent);
    SwapChild(parent.Parent, parent.ID, parent.Child1 == id ? parent.Child2 : parent.Child1);
    FreeNode(parent.ID);
    UpdateAncestors(parent.Parent);
}

// Puts the replacement in the child's place, which without a parent is that of the root.
void BoxHierarchy::SwapChild(int parent, int child, int replacement)
{
    if (parent == kNone)
        _root = replacement;
    else
        (At(parent).Child1 == child ? At(parent).Child1 : At(parent).Child2) = replacement;
    At(replacement).Parent = parent;
}

void BoxHierarchy::UpdateAncestors(int id)
{
    for (; id != kNone; id = At(id).Parent) {
        id = Balance(id);
        Derive(At(id));
    }
}

// Computes the height, the box and the flags of a branch from its children.
void BoxHierarchy::Derive(TreeNode& branch) const
{
    const TreeNode &child1 = At(branch.Child1), &child2 = At(branch.Child2);
    branch.Height = 1 + std::max(child1.Height, child2.Height);
    branch.AABB = Enclosing(child1.AABB, child2.AABB);
    branch.Flags = child1.Flags | child2.Flags;
}

// Returns the branch that now stands in this one's place, and that has yet to be derived.
int BoxHierarchy::Balance(int id)
{
    const TreeNode& node = At(id);
    const int difference = At(node.Child2).Height - At(node.Child1).Height;
    if (node.Height < 2 || std::abs(difference) <= 1)
        return id;
    return Rotate(id, difference > 0 ? node.Child2 : node.Child1);
}

// The taller child takes the place of its parent, and hands its own lower child down to it.
int BoxHierarchy::Rotate(int id, int taller)
{
    TreeNode& risen = At(taller);
    if (At(risen.Child1).Height > At(risen.Child2).Height)
        std::swap(risen.Child1, risen.Child2);
    const int lower = risen.Child1;
    SwapChild(At(id).Parent, id, taller);
    SwapChild(id, taller, lower);
    SwapChild(taller, lower, id);
    Derive(At(id));
    return taller;
}

// Collects the leaves with this mask that come later in the tree and overlap the given one.
void BoxHierarchy::Backtrack(const TreeNode& leaf, int mask, std::vector<int>& partners) const
{
    for (const TreeNode* node = &leaf; node->Parent != kNone; node = &At(node->Parent)) {
        if (const TreeNode& parent = At(node->Parent); parent.Child1 == node->ID)
            Expand(leaf, At(parent.Child2), mask, partners);
    }
}

void BoxHierarchy::Expand(
    const TreeNode& leaf, const TreeNode& node, int mask, std::vector<int>& partners) const
{
    if (!node.HasFlags(mask) || !leaf.AABB.Overlaps(node.AABB))
        return;
    if (node.IsLeaf()) {
        partners.push_back(node.ID);
        return;
    }
    Expand(leaf, At(node.Child2), mask, partners);
    Expand(leaf, At(node.Child1), mask, partners);
}

void BoxHierarchy::Validate() const
{
    int count = 0;
    std::vector<std::pair<int, int>> waiting; // Each node waits with the parent that it must name.
    if (_root != kNone)
        waiting.emplace_back(_root, kNone);
    for (; !waiting.empty(); ++count) {
        const auto [id, parent] = waiting.back();
        waiting.pop_back();
        const auto expect = [id = id](bool holds, const char* what) {
            if (!holds)
                throw engine::Error(fmt::format("the node {} of the tree has {}", id, what));
        };
        const TreeNode& node = GetNode(id);
        expect(node.ID == id && node.Parent == parent, "a wrong link");
        if (node.IsLeaf()) {
            expect(node.Child2 == kNone, "a wrong link");
            expect(node.Height == 0, "a wrong height");
            continue;
        }
        expect(&GetNode(node.Child1) != &GetNode(node.Child2), "one child twice");
        TreeNode derived = node;
        Derive(derived);
        expect(node.Height == derived.Height, "a wrong height");
        expect(node.AABB == derived.AABB, "a wrong box");
        expect(node.Flags == derived.Flags, "wrong flags");
        waiting.insert(waiting.end(), {{node.Child2, id}, {node.Child1, id}});
    }
    if (count != NodeCount())
        throw engine::Error("the tree has nodes that are neither linked nor free");
}

int BoxHierarchy::ComputeTreeBalance() const
{
    int largest = 0;
    for (const TreeNode& node : WalkTree()) {
        if (node.IsBranch())
            largest = std::max(largest, std::abs(At(node.Child2).Height - At(node.Child1).Height));
    }
    return largest;
}

int BoxHierarchy::ComputeLeafCount() const
{
    return static_cast<int>(std::ranges::count_if(WalkTree(), &TreeNode::IsLeaf));
}

float BoxHierarchy::ComputeTreeQuality() const
{
    float sum = 0;
    for (const TreeNode& node : WalkTree())
        sum += node.AABB.Perimeter();
    return sum == 0 ? 0 : sum / Root()->AABB.Perimeter();
}

}
