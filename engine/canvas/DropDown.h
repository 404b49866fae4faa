#pragma once

#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"

#include <string>
#include <vector>

namespace engine {

// Shows one of several options and, when pressed, all of them. OnChanged hears of every change.
class DropDown : public Control, public IClick, public ISubmit {
public:
    Binding OnChanged; // int

    int Value() const { return _value; }
    void SetValue(int value);
    const std::vector<std::string>& Options() const { return _options; }
    void SetOptions(const std::vector<std::string>& options);

    bool IsOpen() const { return _list && _list->IsActiveSelf(); }
    void Open();
    void Close();

    void Enabled() override;
    void Disabled() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override { IsOpen() ? Close() : Open(); }
    bool OnKey(const KeyPress& press) override;

    static const Table kTable;

private:
    void Show();
    void KeepOnScreen();
    Routine CloseWhenLeft();

    std::vector<std::string> _options;
    int _value = 0;
    Handle<Label> _caption;
    Handle<Object> _list; // inactive until it opens; with a canvas of its own it lies over everything
    Handle<Object> _row; // inactive, in the list: a button with a label, copied for each option
    Handle<Object> _mark; // in that row: shown for the present choice
    std::vector<Handle<Object>> _rows;
    float _lift = 0; // of the list, where there is no room for it below
    std::vector<Subscription> _clicks;
};

}
