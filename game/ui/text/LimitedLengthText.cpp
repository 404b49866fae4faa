#include "ui/text/LimitedLengthText.h"

#include "engine/base/Text.h"
#include "engine/scene/Object.h"

namespace ui {

const engine::Table LimitedLengthText::kTable =
    engine::Describe<LimitedLengthText, engine::Component>("LimitedLengthText",
        {
            {"MaxLength", &LimitedLengthText::MaxLength},
            {"ToolTipText", &LimitedLengthText::_toolTipText},
        },
        {
            {"ToggleLimited", &LimitedLengthText::ToggleLimited},
            {"OnClick", &LimitedLengthText::OnClick},
        });

void LimitedLengthText::Created() { _label = GetObject().Get<engine::Label>(); }

void LimitedLengthText::ToggleLimited()
{
    _isLimited = !_isLimited;
    Redraw();
}

void LimitedLengthText::OnClick()
{
    GetObject().SendUpwards("OnLimitedLengthTextClick", engine::Receiver::Required);
}

void LimitedLengthText::LateUpdate(float)
{
    if (_label->Text() == _shownText)
        return;
    _fullText = _label->Text();
    _isLimited = true;
    Redraw();
}

void LimitedLengthText::Redraw()
{
    const std::u32string characters = engine::ToCodePoints(_fullText);
    const auto most = static_cast<size_t>(std::max(MaxLength, 0));
    const bool isCut = _isLimited && characters.size() > most;
    _shownText = isCut ? engine::ToUtf8(characters.substr(0, most)) + "..." : _fullText;
    _label->SetText(_shownText);
}

}
