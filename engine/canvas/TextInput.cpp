/*
 * Edits one line of text, kept twice: as UTF-8 for the label and the listeners, and as code
 * points, in which the caret and the anchor count. The selection is what lies between these two,
 * and it is empty where they are equal. Typing, pasting and deleting all end in Replace, which
 * changes both forms, moves the caret and then tells OnChanged. SetCaret and SetText end in Show,
 * which brings the label up to date, and a CaretMark on the label draws the caret and the
 * selection.
 */
#include "engine/canvas/TextInput.h"

#include "engine/base/Text.h"
#include "engine/canvas/Painter.h"
#include "engine/canvas/Pointers.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Counted in bytes of UTF-8, not in characters.
constexpr size_t kLongestPaste = 10'000;

// Signs that belong to the one before them: the caret never stands between.
bool Clings(char32_t c)
{
    return (c >= 0x300 && c < 0x370) || c == 0x200D || (c >= 0xFE00 && c <= 0xFE0F)
        || (c >= 0x1F3FB && c <= 0x1F3FF);
}

}

// Neither MostCharacters nor the kind is applied here, and OnChanged is not told.
void TextInput::SetText(const std::string& text)
{
    _text = text;
    _characters = ToCodePoints(text);
    _caret = _anchor = static_cast<uint32_t>(_characters.size());
    Show();
}

void TextInput::Enabled()
{
    Control::Enabled();
    if (_label && !_mark) {
        // A mark that is already on the label is used again, so that enabling does not add a
        // second one.
        CaretMark* const known = _label->GetObject().Get<CaretMark>();
        CaretMark& mark = known ? *known : _label->GetObject().AddComponent<CaretMark>();
        mark.CatchesPointer = false;
        mark.Input = this;
        _mark = &mark;
    }
    // The table fills only _text; this derives the code points and the caret from it.
    SetText(_text);
}

void TextInput::Show()
{
    if (_placeholder)
        _placeholder->SetActive(_characters.empty());
    if (!_label)
        return;
    // A password shows one dot for each code point, so caret places mean the same in the label as
    // in the text.
    _label->SetText(Kind == InputKind::Password ? ToUtf8(std::u32string(_characters.size(), U'•')) : _text);
    if (_mark)
        _mark->MarkForRedraw();
    // Keep the caret within the mask around the label.
    engine::Rect& rect = _label->Rect();
    const float width = rect.Size().x;
    const float caret = width > 0 ? _label->Block().PlaceOf(_caret).x : 0;
    const float shift = rect.Position().x;
    // The caret, 2 units wide, must lie between the label's shift and its width. With a width of
    // 200 and the caret at 250, a shift of 0 becomes -52; back at 30, it becomes -30. The last
    // step keeps the text from moving right of its start.
    const float shown = std::clamp(shift, -caret, std::max(width - 2 - caret, -caret));
    if (shown != shift)
        rect.SetPosition({std::min(shown, 0.0f), 0});
}

void TextInput::OnPointerDown(PointerEvent& event)
{
    Control::OnPointerDown(event);
    if (IsUsable())
        SetCaret(PlaceAt(event), false);
}

// The anchor stays where the press put it, so the selection grows with the pointer.
void TextInput::OnDrag(PointerEvent& event)
{
    if (IsUsable())
        SetCaret(PlaceAt(event), true);
}

// Needs a label. The point is taken relative to the label itself, so the shift made by Show is
// already accounted for.
uint32_t TextInput::PlaceAt(const PointerEvent& event) const
{
    const engine::Rect& rect = _label->Rect();
    return _label->Block().CharacterAt(rect.FromScreen(event.Position) - rect.Area().Corner());
}

void TextInput::OnSelect()
{
    Control::OnSelect();
    if (!IsUsable())
        return;
    // Reached by keyboard, the text is selected from its start to the caret, and typing replaces
    // it.
    if (Pointers::Current().IsKeyboardUsed())
        _anchor = 0;
    StartBlinking();
}

void TextInput::OnDeselect()
{
    Control::OnDeselect();
    _blinking.Stop();
    _isCaretSeen = false;
    _anchor = _caret;
    Show();
    OnEnded(_text);
}

