/*
 * Turns prefab texts into object trees and keeps the loaded ones by name. Apply goes through the
 * lines, makes or finds objects and components and notes each field value as an Assignment; once
 * the tree stands, Assign reads the values by the type of their field. Included texts are applied
 * before the lines of the text that includes them, so the outer text has the last word. The tree
 * stays asleep while it is built, and mistakes end the build with an error that names the place.
 */
#include "engine/scene/Prefab.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/scene/Operations.h"
#include "engine/scene/PrefabText.h"

#include <fmt/format.h>

#include <map>
#include <set>

namespace engine {

// Builds the tree that a prefab text tells of: all objects and components first, then the fields, because
// references need the whole tree.
class PrefabBuilder {
public:
    static std::unique_ptr<Object> Build(const PrefabText& text)
    {
        PrefabBuilder builder;
        auto root = std::make_unique<Object>(text.Root.Name);
        builder.Apply(text.Root, *root, *root, 0);
        // The order matters: if an include sets a field and the outer text sets it again, the
        // outer value comes later and stays.
        for (const Assignment& assignment : builder._assignments)
            builder.Assign(assignment);
        return root;
    }

private:
    // Points into the parsed texts, which must live until the last Assign is done.
    struct Assignment {
        const PrefabLine* line;
        const PrefabLine::Word* word;
        Component* component;
        Object* scope; // the root of the text that says it

        [[noreturn]] void Fail(const std::string& message) const
        {
            throw PrefabError(fmt::format("{}:{}: {}", *line->File, word->Number, message));
        }
    };

    void Apply(const PrefabLine& line, Object& object, Object& scope, int depth)
    {
        constexpr int kDeepest = 32;
        // Depth rises with each include and also with each level of children; 32 is still
        // accepted, 33 fails.
        if (depth > kDeepest)
            line.Fail("prefabs include each other without end");
        for (const std::string& name : line.Includes) {
            if (const auto included = PrefabText::Load(name))
                Apply(included->Root, object, object, depth + 1);
            else if (const Object* tree = TreeSource::Find(name))
                Instantiate(*tree, object, Start::Asleep);
            else
                line.Fail("there is no prefab or model '" + name + "'");
        }
        // After the includes, so these words override theirs, and before the children, because
        // AddChild passes the layer on.
        for (const PrefabLine::Word& word : line.Words)
            Describe(line, word, object);

        // Children that an include brought are changed by their name; within one text equal names are
        // siblings.
        const size_t brought = object.Children().size();
        std::set<std::string> changed;
        for (const PrefabLine& below : line.Below) {
            if (below.IsComponent) {
                ApplyComponent(below, object, scope);
                continue;
            }
            Object* child = nullptr;
            for (size_t i = 0; i < brought && !child; ++i) {
                // The set lets each name match once. If an include brought one "Row" and this text
                // has two lines "Row", the first changes the existing one and the second adds a
                // sibling.
                if (object.Children()[i]->Name == below.Name && changed.insert(below.Name).second)
                    child = object.Children()[i].get();
            }
            Apply(below, child ? *child : object.AddChild(below.Name), scope, depth + 1);
        }
    }

    static void Describe(const PrefabLine& line, const PrefabLine::Word& word, Object& object)
    {
        // The "=" keeps flags and settings apart: "static" is a flag, while "tag" without a value
        // is refused.
        const std::string what = word.Key.empty() ? word.Value : word.Key + "=";
        const auto vector = [&] {
            glm::vec3 value(0);
            if (!Form<glm::vec3>::Read(word.Value, value))
                line.Fail(fmt::format("'{}' is no vector", word.Value));
            return value;
        };
        if (what == "inactive" || what == "active")
            object.SetActive(what == "active");
        else if (what == "static")
            object.IsStatic = true;
        else if (what == "tag=")
            object.Tag = word.Value;
        else if (what == "layer=")
            object.SetLayer(word.Value);
        else if (what == "at=")
            object.Transform().SetLocalPosition(vector());
        else if (what == "turned=")
            object.Transform().SetLocalAngles(vector());
        else if (what == "scale=")
            object.Transform().SetLocalScale(vector());
        else
            line.Fail(fmt::format("'{}' means nothing for an object", what));
    }

