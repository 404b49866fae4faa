/*
 * Works out the choices for a field, and the text that shows its value. The choices come from the
 * editor's sheets, from providers, from fixed texts or from the engine's tables of classes, and
 * Joined puts such lists together in the order in which they are offered.
 */
#include "devtools/editor/FieldConverters.h"

#include "engine/base/Text.h"
#include "feedback/popups/BaseNotification.h"
#include "model/park/NotPlacableReason.h"
#include "ui/BaseWindow.h"

#include <algorithm>

namespace devtools {
namespace {

// Takes the first list by value, so that a caller can move a growing list in. Duplicates stay.
Texts Joined(Texts first, const Texts& second)
{
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

Texts Column(const std::string& table, const std::string& column = "identifier")
{
    // Calling an unassigned std::function would throw, so it is tested first.
    return SheetFieldConverter::GetValidValues ? SheetFieldConverter::GetValidValues(table, column) : Texts();
}

// Returns the sorted names of all classes of that base that can be made.
Texts ClassesOf(const engine::Table& base)
{
    Texts names;
    for (const engine::Table* const table : engine::Table::All()) {
        // Classes without MakeLiving cannot be made, and so are left out.
        if (table->DerivesFrom(base) && table->Traits.MakeLiving)
            names.emplace_back(table->Name);
    }
    std::ranges::sort(names);
    return names;
}

}

std::string FieldConverter::ConvertToText(const engine::ValueType& type, const void* value) const
{
    return engine::WriteText(type, value);
}

std::string CSVConverter::ConvertToText(const engine::ValueType& type, const void* value) const
{
    if (type.Kind != engine::ValueType::List)
        throw engine::ArgumentError("only a list can be written with commas");
    Texts entries;
    // The entries "a" and "b" become "a,b", and an empty list becomes an empty text.
    engine::Walk(type, value,
        [&](const void*, const void* item) { entries.push_back(engine::WriteText(*type.Item, item)); });
    return engine::Join(entries, ",");
}

Texts SheetFieldConverter::GetStandardValues(const std::optional<SheetFieldAttribute>& sheet) const
{
    if (!sheet)
        return {};
    // The parentheses matter: Texts(1) is a list of one empty text, the choice of no value, which
    // thus comes first.
    return Joined(Texts(sheet->CanBeNull ? 1 : 0), Column(sheet->TableId, sheet->ColumnName));
}

Texts SpecialOffersFieldConverter::Values() const
{
    // With "a" and "b" provided, this gives Any, a, b, None; without a provider, Any and None
    // remain.
    return Joined(Joined({ANY_OFFER}, Provided(GetValidValues)), {NONE});
}

Texts OwnerConverter::Values() const { return Joined({"none"}, Column("villagers")); }

Texts QuestProviderConverter::Values() const { return Joined({""}, Column("villagers")); }

Texts EntityConverter::Values() const
{
    Texts values{"park_extension"};
    for (const char* const table : {"villagers", "material_supplier", "building", "decoration", "animals",
             "plants", "enclosures", "containers", "fishing_spots"})
        values = Joined(std::move(values), Column(table));
    return values;
}

Texts NotPlacableReasonConverter::Values() const
{
    return {engine::NameOf(park::NotPlacableReason::NotEnoughPlace)};
}

Texts PopupTypeConverter::Values() const { return ClassesOf(feedback::BaseNotification::kTable); }

Texts WindowTypeConverter::Values() const { return ClassesOf(ui::BaseWindow::kTable); }

}
