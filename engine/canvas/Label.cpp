#include "engine/canvas/Label.h"

#include "engine/canvas/Painter.h"

#include <limits>

namespace engine {

void Label::SetText(const std::string& text)
{
    if (text == _text)
        return;
    _text = text;
    MarkForReading();
}

void Label::SetSize(float size)
{
    if (size == _size)
        return;
    _size = size;
    MarkForReading();
}

void Label::SetVisibleCharacters(int characters)
{
    if (characters == _visible)
        return;
    _visible = characters;
    MarkForRedraw();
}

void Label::MarkForReading()
{
    _isRead = false;
    if (_isAsked)
        Rect().MarkForRebuild();
    MarkForRedraw();
}

TextBlock& Label::Read()
{
    if (!_isRead) {
        _isRead = true;
        _arranged = glm::vec2(-1);
        _block.Set(
            _text, {_font.Get(), _size, std::min(_smallestSize, _size), _align, _wraps, _cuts, _hasMarkup});
    }
    return _block;
}

const TextBlock& Label::Block()
{
    TextBlock& block = Read();
    const glm::vec2 size = Rect().Size();
    if (_arranged != size) {
        _arranged = size;
        block.Arrange(size);
    }
    return block;
}

float Label::WantedWidth()
{
    _isAsked = true;
    return Read().WantedWidth();
}

float Label::WantedHeight(float width)
{
    _isAsked = true;
    _arranged = glm::vec2(-1);
    return Read().WantedHeight(width);
}

void Label::Draw(Painter& painter, const Box& area)
{
    const size_t visible = _visible < 0 ? std::numeric_limits<size_t>::max() : static_cast<size_t>(_visible);
    painter.Text(Block(), area.Corner(), Shade(), visible);
}

const Table Label::kTable = Describe<Label, Graphic>("Label",
    {
        {"Text", &Label::_text},
        {"Font", &Label::_font},
        {"Size", &Label::_size},
        {"SmallestSize", &Label::_smallestSize},
        {"Align", &Label::_align},
        {"Wraps", &Label::_wraps},
        {"Cuts", &Label::_cuts},
        {"HasMarkup", &Label::_hasMarkup},
        {"VisibleCharacters", &Label::_visible},
    });

}