    void ApplyComponent(const PrefabLine& line, Object& object, Object& scope)
    {
        const Table* table = Table::Find(line.Name);
        if (!table || !table->DerivesFrom(Component::kTable))
            line.Fail(fmt::format("there is no component '{}'", line.Name));
        Component* component = nullptr;
        for (const auto& there : object.Components()) {
            // A component of the named class or of one derived from it is changed instead of
            // adding another, so a line can name a base of what an include brought. With several
            // matches the last one is taken.
            if (there->GetTable().DerivesFrom(*table))
                component = there.get();
        }
        if (!component)
            component = &object.AddComponent(*table);
        for (const PrefabLine::Word& word : line.Words) {
            const Assignment assignment{&line, &word, component, &scope};
            if (word.Key.empty() && word.Value == "disabled")
                component->SetEnabled(false);
            else if (word.Key.empty())
                assignment.Fail(fmt::format("'{}' should be a field as Name=value", word.Value));
            else if (!table->FindField(word.Key))
                assignment.Fail(fmt::format("{} has no field '{}'", line.Name, word.Key));
            else
                _assignments.push_back(assignment);
        }
    }

    void Assign(const Assignment& assignment)
    {
        // Looked up in the component's own table, not in the class that the line names: the offset
        // has to count from the start of the whole object, where a base may lie further in.
        const Field& field = *assignment.component->GetTable().FindField(assignment.word->Key);
        char* const start = static_cast<char*>(dynamic_cast<void*>(assignment.component));
        Read(assignment, *field.Type, assignment.word->Value, start + field.Offset);
    }

    void Read(const Assignment& from, const ValueType& type, std::string text, void* value)
    {
        // Replaced once: a style value that itself starts with "$" is not looked up again. Items
        // of lists, maps and records come through here too, so each can be a style value.
        if (text.starts_with('$')) {
            const std::string* named = FindStyleValue(std::string_view(text).substr(1));
            if (!named)
                from.Fail(fmt::format("content/styles/values.txt has no '{}'", text.substr(1)));
            text = *named;
        }
        if (type.Kind == ValueType::Handle) {
            // An empty text leaves the handle as it was.
            if (!text.empty())
                ReadReference(from, type, text, value);
        } else if (type.Class == &Binding::kTable) {
            ReadBinding(from, text, *static_cast<Binding*>(value));
        } else if (type.Kind == ValueType::List) {
            ReadList(from, type, text, value);
        } else if (type.Kind == ValueType::Map) {
            ReadMap(from, type, text, value);
        } else if (type.Kind == ValueType::Record) {
            ReadRecord(from, *type.Class, text, value);
        } else if (!ReadText(type, text, value)) {
            from.Fail(fmt::format(
                "{}='{}' is no value that fits: it should be {}", from.word->Key, text, Wanted(type)));
        }
    }

    static std::string Wanted(const ValueType& type)
    {
        if (type.Kind == ValueType::Optional)
            return Wanted(*type.Item);
        if (type.Kind == ValueType::Own)
            return TypeName(*type.Type);
        if (type.Kind == ValueType::Bool)
            return "true or false";
        if (type.Kind == ValueType::Real)
            return "a number";
        if (type.Kind != ValueType::Enum)
            return "a whole number in its range";
        std::string names;
        for (const EnumInfo::Member& member : type.Names().Members())
            names += (names.empty() ? "one of " : ", ") + member.Name;
        return names;
    }

    static std::string Inside(const Assignment& from, std::string_view text, char open, char close)
    {
        // The test of the size comes first, as front and back need a text that is not empty.
        if (text.size() < 2 || text.front() != open || text.back() != close)
            from.Fail(fmt::format("{} should stand in {} {}", from.word->Key, open, close));
        return std::string(text.substr(1, text.size() - 2));
    }

