/*
 * Turns presses, drags and arrow keys on a track into a part from 0 to 1, and shows that part by
 * the anchors of the knob. Track does the pointer work and hands the wanted start of the knob to
 * Choose, where Slider and ScrollBar each make a value of it; Portion is the way back. Slider
 * reports each change of its value through SetValue, ScrollBar only those that come through
 * Choose. Bar takes no input and just stretches its fill.
 */
#include "engine/canvas/Slider.h"

#include "engine/scene/Object.h"

#include <algorithm>
#include <cmath>

namespace engine {

void Track::Place(float start, float length)
{
    if (!_knob)
        return;
    engine::Rect& knob = Rect::Of(*_knob);
    Anchors anchors = knob.Anchors();
    (_isUpright ? anchors.Min.y : anchors.Min.x) = start;
    (_isUpright ? anchors.Max.y : anchors.Max.x) = start + length;
    knob.SetAnchors(anchors);
}

// The track is what the knob lies in.
float Track::PortionAt(const PointerEvent& event) const
{
    // Callers must have checked the knob. The result is not limited to 0 to 1, since the pointer
    // may leave the track; Choose clamps it.
    const engine::Rect& track = Rect::Of(*_knob->Parent());
    const glm::vec2 part = (track.FromScreen(event.Position) - track.Area().Corner()) / track.Area().Size();
    return _isUpright ? part.y : part.x;
}

void Track::OnPointerDown(PointerEvent& event)
{
    Control::OnPointerDown(event);
    if (!IsUsable() || !_knob)
        return;
    const engine::Rect& knob = Rect::Of(*_knob);
    const bool isOnKnob = knob.Area().Contains(knob.FromScreen(event.Position));
    const Anchors& anchors = knob.Anchors();
    const float length = _isUpright ? anchors.Max.y - anchors.Min.y : anchors.Max.x - anchors.Min.x;
    // On the knob the grip keeps it from jumping under the pointer. Beside it, the knob is centred
    // there: one 0.4 long, pressed for at 0.7, starts at 0.5.
    _grip = isOnKnob ? PortionAt(event) - Portion() : length / 2;
    Choose(PortionAt(event) - _grip);
}

void Track::OnDrag(PointerEvent& event)
{
    if (IsUsable() && _knob)
        Choose(PortionAt(event) - _grip);
}

bool Track::OnKey(const KeyPress& press)
{
    const Key less = _isUpright ? Key::Down : Key::Left, more = _isUpright ? Key::Up : Key::Right;
    if (!IsUsable() || (press.Key != less && press.Key != more))
        return false;
    Choose(Portion() + (press.Key == more ? KeyStep() : -KeyStep()));
    return true;
}

void Slider::Enabled()
{
    Control::Enabled();
    Show();
}

float Slider::Portion() const { return _most > _least ? (_value - _least) / (_most - _least) : 0; }

// One whole unit as a part of the range: limits of 0 and 4 give 0.25.
float Slider::KeyStep() const { return _isWhole && _most > _least ? 1 / (_most - _least) : 0.1f; }

void Slider::Choose(float part) { SetValue(_least + std::clamp(part, 0.0f, 1.0f) * (_most - _least)); }

void Slider::SetValue(float value)
{
    // std::clamp needs its upper bound not to be below its lower one, hence the max for limits in
    // the wrong order.
    value = std::clamp(_isWhole ? std::round(value) : value, _least, std::max(_least, _most));
    if (value == _value)
        return;
    _value = value;
    Show();
    OnChanged(value);
}

void Slider::SetLimits(float least, float most)
{
    _least = least;
    _most = most;
    // SetValue returns early if the value still fits, but its part has changed: 5 moves from 0.5
    // to 0.25 when the upper limit goes from 10 to 20.
    Show();
    SetValue(_value);
}

void Slider::Show()
{
    Place(Portion(), 0);
    if (_fill)
        Rect::Of(*_fill).SetAnchors({{0, 0}, _isUpright ? glm::vec2(1, Portion()) : glm::vec2(Portion(), 1)});
}

void ScrollBar::Enabled()
{
    Control::Enabled();
    Show();
}

void ScrollBar::Choose(float part)
{
    // The knob can only start between 0 and 1 - _seen. With 0.4 seen, a start of 0.3 is a value of
    // 0.5. A knob that fills the track cannot move, and the division would be by zero.
    const float value = _seen < 1 ? std::clamp(part / (1 - _seen), 0.0f, 1.0f) : 1;
    if (value == _value)
        return;
    SetValue(value);
    OnChanged(value);
}

void ScrollBar::SetValue(float value)
{
    if (value == _value)
        return;
    _value = value;
    Show();
}

void ScrollBar::SetSeen(float part)
{
    // The knob keeps at least a twentieth of the track, so that it can still be grasped in very
    // long content.
    part = std::clamp(part, 0.05f, 1.0f);
    if (part == _seen)
        return;
    _seen = part;
    Show();
}

void ScrollBar::Show() { Place(Portion(), _seen); }

void Bar::Enabled()
{
    // A value outside 0 to 1 makes SetValue see a change, so the fill is laid out even if the
    // value is the same.
    const float value = std::exchange(_value, -1.0f);
    SetValue(value);
}

void Bar::SetValue(float value)
{
    value = std::clamp(value, 0.0f, 1.0f);
    if (value == _value)
        return;
    _value = value;
    if (_fill)
        Rect::Of(*_fill).SetAnchors({{0, 0}, {value, 1}});
}

const Table Track::kTable =
    Describe<Track, Control>("Track", {{"IsUpright", &Track::_isUpright}, {"Knob", &Track::_knob}});

const Table Slider::kTable = Describe<Slider, Track>("Slider",
    {{"Least", &Slider::_least}, {"Most", &Slider::_most}, {"Value", &Slider::_value},
        {"IsWhole", &Slider::_isWhole}, {"Fill", &Slider::_fill}, {"OnChanged", &Slider::OnChanged}},
    {{"SetValue", &Slider::SetValue}});

const Table ScrollBar::kTable = Describe<ScrollBar, Track>("ScrollBar",
    {{"Value", &ScrollBar::_value}, {"Seen", &ScrollBar::_seen}, {"OnChanged", &ScrollBar::OnChanged}},
    {{"SetValue", &ScrollBar::SetValue}});

const Table Bar::kTable = Describe<Bar, Part>(
    "Bar", {{"Value", &Bar::_value}, {"Fill", &Bar::_fill}}, {{"SetValue", &Bar::SetValue}});

}
