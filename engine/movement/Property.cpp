/*
 * Finds values by names such as ":angles.z" and reads and writes them as up to four numbers. Parse
 * checks a name without needing an object, and Find then looks up the object or component and
 * holds it by a handle that notices its end. Get and Set may be called only while the property is
 * alive. A single part travels in x, whichever part of the whole it is.
 */
#include "engine/movement/Property.h"

#include "engine/base/Vectors.h"
#include "engine/canvas/Rect.h"

#include <algorithm>

namespace engine {
namespace {

using Kind = PropertyName::Kind;

// How many numbers the field is made of; 0 when it cannot be moved.
uint8_t CountNumbers(const ValueType& type)
{
    if (type.Kind == ValueType::Real && type.Size == sizeof(float))
        return 1;
    // These consist of floats alone, so the size tells the count: a vec3 of 12 bytes has 3.
    for (const ValueType* moved : {ValueTypeOf<glm::vec2>(), ValueTypeOf<glm::vec3>(),
             ValueTypeOf<glm::vec4>(), ValueTypeOf<Colour>()}) {
        if (*type.Type == *moved->Type)
            return moved->Size / sizeof(float);
    }
    return 0;
}

// Goes depth first: all that is below one child comes before the next child. The object itself is
// not considered.
Object* FindBelow(Object& object, std::string_view name)
{
    for (const auto& child : object.Children()) {
        if (child->Name == name)
            return child.get();
        if (Object* found = FindBelow(*child, name))
            return found;
    }
    return nullptr;
}

}

PropertyName PropertyName::Parse(std::string_view text)
{
    // The last colon counts, so the path may contain others.
    const size_t colon = text.rfind(':');
    if (colon == text.npos)
        throw ArgumentError("'" + std::string(text) + "' lacks its ':'");
    PropertyName name;
    name.Path = text.substr(0, colon);
    std::string_view rest = text.substr(colon + 1);

    // "angles.z" ends in a dot and a part: First becomes 2 and "angles" remains. Any other last
    // letter stays, as it may belong to a field's name.
    if (rest.size() > 2 && rest[rest.size() - 2] == '.') {
        const size_t part = std::string_view("xyzw").find(rest.back());
        if (part != rest.npos) {
            name.First = static_cast<uint8_t>(part);
            rest.remove_suffix(2);
        }
    }
    // True when a part was cut off: in ":angles.z", 6 + 0 + 1 is less than 9.
    const bool partly = rest.size() + colon + 1 < text.size();

    uint8_t parts = 3;
    if (rest == "position") {
        name.Is = Kind::Position;
    } else if (rest == "angles") {
        name.Is = Kind::Angles;
    } else if (rest == "scale") {
        name.Is = Kind::Scale;
    } else if (rest == "offset") {
        name.Is = Kind::Offset;
        parts = 2;
    } else if (rest == "rotation" && !partly) {
        // "rotation.x" does not come in here but ends in the last branch, where the missing dot
        // makes it an error; one number of a quaternion cannot be moved alone.
        name.Is = Kind::Rotation;
        parts = 4;
    } else {
        const size_t dot = rest.find('.');
        name.Is = Kind::Field;
        name.Class = Table::Find(rest.substr(0, dot));
        if (!name.Class || dot == rest.npos)
            throw ArgumentError("'" + std::string(rest) + "' is no component and field");
        name.Field = rest.substr(dot + 1);
        const engine::Field* field = name.Class->FindField(name.Field);
        parts = field ? CountNumbers(*field->Type) : 0;
        if (parts == 0)
            throw ArgumentError(std::string(name.Class->Name) + " has no '" + name.Field + "' that can move");
    }
    // ":offset.z" asks for part 2 of a value that has only parts 0 and 1.
    if (name.First >= parts)
        throw ArgumentError("'" + std::string(text) + "' has no such part");
    name.Parts = partly ? 1 : parts;
    return name;
}

Property Property::Find(Object& from, const PropertyName& name)
{
    Object* object =
        name.Path.starts_with('@') ? FindBelow(from, name.Path.substr(1)) : from.FindChild(name.Path);
    // Without an owner it is not alive, which is how a missing object or component is reported.
    Property property;
    if (!object)
        return property;
    property._kind = name.Is;
    property._first = name.First;
    property._parts = name.Parts;
    if (name.Is == Kind::Offset) {
        property._owner = Handle<Living>(&Rect::Of(*object));
        return property;
    }
    if (name.Is != Kind::Field) {
        property._owner = Handle<Living>(object);
        return property;
    }
    for (const auto& component : object->Components()) {
        // A component of a derived class serves as well, and the offset comes from its own table.
        // The first match wins.
        if (component->GetTable().DerivesFrom(*name.Class)) {
            property._owner = Handle<Living>(component.get());
            property._offset = component->GetTable().FindField(name.Field)->Offset;
            break;
        }
    }
    return property;
}

float* Property::FieldNumbers() const
{
    // The cast to void* yields the start of the complete object, from which the offset counts; the
    // Living part need not lie there.
    return reinterpret_cast<float*>(static_cast<char*>(dynamic_cast<void*>(_owner.Get())) + _offset);
}

// Only for kinds whose owner is the object; that of an offset or a field is a Rect or a component,
// and this cast would be wrong.
Transform& Property::Place() const { return static_cast<Object&>(*_owner).Transform(); }

glm::vec4 Property::GetWhole() const
{
    glm::vec4 all{0};
    switch (_kind) {
    case Kind::Position:
        all = ToNumbers(Place().LocalPosition());
        break;
    case Kind::Rotation: {
        const glm::quat& turn = Place().LocalRotation();
        all = {turn.x, turn.y, turn.z, turn.w};
        break;
    }
    case Kind::Angles:
        all = ToNumbers(Place().LocalAngles());
        break;
    case Kind::Scale:
        all = ToNumbers(Place().LocalScale());
        break;
    case Kind::Offset:
        all = ToNumbers(static_cast<Rect&>(*_owner).Position());
        break;
    case Kind::Field:
        // Reads no further than the last number needed: 3 for a whole vec3, 2 for its y alone.
        // What lies behind the field is not touched.
        std::copy_n(FieldNumbers(), _first + _parts, &all.x);
        break;
    }
    return all;
}

glm::vec4 Property::Get() const
{
    const glm::vec4 all = GetWhole();
    return _parts == 1 ? ToNumbers(all[_first]) : all;
}

void Property::Set(const glm::vec4& value) const
{
    glm::vec4 all = value;
    if (_parts == 1) {
        // A setter takes the whole value, so the other parts are read first and written back as
        // they were. For ":angles.z" value.x goes to all[2].
        all = GetWhole();
        all[_first] = value.x;
    }
    switch (_kind) {
    case Kind::Position:
        Place().SetLocalPosition(all);
        break;
    case Kind::Rotation:
        // The constructor of glm::quat takes w first, while the numbers here have it last.
        Place().SetLocalRotation(glm::quat(all.w, all.x, all.y, all.z));
        break;
    case Kind::Angles:
        Place().SetLocalAngles(all);
        break;
    case Kind::Scale:
        Place().SetLocalScale(all);
        break;
    case Kind::Offset:
        static_cast<Rect&>(*_owner).SetPosition(all);
        break;
    case Kind::Field: {
        float* const numbers = FieldNumbers();
        const int count = _first + _parts;
        // The component hears of a change only when a number differs, so a clip that holds a value
        // still does not cause an update each frame.
        if (!std::equal(numbers, numbers + count, &all.x)) {
            std::copy_n(&all.x, count, numbers);
            static_cast<Component&>(*_owner).FieldsChanged();
        }
        break;
    }
    }
}

}