    void ReadList(const Assignment& from, const ValueType& type, const std::string& text, void* list)
    {
        const std::vector<std::string> items = SplitOutside(Inside(from, text, '[', ']'), ',');
        // A list given by an outer text replaces the one from an include and does not add to it.
        type.Items->Clear(list);
        for (size_t i = 0; i < items.size(); ++i)
            type.Items->Add(list, nullptr, nullptr);
        size_t next = 0; // all are there: none moves any more
        Walk(type, list, [&](const void*, const void* item) {
            // Relies on Walk visiting the items in the order of the list.
            Read(from, *type.Item, Unquoted(items[next++]), const_cast<void*>(item));
        });
    }

    void ReadMap(const Assignment& from, const ValueType& type, const std::string& text, void* map)
    {
        type.Items->Clear(map);
        for (const std::string& part : SplitOutside(Inside(from, text, '{', '}'), ' ')) {
            const size_t equals = part.find('=');
            struct Key {
                const ValueType* type;
                std::string text;
                bool good = false;
            } key{type.Key, part.substr(0, equals)};
            // The key has to be read while the entry is made, so the callback writes it in place
            // and reports through the context whether the text was good.
            void* item = type.Items->Add(map, &key, [](void* context, void* newKey) {
                Key& wanted = *static_cast<Key*>(context);
                wanted.good = ReadText(*wanted.type, wanted.text, newKey);
            });
            // Has to stand before the value is cut out: without "=", equals + 1 would wrap to 0
            // and the whole part would pass as the value.
            if (!key.good || equals == std::string::npos)
                from.Fail(fmt::format("'{}' should be key=value", part));
            Read(from, *type.Item, Unquoted(std::string_view(part).substr(equals + 1)), item);
        }
    }

    void ReadRecord(const Assignment& from, const Table& table, const std::string& text, void* record)
    {
        // Nothing is cleared first, so fields that the text leaves out keep their values.
        for (const std::string& part : SplitOutside(Inside(from, text, '{', '}'), ' ')) {
            const size_t equals = part.find('=');
            const Field* field = table.FindField(part.substr(0, equals));
            if (!field || equals == std::string::npos)
                from.Fail(fmt::format("{} has no field '{}'", table.Name, part.substr(0, equals)));
            Read(from, *field->Type, Unquoted(std::string_view(part).substr(equals + 1)),
                static_cast<char*>(record) + field->Offset);
        }
    }

    static Object& FindObject(const Assignment& from, std::string_view path)
    {
        // Without a prefix, the path starts at the object that holds the component.
        Object* object = &from.component->GetObject();
        if (path.starts_with('/')) {
            object = from.scope;
        } else if (path.starts_with('@')) {
            // For "@Title/Icon" end is 6: the name is "Title" and "/Icon" remains, whose empty
            // first step FindChild skips. Without a slash the name takes the whole path, and the
            // object found is the answer.
            const size_t end = std::min(path.find('/'), path.size());
            std::vector<Object*> found;
            Collect(*from.scope, path.substr(1, end - 1), found);
            // The name must be unique within the scope; none and several both fail.
            if (found.size() != 1)
                from.Fail(fmt::format("{} objects are called '{}'", found.size(), path.substr(1, end - 1)));
            object = found[0];
            path.remove_prefix(end);
        }
        object = object->FindChild(path);
        if (!object)
            from.Fail(fmt::format("{}: there is no object '{}'", from.word->Key, path));
        return *object;
    }

    static void Collect(Object& object, std::string_view name, std::vector<Object*>& found)
    {
        // The root of the scope can be found as well.
        if (object.Name == name)
            found.push_back(&object);
        for (const auto& child : object.Children())
            Collect(*child, name, found);
    }

    static void ReadReference(
        const Assignment& from, const ValueType& type, std::string_view path, void* handle)
    {
        Object& object = FindObject(from, path);
        // The object itself is tried first, then its components in their order; the first that the
        // handle accepts is taken.
        if (type.Bind(handle, &object))
            return;
        for (const auto& component : object.Components()) {
            if (type.Bind(handle, component.get()))
                return;
        }
        from.Fail(fmt::format(
            "{}: nothing on '{}' is of the class {}", from.word->Key, path, TypeName(*type.Target)));
    }

