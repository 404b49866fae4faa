#pragma once

#include "net/loose_json/Json.h"

namespace net {

// An object that is built by hand, and is stricter than a JsonObject: an identifier that is missing throws
// OutOfRange, and a value that cannot become what is asked for throws InvalidCast.
class JsonTable final : public LooseMembers {
public:
    using LooseMembers::LooseMembers;

    // These two are empty for the absent value.
    engine::Ref<JsonTable> GetSubtable(const std::string& identifier) const;
    engine::Ref<JsonArray> ToArray(const std::string& identifier) const;
    bool IsArray(const std::string& identifier) const;
    bool IsTable(const std::string& identifier) const;

    // Returns "" unless the member is a JsonObject, a text, a flag or a 32-bit number.
    std::string ToJson(const std::string& identifier) const;
    std::string ToJson() const;

    // The absent value gives 0, false or "". A fraction is rounded, and a half goes to the even neighbour.
    int ToInt(const std::string& identifier) const;
    double ToDouble(const std::string& identifier) const;
    bool ToBoolean(const std::string& identifier) const;
    std::string ToString(const std::string& identifier) const { return TextFormOf(At(identifier)); }
};

}
