/*
 * Shows the chosen option in a caption and, while open, a list with one copy of the row for each
 * option. Open builds the rows, subscribes to their clicks and starts a routine that closes the
 * list once the selection leaves. Close takes all of that back and does nothing when the list is
 * not open, so other methods can call it first without asking.
 */
#include "engine/canvas/DropDown.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointers.h"
#include "engine/scene/Prefab.h"

#include <algorithm>

namespace engine {

void DropDown::Enabled()
{
    Control::Enabled();
    Show();
}

void DropDown::Disabled()
{
    Close();
    Control::Disabled();
}

void DropDown::Show()
{
    // With no options the value is 0 and still out of range, so the caption is empty.
    if (_caption)
        _caption->SetText(_value >= 0 && _value < static_cast<int>(_options.size()) ? _options[_value] : "");
}

void DropDown::SetValue(int value)
{
    // The upper bound is at least 0, since clamp needs ordered bounds: with three options 7
    // becomes 2, with none it becomes 0.
    value = std::clamp(value, 0, std::max(0, static_cast<int>(_options.size()) - 1));
    if (value == _value)
        return;
    _value = value;
    Show();
    OnChanged(value);
}

void DropDown::SetOptions(const std::vector<std::string>& options)
{
    // The rows belong to the old options, and their clicks carry old indices.
    Close();
    _options = options;
    _value = std::clamp(_value, 0, std::max(0, static_cast<int>(options.size()) - 1));
    Show();
}

void DropDown::OnPointerClick(PointerEvent&) { OnSubmit(); }

void DropDown::Open()
{
    if (!IsUsable() || IsOpen() || !_list || !_row)
        return;
    for (int i = 0; i < static_cast<int>(_options.size()); ++i) {
        // Set in the original before it is copied, so each copy starts with the mark it needs.
        if (_mark)
            _mark->SetActive(i == _value);
        Object& row = Instantiate(*_row, *_row->Parent(), Start::Hidden);
        row.GetBelow<Label>(Inactive::Include)->SetText(_options[i]);
        _clicks.push_back(row.Get<Button>()->OnClick.Subscribe([this, i] {
            SetValue(i);
            Close();
        }));
        row.SetActive(true);
        _rows.emplace_back(&row);
    }
    _list->SetActive(true);
    KeepOnScreen();
    // Before the routine starts, which would otherwise find the selection elsewhere and close the
    // list.
    Select();
    StartRoutine(CloseWhenLeft(), "CloseWhenLeft");
}

// The last options of a long list would lie below the edge: then it covers its own button.
void DropDown::KeepOnScreen()
{
    engine::Rect& list = Rect::Of(*_list);
    engine::Canvas& canvas = *list.Canvas();
    // The new rows have no places yet, and the list's lower edge depends on them.
    canvas.UpdateLayout();
    const float bottom = canvas.Transform().PointToLocal(list.WorldCorners()[0]).y;
    // Keeps 12 units free below. With the canvas ending at -360 and the list at -400 the lift is
    // 52; a list that ends high enough is not moved.
    _lift = std::max(0.0f, canvas.Rect().Area().Bottom + 12 - bottom);
    list.SetPosition(list.Position() + glm::vec2(0, _lift));
}

void DropDown::Close()
{
    if (!IsOpen())
        return;
    StopRoutines("CloseWhenLeft");
    _list->SetActive(false);
    // Takes the lift back, or the list would climb further with each opening.
    Rect::Of(*_list).SetPosition(Rect::Of(*_list).Position() - glm::vec2(0, _lift));
    for (const Handle<Object>& row : _rows) {
        // Someone else may have destroyed a row already, which leaves its handle empty.
        if (row)
            row->Destroy();
    }
    _rows.clear();
    _clicks.clear();
}

// As soon as something else is selected, or nothing.
Routine DropDown::CloseWhenLeft()
{
    for (;;) {
        if (!Pointers::Current().SelectedWithin(GetObject()))
            Close();
        co_await NextFrame();
    }
}

bool DropDown::OnKey(const KeyPress& press)
{
    if (press.Key == Key::Back && IsOpen()) {
        Close();
        return true;
    }
    if (!IsSelected() || (press.Key != Key::Up && press.Key != Key::Down))
        return false;
    const bool wasOpen = IsOpen();
    Close();
    // At either end the value stays and OnChanged is not called, but the key still counts as used.
    SetValue(_value + (press.Key == Key::Down ? 1 : -1));
    if (wasOpen)
        Open(); // The mark moves with the choice.
    return true;
}

const Table DropDown::kTable = Describe<DropDown, Control>("DropDown",
    {
        {"Options", &DropDown::_options},
        {"Value", &DropDown::_value},
        {"Caption", &DropDown::_caption},
        {"List", &DropDown::_list},
        {"Row", &DropDown::_row},
        {"Mark", &DropDown::_mark},
        {"OnChanged", &DropDown::OnChanged},
    },
    {{"SetValue", &DropDown::SetValue}, {"Open", &DropDown::Open}, {"Close", &DropDown::Close}});

}
