/*
 * Turns indented prefab text into a tree of PrefabLine records, without creating objects or
 * putting includes in. The text is first cut into lines without comments, each with its indent and
 * number. A recursive descent then nests deeper lines under shallower ones or adds their fields to
 * a component. Words are split by a walk that passes over quotes and brackets, so a blank within a
 * value does not cut it. Load keeps its results by name in a static map, and mistakes in a text
 * leave as PrefabError.
 */
#include "engine/scene/PrefabText.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <list>
#include <map>

namespace engine {
namespace {

constexpr std::string_view kBlanks = " \t\r";

// Calls visit(place, character) for every character outside quotes and brackets until that returns false.
// Returns whether all of them are closed.
template <class F>
bool WalkOutside(std::string_view text, F&& visit)
{
    int depth = 0;
    bool quoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (quoted) {
            // The character after a backslash is skipped, so \" does not end the quote.
            if (c == '\\')
                ++i;
            else if (c == '"')
                quoted = false;
            continue;
        }
        // An opening quote or bracket is still visited, since the state changes only after this.
        // Stopping early returns true, whatever the rest holds.
        if (depth == 0 && !visit(i, c))
            return true;
        quoted = c == '"';
        if (c == '(' || c == '[' || c == '{')
            ++depth;
        else if (c == ')' || c == ']' || c == '}')
            --depth;
    }
    return depth == 0 && !quoted;
}

std::string_view WithoutComment(std::string_view line)
{
    size_t end = line.size();
    WalkOutside(line, [&](size_t i, char c) {
        // A # begins a comment only when it stands by itself: Color=#ff8800 stays whole, while
        // "Row # hidden" is cut before the #.
        const bool alone = c == '#' && (i == 0 || kBlanks.find(line[i - 1]) != std::string_view::npos)
            && (i + 1 == line.size() || line[i + 1] == ' ');
        if (alone)
            end = i;
        return !alone;
    });
    return line.substr(0, end);
}

// Only an = that comes before any quote or bracket parts a key from its value. Text="a=b" gives
// the key Text and the value a=b, while [x=1] is a word without a key.
PrefabLine::Word ToWord(const std::string& text, int number)
{
    const size_t equals = text.find_first_of("=\"[{(");
    if (equals == std::string::npos || text[equals] != '=')
        return {"", Unquoted(text), number};
    return {text.substr(0, equals), Unquoted(std::string_view(text).substr(equals + 1)), number};
}

struct Source {
    std::string_view text;
    int indent;
    int number;
};

// Good for one call of ParseRoot, as _next is not set back to the first line.
class Parser {
public:
    Parser(std::string_view text, const std::string& file)
        : _file(file)
    {
        int number = 0;
        for (const std::string_view whole : Split(text, '\n')) {
            ++number;
            const std::string_view line = WithoutComment(whole);
            const size_t start = line.find_first_not_of(kBlanks);
            if (start == std::string_view::npos)
                continue;
            // Stored before the checks, because Fail takes the number from it.
            _lines.push_back({Trim(line), static_cast<int>(start), number});
            // The indent is a count of characters, in which a tab would be one column. Between
            // words a tab is allowed and parts them like a blank.
            if (line.substr(0, start).find('\t') != std::string_view::npos)
                Fail(_lines.back(), "a tab: lines are indented with blanks");
            if (!WalkOutside(line, [](size_t, char) { return true; }))
                Fail(_lines.back(), "a quote or bracket is not closed in its line, or was not opened");
        }
    }

    PrefabLine ParseRoot()
    {
        if (_lines.empty())
            throw PrefabError(_file + ": empty");
        PrefabLine root = ParseLine();
        if (root.IsComponent)
            root.Fail("the first line must be an object");
        // ParseLine took everything deeper than the first line, so a line that is left is no
        // deeper than the root.
        if (_next < _lines.size())
            Fail(_lines[_next], "only one object can stand at the left edge");
        return root;
    }

private:
    [[noreturn]] void Fail(const Source& line, std::string_view message) const
    {
        throw PrefabError(fmt::format("{}:{}: {}", _file, line.number, message));
    }

    // Takes the next line and, by calling itself, the deeper ones after it. Afterwards _next
    // stands at the first line that is not deeper than this one.
    PrefabLine ParseLine()
    {
        const Source source = _lines[_next++];
        PrefabLine line;
        line.File = &_file;
        line.Number = source.number;
        std::vector<std::string> words = SplitOutside(source.text, ' ');
        size_t word = 0;
        if (words[0].front() == '+') {
            line.IsComponent = true;
            if (words[0].size() > 1 || ++word == words.size())
                Fail(source, "a component needs a blank and its class after the +");
        }
        line.Name = Unquoted(words[word++]);
        PrefabLine* part = &line; // the object itself, or the component that stands behind it in its line
        for (; word < words.size(); ++word) {
            // Each + on an object's line opens a component in Below. Adding another may move the
            // earlier ones, so part must be set anew each time.
            if (words[word] == "+" && !line.IsComponent && word + 1 < words.size()) {
                part = &line.Below.emplace_back();
                part->File = line.File;
                part->Number = line.Number;
                part->IsComponent = true;
                part->Name = words[++word];
                continue;
            }
            if (words[word] == "+" && word + 1 < words.size()) {
                // The next component of this line is read as a line of its own.
                std::string& rest = _rests.emplace_back("+");
                while (++word < words.size())
                    rest += " " + words[word];
                _lines[--_next].text = rest;
                break;
            }
            if (words[word] != "<") {
                part->Words.push_back(ToWord(words[word], source.number));
                continue;
            }
            if (++word == words.size())
                Fail(source, "the name of a prefab must follow the <");
            // An include belongs to what opens the line, even when it follows a component there.
            line.Includes.push_back(words[word]);
        }
        const size_t inLine = line.Below.size();
        int level = 0; // of what stands below
        while (_next < _lines.size() && _lines[_next].indent > source.indent) {
            if (line.IsComponent) {
                ReadFields(line);
            } else if (inLine > 0 && line.Below.size() == inLine && BeginsWithField(_lines[_next].text)) {
                // The last component of the object's line takes fields only until a first child is
                // added. Then Below is longer than inLine, and such a line is read as a child.
                ReadFields(line.Below.back());
            } else {
                // A child has already taken all that is deeper than itself, so the next line
                // stands at its indent or left of it. With the parent at 0 and a child at 8, a
                // line at 4 fails here.
                if (_lines[_next].indent < level)
                    Fail(_lines[_next], "it is indented like no line above");
                level = _lines[_next].indent;
                line.Below.push_back(ParseLine());
            }
        }
        return line;
    }

