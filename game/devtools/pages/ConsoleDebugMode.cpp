/*
 * Collects log messages from its construction on and shows those of the chosen kinds as a long
 * list of rows. New messages and toggles merely mark the rows as stale; the next drawing rebuilds
 * them once, however many changes there were. Long lines are broken into rows here, so that the
 * list can rely on a fixed height.
 */
#include "devtools/view/AbstractDebugMode.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

#include <deque>

namespace devtools {
namespace {

using engine::LogKind;
using LogMessage = engine::LogEntry;

// Beyond this the oldest message is dropped for each new one.
constexpr size_t kMostMessages = 5000;
constexpr size_t kRowLength = 64; // characters that fit the view
constexpr const char* kIndent = "    "; // before the rows that go on with a long line

// Shows the log of the game's thread. It records from the start of the run, whether it is displayed or not.
// The list follows the newest line while it stands at its end; Home and End jump.
class ConsoleDebugMode final : public AbstractDebugMode {
public:
    ConsoleDebugMode()
        : AbstractDebugMode("Console", "See all console logs and filter for specific messages.", 0)
        , _log(engine::OnLog().Subscribe([this](const LogMessage& message) { HandleLog(message); }))
    {
    }

private:
    // All rows are equally high, so that those in sight can be found without measuring the others.
    struct Row {
        std::string Text;
        engine::Colour Tint;
    };

    void HandleLog(const LogMessage& message)
    {
        _messages.push_back(message);
        if (_messages.size() > kMostMessages)
            _messages.pop_front();
        // Rows are not made here, so logging stays cheap while the page is hidden.
        _areRowsStale = true;
    }

    static engine::Colour GetColor(const LogMessage& message)
    {
        if (message.Kind == LogKind::Error || message.Kind == LogKind::Exception)
            return colours::kRed;
        return message.Kind == LogKind::Warning ? colours::kYellow : colours::kWhite;
    }

    bool Shows(LogKind kind) const
    {
        // Errors and exceptions share one toggle, as they share one colour.
        return ((kind == LogKind::Error || kind == LogKind::Exception) && _showExceptions)
            || (kind == LogKind::Warning && _showWarnings) || (kind == LogKind::Log && _showLogs);
    }

    void Show() override
    {
        AbstractDebugMode::Show();
        // The page opens at the newest line, wherever it was left.
        _jump = engine::Key::End;
    }

    bool UseKey(const engine::KeyPress& press) override
    {
        if (press.Key != engine::Key::Home && press.Key != engine::Key::End)
            return false;
        // Kept for the next drawing, since scrolling happens while the list is drawn.
        _jump = press.Key;
        return true;
    }

    void PrintStaticContent() override
    {
        PrintToggle("Toggle Exceptions", _showExceptions);
        PrintToggle("Toggle Warnings", _showWarnings);
        PrintToggle("Toggle Logs", _showLogs);
        PrintToggle("Toggle StackTrace", _showStackTrace);
    }

    void PrintToggle(const char* text, bool& isOn)
    {
        // The colour is chosen before the button is read, so a click shows in it at the next
        // drawing.
        if (isOn)
            SetGuiBackgroundColor({1.5f, 2.3f, 2.3f});
        if (WideButton(text)) {
            isOn = !isOn;
            _areRowsStale = true;
        }
        RestoreGuiBackgroundColor();
    }

    void PrintScrollViewContent() override
    {
        if (std::exchange(_areRowsStale, false))
            MakeRows();
        overlay::LongList(static_cast<int>(_rows.size()), [this](int index) {
            const Row& row = _rows[static_cast<size_t>(index)];
            overlay::Label(row.Text, {.Text = row.Tint, .Wraps = false});
        });
        const std::optional<engine::Key> jump = std::exchange(_jump, std::nullopt);
        if (jump == engine::Key::Home)
            overlay::ScrollToStart();
        else if (jump || overlay::IsAtEnd())
            overlay::ScrollToEnd();
    }

    void MakeRows()
    {
        _rows.clear();
        for (const LogMessage& message : _messages) {
            if (!Shows(message.Kind))
                continue;
            // The stack goes right below its message in the same colour, and is left out along
            // with it.
            AddRows(message.Text, GetColor(message));
            if (_showStackTrace)
                AddRows(message.Stack, GetColor(message));
        }
    }

    void AddRows(const std::string& text, const engine::Colour& tint)
    {
        for (const std::string_view line : engine::Split(text, '\n')) {
            // Code points are counted instead of bytes, so that no letter is cut in two.
            const std::u32string letters = engine::ToCodePoints(line);
            // An empty line has no letters and thus gets no row.
            for (size_t start = 0; start < letters.size();) {
                std::u32string_view row = std::u32string_view(letters).substr(start, kRowLength);
                const size_t blank = row.rfind(U' ');
                // Breaks after the last blank if that lies in the second half of the row. Of 100
                // letters with their last blank at 60, the first row takes 61 and the second the
                // other 39. With the blank at 20 the row is cut hard at 64, which avoids very
                // short rows.
                if (start + kRowLength < letters.size() && blank != row.npos && blank > kRowLength / 2)
                    row = row.substr(0, blank + 1);
                _rows.push_back({(start > 0 ? kIndent : "") + engine::ToUtf8(row), tint});
                start += row.size();
            }
        }
    }

    std::deque<LogMessage> _messages;
    // With every kind off at first, the list stays empty until a toggle is pressed.
    bool _showExceptions = false, _showWarnings = false, _showLogs = false, _showStackTrace = false;
    std::vector<Row> _rows;
    bool _areRowsStale = false;
    std::optional<engine::Key> _jump; // Home or End, until the list is drawn
    // Declared last, so that it begins after the members which HandleLog uses are made, and ends
    // before they are destroyed.
    engine::Subscription _log;
};

const RegisteredPage<ConsoleDebugMode> kPage(PagePlace::Console);

}
}
