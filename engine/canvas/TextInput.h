#pragma once

#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"

namespace engine {

NAMED_ENUM(InputKind, Text, Number, Password)

// A text that the player writes: with selection, clipboard and a caret that stays in view. Its label lies in
// a Mask and neither wraps nor cuts.
class TextInput : public Control, public IDrag {
public:
    int MostCharacters = 0; // 0: any
    InputKind Kind = InputKind::Text;
    Binding OnChanged; // std::string, with every change by the player
    Binding OnSubmitted; // std::string, with the return key
    Binding OnEnded; // std::string, when the keys leave it

    const std::string& Text() const { return _text; }
    void SetText(const std::string& text); // nobody is told

    void Enabled() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;
    bool OnKey(const KeyPress& press) override;
    void OnTyped(const std::string& text) override;

    static const Table kTable;

private:
    friend class CaretMark;

    bool MoveCaret(const KeyPress& press);
    bool UseClipboard(const KeyPress& press);
    uint32_t NextPlace(int step, bool byWord) const;
    uint32_t PlaceAt(const PointerEvent& event) const;
    void SetCaret(uint32_t place, bool keepsAnchor);
    void Replace(uint32_t from, uint32_t to, std::u32string_view with);
    void ReplaceSelection(std::u32string_view with);
    std::u32string Accepted(std::string_view text) const;
    void Show();
    void StartBlinking();
    Routine Blink();

    std::string _text;
    std::u32string _characters;
    uint32_t _caret = 0, _anchor = 0; // what lies between them is selected
    Handle<Label> _label;
    Handle<Object> _placeholder; // shown while there is no text
    Handle<Graphic> _mark; // caret and selection
    bool _isCaretSeen = false;
    RoutineHandle _blinking;
};

// Draws caret and selection over the label of a text input, which adds it there when it has none.
class CaretMark : public Graphic {
public:
    Handle<TextInput> Input;

    static const Table kTable;

protected:
    void Draw(Painter& painter, const Box& area) override;
};

}
