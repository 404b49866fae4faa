#include "world/SpriteSheet.h"

#include <algorithm>
#include <cstdint>

namespace world {
namespace {

constexpr size_t kLeastEntrySize = 8 * sizeof(int32_t) + 1; // eight numbers and the end of a name

// These two take what they return off the front of the bytes.
int TakeNumber(std::string_view& bytes)
{
    if (bytes.size() < sizeof(int32_t))
        throw SpriteSheet::TXAParseExeption();
    uint32_t number = 0;
    for (size_t i = 0; i < sizeof(int32_t); ++i)
        number |= uint32_t{static_cast<uint8_t>(bytes[i])} << (8 * i);
    bytes.remove_prefix(sizeof(int32_t));
    return static_cast<int>(number);
}

std::string TakeName(std::string_view& bytes)
{
    const size_t end = bytes.find('\0');
    if (end == std::string_view::npos)
        throw SpriteSheet::TXAParseExeption();
    std::string name(bytes.substr(0, end));
    bytes.remove_prefix(end + 1);
    return name;
}

}

void SpriteSheet::Load(std::string_view bytes)
{
    const int width = TakeNumber(bytes);
    const int height = TakeNumber(bytes);
    const int count = TakeNumber(bytes);
    if (count < 0 || static_cast<size_t>(count) > bytes.size() / kLeastEntrySize)
        throw TXAParseExeption();

    std::vector<Entry> entries(static_cast<size_t>(count));
    for (Entry& entry : entries) {
        entry.sourceLeft = TakeNumber(bytes);
        const int fromBottom = TakeNumber(bytes);
        entry.sourceWidth = TakeNumber(bytes);
        entry.sourceHeight = TakeNumber(bytes);
        entry.sourceTop = height - fromBottom - entry.sourceHeight;
    }
    for (Entry& entry : entries) {
        for (int* margin : {&entry.trimmedLeft, &entry.trimmedTop, &entry.trimmedRight, &entry.trimmedBottom})
            *margin = TakeNumber(bytes);
    }
    for (Entry& entry : entries)
        entry.name = TakeName(bytes);

    _entries = std::move(entries);
    _width = width;
    _height = height;
}

const SpriteSheet::Entry& SpriteSheet::GetEntry(std::string_view name) const
{
    const auto found = std::ranges::find(_entries, name, &Entry::name);
    if (found == _entries.end())
        throw EntryNotFoundException("the sheet has no sprite " + std::string(name));
    return *found;
}

}
