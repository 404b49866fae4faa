#include "ui/text/SelfTypingText.h"

#include "engine/base/Text.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace ui {

const engine::Table SelfTypingText::kTable =
    engine::Describe<SelfTypingText, engine::Component>("SelfTypingText",
        {
            {"PausePerLetter", &SelfTypingText::_pausePerLetter},
            {"Paged", &SelfTypingText::_isPaged},
            {"CharactersPerPage", &SelfTypingText::_charactersPerPage},
        },
        {
            {"OnClick", &SelfTypingText::OnClick},
        });

void SelfTypingText::Created() { _text = GetObject().Get<engine::Label>(); }

void SelfTypingText::SetFullText(const std::string& text)
{
    _fullText = text;
    Refresh();
}

void SelfTypingText::Refresh()
{
    _pages = SplitIntoPages();
    _currentPage = -1;
    ShowNextPage();
}

void SelfTypingText::OnClick()
{
    if (_typing.IsRunning()) {
        _typing.Stop();
        _text->SetVisibleCharacters(-1);
    } else {
        ShowNextPage();
    }
}

// Pages end between words. A word longer than a page is cut.
std::vector<std::string> SelfTypingText::SplitIntoPages() const
{
    const std::u32string text = engine::ToCodePoints(_fullText);
    const size_t most = _isPaged ? static_cast<size_t>(std::max(_charactersPerPage, 1)) : text.size();
    std::vector<std::string> pages;
    for (size_t start = 0; start < text.size();) {
        if (text.size() - start <= most) {
            pages.push_back(engine::ToUtf8(std::u32string_view(text).substr(start)));
            break;
        }
        const std::u32string_view chunk = std::u32string_view(text).substr(start, most);
        const size_t space = chunk.rfind(U' ');
        const size_t length = space == 0 || space == chunk.npos ? most : space;
        pages.push_back(engine::ToUtf8(chunk.substr(0, length)) + " ...");
        start += length;
    }
    return pages;
}

void SelfTypingText::ShowNextPage()
{
    _typing.Stop();
    if (_pages.empty()) {
        _text->SetText("");
        return;
    }
    _currentPage = (_currentPage + 1) % static_cast<int>(_pages.size());
    _typing = StartRoutine(Type());
}

// The whole page is laid out at once, so that no word jumps to the next line while it is typed.
engine::Routine SelfTypingText::Type()
{
    const std::string& page = _pages[static_cast<size_t>(_currentPage)];
    const int length = static_cast<int>(engine::CountCodePoints(page));
    _text->SetText(page);
    for (int letters = 1; letters < length; ++letters) {
        _text->SetVisibleCharacters(letters);
        co_await engine::Seconds(_pausePerLetter);
    }
    _text->SetVisibleCharacters(-1);
}

}
