#pragma once

#include "engine/base/Values.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

// What an editor of the server's data needs to offer the values of a field. The editor assigns the providers;
// one that is not assigned adds nothing.
namespace devtools {

using Texts = std::vector<std::string>;
using ValuesProvider = std::function<Texts()>;

// Names the column of the editor's sheets that holds the values of a field.
struct SheetFieldAttribute {
    std::string TableId, ColumnName;
    bool CanBeNull = false;
};

class FieldConverter {
public:
    virtual ~FieldConverter() = default;

    virtual bool GetStandardValuesSupported() const { return false; }
    bool GetStandardValuesExclusive() const
    {
        return GetStandardValuesSupported();
    } // No other may be chosen.
    // Returns the values anew. An empty text stands for no value.
    virtual Texts GetStandardValues(const std::optional<SheetFieldAttribute>&) const { return {}; }
    virtual std::string ConvertToText(const engine::ValueType& type, const void* value) const;
};

// Shows a list of texts as one text with commas. It throws for a value of any other type.
struct CSVConverter final : FieldConverter {
    std::string ConvertToText(const engine::ValueType& type, const void* value) const override;
};

struct ValueListConverter : FieldConverter {
    bool GetStandardValuesSupported() const final { return true; }
};

struct SheetFieldConverter final : ValueListConverter {
    static inline std::function<Texts(const std::string& tableId, const std::string& columnName)>
        GetValidValues;

    Texts GetStandardValues(const std::optional<SheetFieldAttribute>& sheet) const override;
};

// Offers what a function returns, whatever the field's sheet is.
class ListedConverter : public ValueListConverter {
public:
    Texts GetStandardValues(const std::optional<SheetFieldAttribute>&) const final { return Values(); }

protected:
    virtual Texts Values() const = 0;
    static Texts Provided(const ValuesProvider& provider) { return provider ? provider() : Texts(); }
};

struct DialogueFieldConverter final : ListedConverter {
    static inline ValuesProvider GetValidDialogues;
    Texts Values() const override { return Provided(GetValidDialogues); }
};

struct ExtensionFieldConverter final : ListedConverter {
    static inline ValuesProvider GetValidExtensions;
    Texts Values() const override { return Provided(GetValidExtensions); }
};

struct LeagueTemplateConverter final : ListedConverter {
    static inline ValuesProvider GetLeagueIds;
    Texts Values() const override { return Provided(GetLeagueIds); }
};

struct MatchTemplateConverter final : ListedConverter {
    static inline ValuesProvider GetMatchIds;
    Texts Values() const override { return Provided(GetMatchIds); }
};

struct PaymentPackagesFieldConverter final : ListedConverter {
    static inline ValuesProvider GetValidValues;
    Texts Values() const override { return Provided(GetValidValues); }
};

struct TaskFieldConverter final : ListedConverter {
    static inline ValuesProvider GetValidTasks;
    Texts Values() const override { return Provided(GetValidTasks); }
};

struct WaypointFieldConverter final : ListedConverter {
    static inline ValuesProvider GetValidWaypoints;
    Texts Values() const override { return Provided(GetValidWaypoints); }
};

struct SpecialOffersFieldConverter final : ListedConverter {
    static constexpr const char* ANY_OFFER = "Any";
    static constexpr const char* NONE = "None";
    static inline ValuesProvider GetValidValues;
    Texts Values() const override;
};

struct OwnerConverter final : ListedConverter {
    Texts Values() const override;
};

struct QuestProviderConverter final : ListedConverter {
    Texts Values() const override;
};

struct EntityConverter final : ListedConverter {
    Texts Values() const override;
};

struct SpeakerConverter final : ListedConverter {
    Texts Values() const override { return {"advisor", "mayor", "advisorsurprised"}; }
};

struct NotPlacableReasonConverter final : ListedConverter {
    Texts Values() const override;
};

struct PopupTypeConverter final : ListedConverter {
    Texts Values() const override;
};

struct WindowTypeConverter final : ListedConverter {
    Texts Values() const override;
};

}
