#pragma once

#include "engine/base/Asset.h"
#include "engine/scene/Object.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

// A mistake in a prefab text: "content/ui/Button.prefab:12: Label has no field 'Txt'".
struct PrefabError : Error {
    using Error::Error;
};

// A tree of objects written as text and copied into scenes.
//
//     # A window with a title and a button.
//     TrophyWindow layer=UI
//         + Rect Anchors=stretch
//         + TrophyWindow Title=Header/Title
//         Header
//             + Rect Size="1280 80"
//             Title < styles/Headline            includes another prefab here
//                 + Label Text="Trophies"        and changes what it brought
//         Row inactive
//             + Button OnClick=/:TrophyWindow.Select(3)
//
// A line is an object: its name, what it includes after "<", and words for it (inactive, static, tag=,
// layer=, at="x y z", turned="x y z", scale=). A line that begins with "+" is a component with its fields,
// which may go on in deeper lines of "Name=value". Values with blanks stand in quotes; lists in [ ], records
// in { }; $name is a value that content/styles/values names. References are paths from the object that holds
// them: "Header/Title", "../Row", "." for itself, "/" for the root, "@Title" for the only object of that name
// in this file. A Handle to a component finds it on the object by its class.
class Prefab {
public:
    // From content/NAME.prefab; kept once read. Empty when there is no such file.
    static Ref<Prefab> Load(const std::string& name);
    static bool Exists(const std::string& name);
    static Ref<Prefab> Parse(std::string_view text, const std::string& file = "text");

    // The tree itself: asleep, never part of a scene, to look at or to copy.
    Object& Template() const { return *_root; }

private:
    std::unique_ptr<Object> _root;
};

enum class Start { Active, Hidden };

// A copy below `parent`. References inside the tree point into the copy, those to the outside stay. Hidden:
// the root is switched off before anything of it is enabled; what is active below it is still created, so
// that it can be filled.
Object& Instantiate(const Prefab& prefab, Object& parent, Start start = Start::Active);
Object& Instantiate(const Object& original, Object& parent, Start start = Start::Active);

}
