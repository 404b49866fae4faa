/*
 * Keeps a toggle's state, the objects that show it and its group in step. A click or submit goes
 * through Press, which will not switch off the toggle that is on in a group that may not be empty.
 * SetOn then stores the state, switches off the others and calls OnChanged last, while
 * SetOnSilently only stores and shows.
 */
#include "engine/canvas/Toggle.h"

namespace engine {

Toggle* ToggleGroup::Active() const
{
    for (const Handle<Toggle>& toggle : _toggles) {
        if (toggle && toggle->IsOn())
            return toggle.Get();
    }
    return nullptr;
}

void Toggle::Created()
{
    if (_group)
        _group->_toggles.emplace_back(this);
}

void Toggle::Destroyed() { SetGroup(nullptr); }

void Toggle::SetGroup(ToggleGroup* group)
{
    if (_group)
        std::erase(_group->_toggles, Handle<Toggle>(this));
    _group = group;
    if (group)
        group->_toggles.emplace_back(this);
}

void Toggle::Enabled()
{
    Control::Enabled();
    // Brings _on and _off in line with the described state, without telling OnChanged.
    SetOnSilently(_isOn);
}

void Toggle::Press()
{
    if (!IsUsable() || (_isOn && _group && !_group->MayBeEmpty))
        return;
    SetOn(!_isOn);
}

void Toggle::SetOn(bool isOn)
{
    if (isOn == _isOn)
        return;
    SetOnSilently(isOn);
    if (isOn && _group) {
        // A copy is walked, because the OnChanged of another toggle runs inside the loop and may
        // change the group's list.
        const std::vector<Handle<Toggle>> others = _group->_toggles;
        for (const Handle<Toggle>& other : others) {
            if (other && other.Get() != this)
                other->SetOn(false);
        }
    }
    OnChanged(isOn);
}

void Toggle::SetOnSilently(bool isOn)
{
    _isOn = isOn;
    if (_on)
        _on->SetActive(isOn);
    if (_off)
        _off->SetActive(!isOn);
}

const Table ToggleGroup::kTable =
    Describe<ToggleGroup, Component>("ToggleGroup", {{"MayBeEmpty", &ToggleGroup::MayBeEmpty}});

const Table Toggle::kTable = Describe<Toggle, Control>("Toggle",
    {{"IsOn", &Toggle::_isOn}, {"Group", &Toggle::_group}, {"On", &Toggle::_on}, {"Off", &Toggle::_off},
        {"OnChanged", &Toggle::OnChanged}},
    {{"SetOn", &Toggle::SetOn}});

}
