#pragma once

#include "engine/canvas/Label.h"

#include <string>
#include <vector>

namespace ui {

// Types the text of the label beside it letter by letter. A click completes the page, the next one turns it.
class SelfTypingText final : public engine::Component {
public:
    const std::string& FullText() const { return _fullText; }
    void SetFullText(const std::string& text);
    void Refresh(); // from the first page on
    void OnClick();

    static const engine::Table kTable;

private:
    void Created() override;

    std::vector<std::string> SplitIntoPages() const;
    void ShowNextPage();
    engine::Routine Type();

    float _pausePerLetter = 0.1f; // seconds
    bool _isPaged = false;
    int _charactersPerPage = 0;

    engine::Handle<engine::Label> _text;
    std::string _fullText;
    std::vector<std::string> _pages;
    int _currentPage = -1;
    engine::RoutineHandle _typing;
};

}
