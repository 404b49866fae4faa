/*
 * Mixes the values of several clips and puts the result on the objects. Prepare gives each track a
 * place in _values, which tracks of other clips with the same property share, so their shares add
 * up there. For a frame, Add is called for each playing clip and Show then writes the sums and
 * empties them. Hold takes the snapshot from which a partial Show starts.
 */
#include "engine/movement/Pose.h"

#include "engine/base/Log.h"

#include <algorithm>

namespace engine {
namespace {

// The same rotation has two forms: the one that is nearer to `other`.
glm::vec4 Near(const Property& property, const glm::vec4& value, const glm::vec4& other)
{
    // Mixing forms that point away from each other would nearly cancel out or turn the long way
    // round.
    return property.IsRotation() && glm::dot(value, other) < 0 ? -value : value;
}

}

void Pose::Prepare(Object& root, const Ref<Clip>& clip)
{
    auto binding = std::ranges::find(_bindings, clip, &Binding::Clip);
    if (binding == _bindings.end()) {
        binding = _bindings.insert(_bindings.end(), Binding{clip, {}});
        for (const Clip::Track& track : clip->Tracks)
            binding->Values.push_back(FindOrAdd(track.Property));
    }
    for (const size_t place : binding->Values) {
        Value& value = _values[place];
        if (!value.Property.IsAlive()) {
            value.Property = Property::Find(root, value.Name);
            value.IsMoved = false;
            // Skeletons may lack a bone, but a path is a promise.
            if (!value.Property.IsAlive() && !value.Name.Path.starts_with('@') && !value.IsMissed) {
                value.IsMissed = true;
                const char* component = value.Name.Class ? value.Name.Class->Name : "";
                Log(LogKind::Warning,
                    root.Path() + " has no '" + value.Name.Path + ":" + component + "' for clip "
                        + clip->Name);
            }
        }
        // A value still moved by a clip keeps its old original; otherwise the animated state would
        // be taken for it.
        if (value.Property.IsAlive() && !value.IsMoved)
            value.Original = value.Property.Get();
    }
}

size_t Pose::FindOrAdd(const PropertyName& name)
{
    const size_t place = std::ranges::find(_values, name, &Value::Name) - _values.begin();
    if (place == _values.size())
        _values.push_back({name, {}});
    return place;
}

void Pose::Add(const Clip& clip, float seconds, float weight)
{
    // The clip must have been prepared, since its binding is used without a check.
    const auto binding =
        std::ranges::find_if(_bindings, [&](const Binding& bound) { return bound.Clip.Get() == &clip; });
    for (size_t i = 0; i < clip.Tracks.size(); ++i) {
        Value& value = _values[binding->Values[i]];
        value.Sum += Near(value.Property, clip.Tracks[i].At(seconds), value.Sum) * weight;
        value.Weight += weight;
    }
}

void Pose::Hold()
{
    for (Value& value : _values) {
        if (value.Property.IsAlive())
            value.Held = value.Property.Get();
    }
}

void Pose::Show(float part)
{
    for (Value& value : _values) {
        const float weight = std::exchange(value.Weight, 0.0f);
        glm::vec4 sum = std::exchange(value.Sum, glm::vec4(0));
        // With weight 0 a moved value still goes on, to be led back to its original.
        if (!value.Property.IsAlive() || (weight == 0 && !value.IsMoved))
            continue;
        // Clips with a total weight of 0.25 leave 0.75 to the original. The limit just below 1
        // forgives rounding in the sum.
        if (weight < 0.999f)
            sum += Near(value.Property, value.Original, sum) * (1 - weight);
        if (part < 1)
            sum = glm::mix(Near(value.Property, value.Held, sum), sum, part);
        // A weighted sum of unit quaternions is usually shorter than 1.
        if (value.Property.IsRotation())
            sum = glm::normalize(sum);
        value.Property.Set(sum);
        // Without a clip the value counts as moved until a full Show has put the original back;
        // after that it is left alone.
        value.IsMoved = weight > 0 || part < 1;
    }
}

}
