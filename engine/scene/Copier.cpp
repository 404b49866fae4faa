/*
 * Makes a second object tree from an existing one and hands it to a parent. CopyObject builds the
 * new objects and components and leaves in each original a pointer to its counterpart; Copy then
 * fills the component fields and uses those pointers to turn handles into the new tree. The
 * pointers are valid for one copy only and are cleared at its end. Both Instantiate functions
 * finish in Object::Adopt, which decides how far the copy wakes.
 */
#include "engine/scene/Prefab.h"

#include <unordered_map>

namespace engine {

// Copies a tree of objects: first all objects and components, then their fields, whose references need the
// whole tree.
class Copier {
public:
    static std::unique_ptr<Object> Copy(const Object& original)
    {
        Copier copier;
        std::unique_ptr<Object> copy = copier.CopyObject(original);
        for (const auto& [from, to] : copier._components) {
            const Table& table = *from->_table;
            // The copied handles still lead to the originals, so Redirect has to come after this.
            CopyFields(table, StartOf(*to), StartOf(*from));
            for (const Field& field : FieldsWithHandles(table))
                Redirect(*field.Type, StartOf(*to) + field.Offset);
        }
        // A mark left behind would lead handles of a later copy into this one.
        for (Living* living : copier._marked)
            living->_copy = nullptr;
        return copy;
    }

private:
    std::unique_ptr<Object> CopyObject(const Object& original)
    {
        // _active, _created and _destroyed keep their initial false whatever the state of the
        // original, so a copy starts asleep.
        auto copy = std::make_unique<Object>(original.Name);
        Mark(original, *copy);
        copy->Tag = original.Tag;
        copy->IsStatic = original.IsStatic;
        copy->_layer = original._layer;
        copy->_activeSelf = original._activeSelf;
        copy->_transform._position = original._transform._position;
        copy->_transform._rotation = original._transform._rotation;
        copy->_transform._scale = original._transform._scale;
        copy->_transform._stale = true;
        copy->_components.reserve(original._components.size());
        for (const auto& component : original._components) {
            std::unique_ptr<Component> made(static_cast<Component*>(component->_table->Traits.MakeLiving()));
            made->_object = copy.get();
            made->_table = component->_table;
            made->_enabled = component->_enabled;
            Mark(*component, *made);
            // Plain pointers are enough: unique_ptr holds the components, so they stay put when
            // vectors grow.
            _components.emplace_back(component.get(), made.get());
            copy->_components.push_back(std::move(made));
        }
        copy->_children.reserve(original._children.size());
        for (const auto& child : original._children) {
            copy->_children.push_back(CopyObject(*child));
            copy->_children.back()->_parent = copy.get();
        }
        return copy;
    }

    void Mark(const Living& original, Living& copy)
    {
        Living& from = const_cast<Living&>(original);
        from._copy = &copy;
        _marked.push_back(&from);
    }

    // Field offsets count from the start of the most derived object, which a dynamic_cast to void*
    // finds.
    static char* StartOf(Component& component) { return static_cast<char*>(dynamic_cast<void*>(&component)); }

    // Handles into the original tree move to the counterpart in the copy, at the same part of it.
    static void Redirect(const ValueType& type, void* value)
    {
        if (type.Kind == ValueType::Handle) {
            HandleBase& handle = *static_cast<HandleBase*>(value);
            const Living* living = handle.GetLiving();
            // An empty handle, or one that leads out of the tree, stays as it is; original and
            // copy then share the target.
            if (!living || !living->_copy)
                return;
            Living* copy = living->_copy;
            // A handle may point at a base inside the object. Both objects have the same class, so
            // a part 24 bytes past the Living in the original is 24 bytes past it in the copy.
            const ptrdiff_t part =
                static_cast<const char*>(handle._part) - reinterpret_cast<const char*>(living);
            handle = HandleBase(reinterpret_cast<char*>(copy) + part, copy);
        } else if (type.Kind == ValueType::Record) {
            for (const Field& field : FieldsWithHandles(*type.Class))
                Redirect(*field.Type, static_cast<char*>(value) + field.Offset);
        } else if (type.Items) {
            Walk(type, value,
                [&](const void*, const void* item) { Redirect(*type.Item, const_cast<void*>(item)); });
        }
    }

    static const std::vector<Field>& FieldsWithHandles(const Table& table)
    {
        static std::unordered_map<const Table*, std::vector<Field>> known;
        const auto [entry, isNew] = known.try_emplace(&table);
        if (isNew) {
            std::vector<Field> fields;
            for (const Field& field : table.AllFields()) {
                const ValueType* type = field.Type;
                while (type->Item)
                    type = type->Item;
                if (type->Kind == ValueType::Handle
                    || (type->Kind == ValueType::Record && !FieldsWithHandles(*type->Class).empty()))
                    fields.push_back(field);
            }
            // Looked up anew, because the recursive calls may add entries and a rehash makes
            // iterators invalid. References to the stored vectors survive that.
            known[&table] = std::move(fields);
        }
        return known[&table];
    }

    std::vector<std::pair<Component*, Component*>> _components;
    std::vector<Living*> _marked;
};

Object& Instantiate(const Prefab& prefab, Object& parent, Start start)
{
    return Instantiate(prefab.Template(), parent, start);
}

Object& Instantiate(const Object& original, Object& parent, Start start)
{
    return parent.Adopt(Copier::Copy(original), start);
}

}
