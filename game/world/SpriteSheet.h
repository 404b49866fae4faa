#pragma once

#include "engine/base/Errors.h"

#include <string>
#include <string_view>
#include <vector>

namespace world {

// Says where the sprites lie on a picture that holds several. The picture itself is loaded elsewhere.
// tools/art/sprite_sheet.py writes the bytes, and describes them.
class SpriteSheet {
public:
    // All numbers are pixels.
    struct Entry {
        std::string name;
        int sourceLeft = 0, sourceTop = 0, sourceWidth = 0, sourceHeight = 0; // on the sheet
        int trimmedLeft = 0, trimmedRight = 0, trimmedTop = 0, trimmedBottom = 0; // cut off before packing

        bool operator==(const Entry&) const = default;
    };

    struct TXAParseExeption : engine::Error {
        explicit TXAParseExeption(const std::string& message = "Metadata missing or currupt!")
            : Error(message)
        {
        }
    };

    struct EntryNotFoundException : engine::Error {
        explicit EntryNotFoundException(const std::string& message = "the sheet has no such sprite")
            : Error(message)
        {
        }
    };

    // Bytes that end too early throw TXAParseExeption, and the sheet then keeps what it had.
    void Load(std::string_view bytes);

    int Width() const { return _width; }
    int Height() const { return _height; }
    const std::vector<Entry>& Entries() const { return _entries; }
    const Entry& GetEntry(std::string_view name) const; // Throws EntryNotFoundException.

private:
    std::vector<Entry> _entries;
    int _width = 0, _height = 0;
};

}
