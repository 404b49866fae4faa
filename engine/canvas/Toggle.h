#pragma once

#include "engine/canvas/Control.h"

#include <vector>

namespace engine {

class Toggle;

// At most one of its toggles is on, and exactly one unless it may be empty.
class ToggleGroup : public Component {
public:
    bool MayBeEmpty = false;

    const std::vector<Handle<Toggle>>& Toggles() const { return _toggles; }
    Toggle* Active() const; // the one that is on

    static const Table kTable;

private:
    friend class Toggle;

    std::vector<Handle<Toggle>> _toggles;
};

// Is on or off. OnChanged hears of every change, those by code included.
class Toggle : public Control, public IClick, public ISubmit {
public:
    Binding OnChanged; // bool

    bool IsOn() const { return _isOn; }
    void SetOn(bool isOn);
    void SetOnSilently(bool isOn);
    ToggleGroup* Group() const { return _group.Get(); }
    void SetGroup(ToggleGroup* group);

    void Created() override;
    void Enabled() override;
    void Destroyed() override;
    void OnPointerClick(PointerEvent&) override { Press(); }
    void OnSubmit() override { Press(); }

    static const Table kTable;

private:
    void Press();

    bool _isOn = false;
    Handle<ToggleGroup> _group;
    Handle<Object> _on, _off; // shown while it is on, or off
};

}