    static bool BeginsWithField(std::string_view text)
    {
        return !ToWord(SplitOutside(text, ' ').front(), 0).Key.empty();
    }

    void ReadFields(PrefabLine& component)
    {
        const Source& source = _lines[_next++];
        for (const std::string& text : SplitOutside(source.text, ' '))
            component.Words.push_back(ToWord(text, source.number));
    }

    // Parsed lines keep a pointer to this string, so it must outlive them and not just the parser.
    const std::string& _file;
    std::vector<Source> _lines;
    // A list, because its strings stay in place when it grows, while _lines holds views of them.
    std::list<std::string> _rests; // of lines with several components
    size_t _next = 0;
};

}

void PrefabLine::Fail(const std::string& message) const
{
    throw PrefabError(fmt::format("{}:{}: {}", *File, Number, message));
}

std::shared_ptr<const PrefabText> PrefabText::Parse(std::string_view text, const std::string& file)
{
    // The file name is stored in the result first and passed on from there, since the lines point
    // to it. Those of a copied PrefabText would still point into this one.
    const auto parsed = std::make_shared<PrefabText>();
    parsed->File = file;
    parsed->Root = Parser(text, parsed->File).ParseRoot();
    return parsed;
}

std::shared_ptr<const PrefabText> PrefabText::Load(const std::string& name)
{
    // Only what was found is kept; an unknown name is looked for again at each call. A Parse that
    // throws leaves no entry, as the right side of the assignment runs first.
    static std::map<std::string, std::shared_ptr<const PrefabText>> known;
    const auto found = known.find(name);
    if (found != known.end())
        return found->second;
    const std::string path = name + ".prefab";
    if (const std::optional<std::string> text = content::Read(path))
        return known[name] = Parse(*text, "content/" + path);
    // Without a file of its own, styles/Headline is the child Headline of styles. The folder goes
    // through Load too, so styles/Headline/Icon can be a child of that child. Of several children
    // with one name the first counts.
    const size_t slash = name.rfind('/');
    const auto folder = slash == std::string::npos ? nullptr : Load(name.substr(0, slash));
    for (size_t i = 0; folder && i < folder->Root.Below.size(); ++i) {
        const PrefabLine& below = folder->Root.Below[i];
        if (below.IsComponent || below.Name != name.substr(slash + 1))
            continue;
        const auto child = std::make_shared<PrefabText>();
        child->Root = below; // its lines name the file of the folder, which is kept
        return known[name] = child;
    }
    return nullptr;
}

// Quotes and brackets stay in the parts: Label Text="My cups" At=[1, 2] gives three at the blanks.
// Empty parts are dropped, so a run of blanks counts as one.
std::vector<std::string> SplitOutside(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    size_t start = 0;
    const auto add = [&](size_t end) {
        const std::string_view part = Trim(text.substr(start, end - start));
        if (!part.empty())
            parts.emplace_back(part);
        start = end + 1;
    };
    WalkOutside(text, [&](size_t i, char c) {
        if (c == separator || (separator == ' ' && c == '\t'))
            add(i);
        return true;
    });
    add(text.size());
    return parts;
}

// Text without quotes at both ends comes back unchanged, backslashes included. Otherwise \n
// becomes a line break, and another escaped character stands for itself.
std::string Unquoted(std::string_view text)
{
    if (text.size() < 2 || text.front() != '"' || text.back() != '"')
        return std::string(text);
    std::string plain;
    for (size_t i = 1; i + 1 < text.size(); ++i) {
        if (text[i] == '\\' && i + 2 < text.size())
            plain += text[++i] == 'n' ? '\n' : text[i];
        else
            plain += text[i];
    }
    return plain;
}

const std::string* FindStyleValue(std::string_view name)
{
    // Read at the first call and not again, so returned pointers stay valid while the program
    // runs. Without the file the map is empty.
    static const std::map<std::string, std::string, std::less<>> values = [] {
        std::map<std::string, std::string, std::less<>> read;
        const std::string text = content::Read("styles/values.txt").value_or("");
        for (const std::string_view whole : Split(text, '\n')) {
            const std::string_view line = WithoutComment(whole);
            const size_t equals = line.find('=');
            // A second line with the same name changes nothing, as emplace does not overwrite.
            if (equals != std::string_view::npos)
                read.emplace(Trim(line.substr(0, equals)), Unquoted(Trim(line.substr(equals + 1))));
        }
        return read;
    }();
    const auto found = values.find(name);
    return found == values.end() ? nullptr : &found->second;
}

}
