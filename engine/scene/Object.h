#pragma once

#include "engine/base/Handle.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class Keep { LocalPose, WorldPose };
enum class Inactive { Skip, Include };
enum class Receiver { Optional, Required };
enum class Start; // how a copy begins: see Prefab.h

// A thing in a scene: a name, a place, components that give it life, and children.
class Object final : public Living {
public:
    // Only scenes and prefabs call this. Elsewhere use AddChild or Instantiate.
    explicit Object(std::string name);
    ~Object() override;

    std::string Name;
    std::string Tag;
    bool IsStatic = false;

    // The layer decides which cameras draw the object and which rays meet it.
    const std::string& Layer() const { return _layer; }
    void SetLayer(const std::string& layer); // Sets it for all objects below too.

    engine::Transform& Transform() { return _transform; }

    // The first is the object's own switch. The second also needs those of all objects above it.
    bool IsActiveSelf() const { return _activeSelf; }
    bool IsActive() const { return _active; }
    void SetActive(bool active);

    Object* Parent() const { return _parent; }
    const std::vector<std::unique_ptr<Object>>& Children() const { return _children; }
    void SetParent(Object& parent, Keep keep = Keep::LocalPose);
    void SetSiblingIndex(size_t index);
    size_t SiblingIndex() const;
    Object& AddChild(std::string name);
    // Returns the child at a path such as "Header/Title", or null. ".." goes up; "." and "" are the object
    // itself.
    Object* FindChild(std::string_view path) const;
    std::string Path() const; // Returns the path from the root, for error messages.

    // The version grows whenever a child, the order of children, a component or the activity of any of them
    // changes, here or below.
    uint32_t TreeVersion() const { return _treeVersion; }

    void Destroy(); // at the end of the frame
    bool IsDestroyed() const { return _destroyed; }
    // The children leave this object at once and are destroyed at the end of the frame.
    void DestroyChildren();

    template <class T>
    T& AddComponent()
    {
        return static_cast<T&>(AddComponent(T::kTable));
    }
    Component& AddComponent(const Table& table);
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    // These find components by class or by interface: on this object, at or below it in the order of the
    // hierarchy, or at or above it. They return null when there is none.
    template <class T>
    T* Get() const
    {
        for (const auto& component : _components) {
            if (T* found = dynamic_cast<T*>(component.get()))
                return found;
        }
        return nullptr;
    }

    template <class T>
    T* GetBelow(Inactive inactive = Inactive::Skip) const
    {
        if (inactive == Inactive::Skip && !_active)
            return nullptr;
        if (T* found = Get<T>())
            return found;
        for (const auto& child : _children) {
            if (T* found = child->GetBelow<T>(inactive))
                return found;
        }
        return nullptr;
    }

    template <class T>
    std::vector<T*> GetAllBelow(Inactive inactive = Inactive::Skip) const
    {
        std::vector<T*> found;
        CollectBelow(found, inactive);
        return found;
    }

    template <class T>
    T* GetAbove() const
    {
        for (const Object* object = this; object; object = object->_parent) {
            if (T* found = object->Get<T>())
                return found;
        }
        return nullptr;
    }

    // Every component here and above that has an operation of this name and fitting argument runs it; one
    // without an argument takes any request. Returns whether there was one. A required receiver that is
    // missing is an error in the log.
    bool SendUpwards(std::string_view operation, Receiver receiver = Receiver::Optional);
    template <class A>
    bool SendUpwards(std::string_view operation, const A& argument, Receiver receiver = Receiver::Optional)
    {
        return SendUpwards(operation, ValueTypeOf<A>(), &argument, receiver);
    }
    // Sends the request to the components of this object alone.
    template <class A>
    bool Send(std::string_view operation, const A& argument)
    {
        return Send(operation, ValueTypeOf<A>(), &argument);
    }
    bool Send(std::string_view operation) { return Send(operation, nullptr, nullptr); }

private:
    friend Object& Instantiate(const Object& original, Object& parent, Start start);
    friend class Component;
    friend class engine::Transform;
    friend class Runtime;
    friend class Copier;

    template <class T>
    void CollectBelow(std::vector<T*>& found, Inactive inactive) const
    {
        if (inactive == Inactive::Skip && !_active)
            return;
        for (const auto& component : _components) {
            if (T* match = dynamic_cast<T*>(component.get()))
                found.push_back(match);
        }
        for (const auto& child : _children)
            child->CollectBelow(found, inactive);
    }

    bool Send(std::string_view operation, const ValueType* type, const void* argument);
    bool SendUpwards(
        std::string_view operation, const ValueType* type, const void* argument, Receiver receiver);

    // The three steps of becoming active or inactive, each over the whole tree below.
    void MarkActive(bool parentActive);
    void CreateComponents();
    void FollowActivity();
    void ParentActivityChanged();
    void WalkAll(const std::function<void(Object&)>& visit);
    std::unique_ptr<Object> TakeFromParent();
    void TreeChanged();
    Object& Adopt(std::unique_ptr<Object> tree, Start start);

    engine::Transform _transform{*this};
    std::string _layer = "Default";
    Object* _parent = nullptr;
    std::vector<std::unique_ptr<Object>> _children;
    std::vector<std::unique_ptr<Component>> _components;
    uint32_t _treeVersion = 1;
    bool _activeSelf = true;
    bool _active = false;
    bool _created = false; // It is in a running scene and has been shown, or waits to be filled.
    bool _destroyed = false;
};

}