void TextInput::StartBlinking()
{
    _blinking.Stop();
    // Blink begins by flipping this, so the caret is seen first.
    _isCaretSeen = false;
    _blinking = StartRoutine(Blink());
}

Routine TextInput::Blink()
{
    // This never ends by itself; StartBlinking and OnDeselect stop it.
    for (;;) {
        _isCaretSeen = !_isCaretSeen;
        if (_mark)
            _mark->MarkForRedraw();
        co_await RealSeconds(0.5);
    }
}

void TextInput::SetCaret(uint32_t place, bool keepsAnchor)
{
    _caret = std::min(place, static_cast<uint32_t>(_characters.size()));
    if (!keepsAnchor)
        _anchor = _caret;
    if (IsSelected())
        StartBlinking(); // it is seen while it moves
    Show();
}

// Steps from the caret over one character together with the signs that cling to it, or, by word,
// over blanks and then the word behind them. In "ab  cd" a step forward by word goes from 0 to 2
// and from there to 6; backward from 6 it goes to 4. At either end the caret's own place is
// returned.
uint32_t TextInput::NextPlace(int step, bool byWord) const
{
    const auto isBlank = [this](int64_t i) { return _characters[i] == ' ' || _characters[i] == '\n'; };
    const int64_t end = static_cast<int64_t>(_characters.size());
    int64_t place = _caret;
    bool seenWord = false;
    for (;;) {
        // A step back passes the character before the place. The signed type lets this become -1
        // at the start.
        const int64_t passed = step > 0 ? place : place - 1;
        if (passed < 0 || passed >= end || (byWord && seenWord && isBlank(passed)))
            break;
        seenWord |= !isBlank(passed);
        place += step;
        const bool isWithin = place < end && Clings(_characters[place]);
        if (!byWord && !isWithin)
            break;
    }
    return static_cast<uint32_t>(place);
}

bool TextInput::OnKey(const KeyPress& press)
{
    // These keys are left to others even while text is edited.
    if (!IsUsable() || press.Key == Key::Tab || press.Key == Key::Back)
        return false;
    if (press.Key == Key::Return) {
        OnSubmitted(_text);
        return true;
    }
    if (press.Key == Key::Backspace || press.Key == Key::Delete) {
        if (_caret != _anchor)
            ReplaceSelection({});
        else if (const uint32_t to = NextPlace(press.Key == Key::Delete ? 1 : -1, press.Control);
                 to != _caret)
            Replace(std::min(to, _caret), std::max(to, _caret), {});
        // The key is taken even if there was nothing to delete.
        return true;
    }
    // What is no clipboard key goes on to MoveCaret, where Control means by word.
    if (press.Control && UseClipboard(press))
        return true;
    // Letters come as typed text: the game must not take them for its own keys.
    return MoveCaret(press) || (press.Key >= Key::A && press.Key <= Key::Number9) || press.Key == Key::Space;
}

bool TextInput::MoveCaret(const KeyPress& press)
{
    const uint32_t end = static_cast<uint32_t>(_characters.size());
    // Without Shift an arrow first gives up the selection: with 2 to 5 selected, Left goes to 2
    // and Right to 5, with no further step.
    const bool leavesSelection = _caret != _anchor && !press.Shift;
    switch (press.Key) {
    case Key::Left:
        SetCaret(leavesSelection ? std::min(_caret, _anchor) : NextPlace(-1, press.Control), press.Shift);
        return true;
    case Key::Right:
        SetCaret(leavesSelection ? std::max(_caret, _anchor) : NextPlace(1, press.Control), press.Shift);
        return true;
    case Key::Home:
    case Key::Up:
        SetCaret(0, press.Shift);
        return true;
    case Key::End:
    case Key::Down:
        SetCaret(end, press.Shift);
        return true;
    default:
        return false;
    }
}

