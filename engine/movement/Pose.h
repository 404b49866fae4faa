#pragma once

#include "engine/base/Ref.h"
#include "engine/movement/Clip.h"

#include <vector>

namespace engine {

// The values that clips move on one object and below it. What no clip of the moment mentions returns to what
// it was before.
class Pose {
public:
    // Finds what the clip moves. To be called whenever it begins to play: objects may have come and gone.
    void Prepare(Object& root, const Ref<Clip>& clip);

    // Mixes in a prepared clip at this moment; the weights of one pose sum up to 1.
    void Add(const Clip& clip, float seconds, float weight);
    // Puts the mixture on the objects: wholly, or only so far on the way from what Hold found.
    void Show(float part = 1);
    // Remembers how everything stands now.
    void Hold();

private:
    struct Value {
        PropertyName Name;
        engine::Property Property;
        glm::vec4 Original{0}, Held{0}, Sum{0};
        float Weight = 0;
        bool IsMoved = false; // away from the original
        bool IsMissed = false; // there was none, and that was told
    };
    struct Binding {
        Ref<engine::Clip> Clip;
        std::vector<size_t> Values; // one a track
    };

    size_t FindOrAdd(const PropertyName& name);

    std::vector<Value> _values;
    std::vector<Binding> _bindings;
};

}
