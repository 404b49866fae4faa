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
    // content/NAME.prefab, read once; empty when there is no such file. Mistakes in it throw PrefabError.
    static Ref<Prefab> Load(const std::string& name);
    static bool Exists(const std::string& name);
    static Ref<Prefab> Parse(std::string_view text, const std::string& file = "text");

    explicit Prefab(std::unique_ptr<Object> root)
        : _root(std::move(root))
    {
    }

    // The tree itself: asleep, never part of a scene; to look at or to copy.
    const Object& Template() const { return *_root; }

private:
    std::unique_ptr<Object> _root;
};

// A kind of file besides prefabs that "<" takes in, such as models. Who reads them keeps one as a static
// object.
class TreeSource {
public:
    // The tree of that name: asleep, and kept to the end. Null when there is none.
    using Finder = const Object* (*)(const std::string& name);
    explicit TreeSource(Finder find);

    static const Object* Find(const std::string& name); // in all of them
};

// Hidden: the copy is switched off before anything of it is enabled, but what is active below it is created,
// so that it can be filled before it is shown. Asleep: not even that; the scene loader wakes it.
enum class Start { Active, Hidden, Asleep };

// A copy below `parent`. References inside the tree point into the copy, those to the outside stay.
Object& Instantiate(const Prefab& prefab, Object& parent, Start start = Start::Active);
Object& Instantiate(const Object& original, Object& parent, Start start = Start::Active);

}
