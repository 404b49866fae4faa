#pragma once

#include "engine/base/Ref.h"
#include "engine/movement/Ease.h"
#include "engine/movement/Property.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A mistake in the text of a clip or state machine: "content/clips/popup/open.clip:3: ...".
struct MovementError : Error {
    using Error::Error;
};

// How values of an object, and of those below it, run over some seconds; and what is called on the way.
//
//     # A popup opens.
//     length 0.4                                   else until the last key
//     loop                                         else it ends
//     :CanvasGroup.Alpha   0 0, 0.2 1              time and value, ...
//     Body:scale           0 0.8, 0.4 1 BackOut    reached by this curve; None: at a jump
//     at 0.4 OnOpened                              an operation of the object's components
//     at 0.1 PlaySound(swoosh)
//
// "from models/footballer#Kick" takes over a clip of a model, to give it events.
class Clip {
public:
    struct Track {
        PropertyName Property;
        std::vector<float> Times; // seconds, rising
        std::vector<glm::vec4> Values; // one a time
        std::vector<Ease> Ways; // to each of them; none at all: Linear

        glm::vec4 At(float seconds) const;
    };

    struct Event {
        float Time = 0;
        std::string Operation;
        std::string Constant; // its argument
        bool HasConstant = false;
    };

    std::string Name;
    float Length = 0; // seconds, never 0
    float FrameRate = 30;
    bool Loops = false;
    std::vector<Track> Tracks;
    std::vector<Event> Events; // by time

    // From content/clips/NAME.clip, or "models/footballer#Run" from a model; kept once read. Empty when there
    // is none.
    static Ref<Clip> Load(const std::string& name);
    static bool Exists(const std::string& name);
    static Ref<Clip> Parse(std::string_view text, const std::string& file = "text");
};

}
