/*
 * Walks through line-based texts, cuts lines into words and reads numbers strictly. Whatever the
 * callback of ReadLines refuses with an ArgumentError, such as a word that ToNumber rejects,
 * leaves it with file and line in front.
 */
#include "engine/movement/Lines.h"

#include "engine/base/Text.h"
#include "engine/movement/Clip.h"

#include <charconv>
#include <cmath>

namespace engine {

void ReadLines(std::string_view text, const std::string& file,
    const std::function<void(std::string_view line, bool isIndented)>& read)
{
    int number = 0;
    for (const std::string_view whole : Split(text, '\n')) {
        ++number;
        const std::string_view line = Trim(whole);
        if (line.empty() || line.front() == '#')
            continue;
        try {
            // The indentation shows only in the untrimmed line, which has a first character
            // because the trimmed one is not empty.
            read(line, whole.front() == ' ' || whole.front() == '\t');
        } catch (const ArgumentError& error) {
            throw MovementError(file + ":" + std::to_string(number) + ": " + error.what());
        }
    }
}

std::vector<std::string_view> SplitWords(std::string_view text)
{
    std::vector<std::string_view> words;
    for (const std::string_view word : Split(text, ' ')) {
        // Several blanks in a row give empty pieces, which are no words.
        if (!Trim(word).empty())
            words.push_back(Trim(word));
    }
    return words;
}

static bool ReadNumber(std::string_view word, float& number)
{
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // Parsing stops at the first character that does not fit, so "1.5s" fails by its end; "inf"
    // and "nan" do parse and fail as not finite.
    return error == std::errc() && end == word.data() + word.size() && std::isfinite(number);
}

bool IsNumber(std::string_view word)
{
    float number;
    return ReadNumber(word, number);
}

float ToNumber(std::string_view word)
{
    float number;
    if (!ReadNumber(word, number))
        throw ArgumentError("'" + std::string(word) + "' is no number");
    return number;
}

}
