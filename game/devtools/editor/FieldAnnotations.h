#pragma once

#include "devtools/editor/FieldConverters.h"

#include <memory>
#include <string_view>

namespace devtools {

// Says how an editor of the server's data shows one field of one class.
struct FieldAnnotation {
    std::string Class, Field; // the name of a table, and a key in it
    std::shared_ptr<const FieldConverter> Converter;
    std::optional<SheetFieldAttribute> Sheet{};

    Texts StandardValues() const { return Converter->GetStandardValues(Sheet); }
};

const std::vector<FieldAnnotation>& FieldAnnotations();
// Returns null for a field that has none.
const FieldAnnotation* FindAnnotation(std::string_view className, std::string_view field);

}
