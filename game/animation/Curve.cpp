#include "animation/Curve.h"

#include "engine/movement/Clip.h"

namespace animation {

Curve::Curve(std::string_view keys)
    : _keys(keys)
{
    if (!keys.empty())
        _clip = engine::Clip::Parse(":position.x " + _keys, "a curve");
}

float Curve::Length() const { return _clip ? _clip->Tracks.front().Times.back() : 0; }

float Curve::At(float time) const { return _clip ? _clip->Tracks.front().At(time).x : 0; }

}

bool engine::Form<animation::Curve>::Read(std::string_view text, animation::Curve& value)
{
    try {
        value = animation::Curve(text);
        return true;
    } catch (const MovementError&) {
        return false;
    }
}