bool TextInput::UseClipboard(const KeyPress& press)
{
    const uint32_t from = std::min(_caret, _anchor), count = std::max(_caret, _anchor) - from;
    if (press.Key == Key::A) {
        _anchor = 0;
        SetCaret(static_cast<uint32_t>(_characters.size()), true);
    } else if (press.Key == Key::C || press.Key == Key::X) {
        // A password is never copied, but the key still counts as used.
        if (count == 0 || Kind == InputKind::Password)
            return true;
        SetClipboard(ToUtf8(_characters.substr(from, count)));
        if (press.Key == Key::X)
            ReplaceSelection({});
    } else if (press.Key == Key::V) {
        ReplaceSelection(Accepted(GetClipboard()));
    } else {
        return false;
    }
    return true;
}

void TextInput::OnTyped(const std::string& text)
{
    const std::u32string accepted = Accepted(text);
    // An empty replacement would delete the selection, so typing that holds nothing acceptable
    // must stop here.
    if (IsUsable() && !accepted.empty())
        ReplaceSelection(accepted);
}

// One line of what may stand here.
std::u32string TextInput::Accepted(std::string_view text) const
{
    std::u32string accepted;
    for (char32_t c : ToCodePoints(text.substr(0, kLongestPaste))) {
        if (c == '\n' || c == '\t')
            c = ' ';
        const bool isNumber = (c >= '0' && c <= '9') || c == '-';
        // Other control characters are dropped: a line break of "\r\n" becomes a single blank. In
        // a number blanks fall away as well, so "12 kg" gives "12". A minus is taken at any place.
        if (c >= ' ' && c != 0x7F && !(c >= 0x80 && c < 0xA0) && (Kind != InputKind::Number || isNumber))
            accepted += c;
    }
    return accepted;
}

void TextInput::ReplaceSelection(std::u32string_view with)
{
    Replace(std::min(_caret, _anchor), std::max(_caret, _anchor), with);
}

void TextInput::Replace(uint32_t from, uint32_t to, std::u32string_view with)
{
    if (MostCharacters > 0) {
        const size_t left = _characters.size() - (to - from);
        // What does not fit is cut off: with at most 10, a text of 8 and 3 of them selected, 5
        // remain and 5 may come in. The max keeps the unsigned difference from wrapping where
        // SetText has set a longer text.
        with = with.substr(0, std::max(static_cast<size_t>(MostCharacters), left) - left);
    }
    if (from == to && with.empty())
        return;
    _characters.replace(from, to - from, with);
    // This must precede SetCaret, which shows the text, and OnChanged, which hands it out.
    _text = ToUtf8(_characters);
    SetCaret(from + static_cast<uint32_t>(with.size()), false);
    OnChanged(_text);
}

void CaretMark::Draw(Painter& painter, const Box& area)
{
    if (!Input || !Input->IsSelected())
        return;
    const TextBlock& block = Input->_label->Block();
    const float height = block.LineHeight();
    const glm::vec2 caret = area.Corner() + block.PlaceOf(Input->_caret);
    const glm::vec2 anchor = area.Corner() + block.PlaceOf(Input->_anchor);
    // The bar reaches from 0.14 of the line height below the caret's place to 0.86 above it.
    const float bottom = caret.y + height * 0.36f - height / 2;
    // The selection is filled before the caret, so the caret stays visible on top of it.
    if (caret.x != anchor.x) {
        const float left = std::min(caret.x, anchor.x), right = std::max(caret.x, anchor.x);
        engine::Colour tint = Shade();
        tint.A *= 0.35f;
        painter.Fill({left, bottom, right, bottom + height}, tint);
    }
    if (Input->_isCaretSeen)
        painter.Fill({caret.x, bottom, caret.x + 2, bottom + height}, Shade());
}

const Table CaretMark::kTable = Describe<CaretMark, Graphic>("CaretMark");

const Table TextInput::kTable = Describe<TextInput, Control>("TextInput",
    {
        {"Text", &TextInput::_text},
        {"Label", &TextInput::_label},
        {"Placeholder", &TextInput::_placeholder},
        {"MostCharacters", &TextInput::MostCharacters},
        {"Kind", &TextInput::Kind},
        {"OnChanged", &TextInput::OnChanged},
        {"OnSubmitted", &TextInput::OnSubmitted},
        {"OnEnded", &TextInput::OnEnded},
    });

}