    static void ReadBinding(const Assignment& from, const std::string& text, Binding& binding)
    {
        binding.Calls.clear();
        for (const std::string& part : SplitOutside(text, ';')) {
            // In "Panel:Window.Open(3)" the bracket is at 17, the colon at 5 and the dot at 12,
            // which gives "Panel", "Window", "Open" and the constant "3". Without a bracket the
            // end of the text takes its place.
            const size_t bracket = std::min(part.find('('), part.size());
            // Searched backwards from the bracket, so a colon within the constant is not taken for
            // the separator.
            const size_t colon = part.rfind(':', bracket);
            // Starts at the colon, because the path may contain dots, as in
            // "../Panel:Window.Open".
            const size_t dot = part.find('.', colon == std::string::npos ? 0 : colon);
            if (colon == std::string::npos || dot >= bracket)
                from.Fail(fmt::format("'{}' should be path:Component.Operation", part));
            Object& object = FindObject(from, std::string_view(part).substr(0, colon));
            const std::string className = part.substr(colon + 1, dot - colon - 1);
            const Table* table = Table::Find(className);

            Binding::Call call;
            call.Operation = part.substr(dot + 1, bracket - dot - 1);
            call.HasConstant = bracket < part.size();
            if (call.HasConstant)
                call.Constant = Unquoted(Inside(from, std::string_view(part).substr(bracket), '(', ')'));
            for (const auto& component : object.Components()) {
                // An unknown class gives no table, so no target is found and the check below
                // reports it.
                if (table && component->GetTable().DerivesFrom(*table))
                    call.Target = component.get();
            }
            if (!call.Target)
                from.Fail(fmt::format("there is no {} on '{}'", className, object.Name));
            // Only the name is checked here. Whether the control's value fits shows when the
            // binding is invoked.
            if (!HasOperation(call.Target->GetTable(), call.Operation))
                from.Fail(fmt::format("{} has no operation '{}'", className, call.Operation));
            // A constant is known already, so one that does not fit fails the build and not the
            // first use.
            if (call.HasConstant && !TakesConstant(call))
                from.Fail(fmt::format("{}.{} does not take '{}'", className, call.Operation, call.Constant));
            binding.Calls.push_back(call);
        }
    }

    std::vector<Assignment> _assignments;
};

static std::vector<TreeSource::Finder>& TreeFinders()
{
    // A static inside the function exists as soon as it is first asked for, so a TreeSource can
    // register during static initialization, whatever the order of the source files.
    static std::vector<TreeSource::Finder> finders;
    return finders;
}

TreeSource::TreeSource(Finder find) { TreeFinders().push_back(find); }

const Object* TreeSource::Find(const std::string& name)
{
    // Finders are asked in the order they registered, and the first tree found is taken.
    for (const Finder find : TreeFinders()) {
        if (const Object* tree = find(name))
            return tree;
    }
    return nullptr;
}

Ref<Prefab> Prefab::Load(const std::string& name)
{
    // Never taken apart: objects must not outlive what handles stand on.
    static auto& known = *new std::map<std::string, Ref<Prefab>>;
    const auto found = known.find(name);
    // Each later call for a name gets the same Prefab, so its template is shared.
    if (found != known.end())
        return found->second;
    const auto text = PrefabText::Load(name);
    // A missing text is not remembered and is looked for again next time. The right side of the
    // assignment runs first, so a build that throws leaves no empty entry in the map.
    return text ? known[name] = MakeRef<Prefab>(PrefabBuilder::Build(*text)) : Ref<Prefab>();
}

bool Prefab::Exists(const std::string& name) { return content::Exists(name + ".prefab"); }

Ref<Prefab> Prefab::Parse(std::string_view text, const std::string& file)
{
    // The result is not kept by name: each call builds anew. The parsed text is a temporary that
    // lives until the end of the statement, long enough for the assignments that point into it.
    return MakeRef<Prefab>(PrefabBuilder::Build(*PrefabText::Parse(text, file)));
}

}
