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
//     # A window with a title, a button and a hidden row to copy.
//     TrophyWindow layer=UI + TrophyWindow Title=Header/Title Row=@Row
//         Header + Rect Anchors=top Height=80
//             Title < styles/Headline + Label Text="Trophies"
//         Row inactive
//             + Button
//                 OnClick=/:TrophyWindow.Select(3)
//
// A line is an object: its name, then words about it (inactive, static, tag=, layer=, at="x y z", turned="x y
// z", scale="x y z"). "< NAME" puts the whole of another prefab there; lines below change what it brought and
// add to it. "< styles/Headline" is the file styles/Headline.prefab, or else what is called Headline at the
// top of styles.prefab. Components follow behind a "+", in the same line or in deeper ones of their own,
// where their fields may go on in still deeper lines. One that an include brought is changed, also when it is
// of a class derived from the one that is named. Values with blanks stand in quotes, lists in [a, b], records
// in {Key=a Icon=b}. $name stands for a line "name = value" of content/styles/values.txt. A reference is a
// path from the object that holds it: "Header/Title", "../Row", "." itself, "/" the root of this text,
// "@Title" the only object of that name in it. Components are found there by the class that the field wants.
// A binding is "path:Component.Operation" or "path:Component.Operation(constant)", several parted by ";".
class Prefab {
public:
    // Returns content/NAME.prefab, which is read only once, or an empty Ref when there is no such file. A
    // mistake in it throws PrefabError.
    static Ref<Prefab> Load(const std::string& name);
    static bool Exists(const std::string& name);
    static Ref<Prefab> Parse(std::string_view text, const std::string& file = "text");

    explicit Prefab(std::unique_ptr<Object> root)
        : _root(std::move(root))
    {
    }

    // Returns the tree itself, to be looked at or copied. It is asleep and never part of a scene.
    const Object& Template() const { return *_root; }

private:
    std::unique_ptr<Object> _root;
};

// A kind of file besides prefabs that "<" takes in, such as models. The code that reads such files keeps one
// of these as a static object.
class TreeSource {
public:
    // Returns the tree of that name, which is asleep and lives to the end of the run, or null.
    using Finder = const Object* (*)(const std::string& name);
    explicit TreeSource(Finder find);

    static const Object* Find(const std::string& name); // Asks all sources.
};

// A Hidden copy is switched off before anything of it is enabled, but its active objects are created, so that
// it can be filled before it is shown. Of an Asleep one nothing is created until the scene loader wakes it.
enum class Start { Active, Hidden, Asleep };

// Returns a new copy below `parent`, which owns it. References within the tree point into the copy, and those
// to the outside stay.
Object& Instantiate(const Prefab& prefab, Object& parent, Start start = Start::Active);
Object& Instantiate(const Object& original, Object& parent, Start start = Start::Active);

}
