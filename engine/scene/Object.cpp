/*
 * Keeps the object tree and carries changes through it. A change of place or switch first raises
 * the tree versions, then MarkActive settles the flags for the whole subtree, then
 * CreateComponents and FollowActivity call the components. Callbacks therefore see flags that are
 * already final. Parents own their children through unique_ptr, so moving an object means taking
 * it out of one list and putting it into another.
 */
#include "engine/scene/Object.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Operations.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Schedule.h"

#include <algorithm>

namespace engine {

Object::Object(std::string name)
    : Name(std::move(name))
{
}

Object::~Object() = default;

void Object::SetLayer(const std::string& layer)
{
    _layer = layer;
    for (const auto& child : _children)
        child->SetLayer(layer);
}

void Object::SetActive(bool active)
{
    if (active == _activeSelf)
        return;
    _activeSelf = active;
    TreeChanged();
    ParentActivityChanged();
}

void Object::TreeChanged()
{
    // Only this object and those above it count up; siblings and children keep their versions.
    for (Object* object = this; object; object = object->_parent)
        ++object->_treeVersion;
}

void Object::ParentActivityChanged()
{
    const bool before = _active;
    // An object without a parent counts as standing below an inactive one.
    MarkActive(_parent && _parent->_active);
    if (_active == before)
        return;
    if (_active)
        CreateComponents();
    FollowActivity();
}

void Object::MarkActive(bool parentActive)
{
    const bool active = parentActive && _activeSelf;
    // If nothing changes here, nothing changes below either: a child that is switched off stays
    // inactive when its parent wakes, and its subtree is left alone.
    if (active == _active)
        return;
    _active = active;
    for (const auto& child : _children)
        child->MarkActive(active);
}

// Callbacks may add, move and switch objects: each step walks over what was there when it came by, and an
// object that left in the meantime has been dealt with by whoever moved it.
void Object::CreateComponents()
{
    // Set before the callbacks, so a component that one of them adds here is created by
    // AddComponent at once. This method runs on each activation, so Create must bear being called
    // again.
    _created = true;
    // Counted by index because a callback may add to the vector, which would make iterators
    // invalid.
    for (size_t i = 0; i < _components.size(); ++i)
        _components[i]->Create();
    for (size_t i = 0; i < _children.size(); ++i) {
        if (Object& child = *_children[i]; child._activeSelf)
            child.CreateComponents();
    }
}

void Object::FollowActivity()
{
    for (size_t i = 0; i < _components.size(); ++i)
        _components[i]->FollowActivity();
    std::vector<Object*> children(_children.size());
    std::ranges::transform(_children, children.begin(), [](const auto& child) { return child.get(); });
    for (Object* child : children) {
        if (child->_parent == this)
            child->FollowActivity();
    }
}

std::unique_ptr<Object> Object::TakeFromParent()
{
    // Must come before the unlinking, while the old ancestors can still be reached. The object
    // needs a parent here.
    TreeChanged();
    auto& siblings = _parent->_children;
    const auto place = std::ranges::find(siblings, this, &std::unique_ptr<Object>::get);
    std::unique_ptr<Object> self = std::move(*place);
    siblings.erase(place);
    _parent = nullptr;
    return self;
}

Object& Object::Adopt(std::unique_ptr<Object> tree, Start start)
{
    Object& root = *_children.emplace_back(std::move(tree));
    root._parent = this;
    root.TreeChanged();
    // Asleep only links the tree in: no flags change and no component is called.
    if (start == Start::Asleep)
        return root;
    if (start == Start::Hidden)
        root._activeSelf = false;
    root.MarkActive(_active);
    // A hidden tree is created although it is switched off, so its components are ready before it
    // is first shown. A tree that came switched off by itself waits for its first activation.
    if (root._activeSelf || start == Start::Hidden)
        root.CreateComponents();
    root.FollowActivity();
    return root;
}

void Object::SetParent(Object& parent, Keep keep)
{
    if (_parent == &parent)
        return;
    // Starts at the new parent itself, so an object cannot become its own parent either. It throws
    // before anything has moved.
    for (const Object* above = &parent; above; above = above->_parent) {
        if (above == this)
            throw ArgumentError(Path() + " cannot be put below itself");
    }
    // The world pose has to be read while the old parent still counts.
    const glm::vec3 position = _transform.Position();
    const glm::quat rotation = _transform.Rotation();
    std::unique_ptr<Object> self = TakeFromParent();
    _parent = &parent;
    parent._children.push_back(std::move(self));
    TreeChanged();
    _transform.Moved();
    if (keep == Keep::WorldPose) {
        _transform.SetPosition(position);
        _transform.SetRotation(rotation);
    }
    // Last, because it may run callbacks, which should find the object in its new place and pose.
    ParentActivityChanged();
}

void Object::SetSiblingIndex(size_t index)
{
    auto& siblings = _parent->_children;
    const auto from = siblings.begin() + static_cast<ptrdiff_t>(SiblingIndex());
    const auto to = siblings.begin() + static_cast<ptrdiff_t>(std::min(index, siblings.size() - 1));
    // With A B C D, moving index 1 to 3 gives A C D B, and moving 3 to 1 gives A D B C. An index
    // past the end means the last place.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    TreeChanged();
}

size_t Object::SiblingIndex() const
{
    const auto& siblings = _parent->_children;
    return static_cast<size_t>(
        std::ranges::find(siblings, this, &std::unique_ptr<Object>::get) - siblings.begin());
}

Object& Object::AddChild(std::string name)
{
    Object& child = *_children.emplace_back(std::make_unique<Object>(std::move(name)));
    child._parent = this;
    child._layer = _layer;
    child._active = _active;
    // If this object is already created, components added to the child start at once.
    child._created = _created;
    child._transform.Moved(); // It stands where this object does, not at the origin.
    child.TreeChanged();
    return child;
}

Object* Object::FindChild(std::string_view path) const
{
    const Object* object = this;
    for (const std::string_view step : Split(path, '/')) {
        // Skipping empty steps makes "/Header" the same as "Header".
        if (step.empty() || step == ".")
            continue;
        if (step == "..") {
            object = object->_parent;
        } else {
            const auto child = std::ranges::find(
                object->_children, step, [](const auto& one) { return std::string_view(one->Name); });
            object = child == object->_children.end() ? nullptr : child->get();
        }
        if (!object)
            return nullptr;
    }
    return const_cast<Object*>(object);
}

std::string Object::Path() const { return _parent ? _parent->Path() + "/" + Name : Name; }

void Object::Destroy()
{
    // Keeps an object from being queued twice.
    if (_destroyed)
        return;
    _destroyed = true;
    Runtime::Schedule::Current().doomedObjects.push_back(this);
}

void Object::DestroyChildren()
{
    Object& leaving = *Runtime::Schedule::Current().leaving;
    // SetParent takes the child out of _children, which is what ends the loop. Taking the last one
    // first saves moving the others up.
    while (!_children.empty()) {
        Object& child = *_children.back();
        child.Destroy();
        child.SetParent(leaving);
    }
}

Component& Object::AddComponent(const Table& table)
{
    if (!table.Traits.MakeLiving)
        throw ArgumentError(std::string(table.Name) + " cannot be made: it is abstract or no component");
    std::unique_ptr<Component> made(static_cast<Component*>(table.Traits.MakeLiving()));
    Component& component = *_components.emplace_back(std::move(made));
    component._object = this;
    component._table = &table;
    TreeChanged();
    // In an object that is not created yet, the component waits for CreateComponents.
    if (_created) {
        component.Create();
        component.FollowActivity();
    }
    return component;
}

void Object::WalkAll(const std::function<void(Object&)>& visit)
{
    visit(*this);
    for (size_t i = 0; i < _children.size(); ++i)
        _children[i]->WalkAll(visit);
}

bool Object::Send(std::string_view operation, const ValueType* type, const void* argument)
{
    bool answered = false;
    // |= does not stop at the first success, so each component gets the request.
    for (size_t i = 0; i < _components.size(); ++i)
        answered |= CallOperation(*_components[i], operation, type, argument);
    return answered;
}

bool Object::SendUpwards(
    std::string_view operation, const ValueType* type, const void* argument, Receiver receiver)
{
    bool answered = false;
    // The parent is read after the operations ran, so if one of them moves the object, the request
    // goes on along the new path.
    for (Handle<Object> object = this; object; object = object->_parent)
        answered |= object->Send(operation, type, argument);
    if (!answered && receiver == Receiver::Required)
        Log(LogKind::Error, "nobody above " + Path() + " answers " + std::string(operation));
    return answered;
}

bool Object::SendUpwards(std::string_view operation, Receiver receiver)
{
    return SendUpwards(operation, nullptr, nullptr, receiver);
}

}
