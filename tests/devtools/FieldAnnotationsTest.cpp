/*
 * Checks which values are offered for annotated fields and how a list is written as text.
 * Annotations name classes and fields as text, so one test looks each of them up in the engine's
 * tables. Converters add fixed values to those of a static GetValidValues function, which one test
 * replaces with its own and resets.
 */
#include "devtools/editor/FieldAnnotations.h"

#include "engine/base/Table.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace devtools {
namespace {

// The pair must be annotated, as the result is used without a check.
Texts ValuesOf(const char* className, const char* field)
{
    return FindAnnotation(className, field)->StandardValues();
}

TEST(FieldAnnotations, NameOnlyClassesAndFieldsThatExist)
{
    for (const FieldAnnotation& annotation : FieldAnnotations()) {
        const engine::Table* const table = engine::Table::Find(annotation.Class);
        EXPECT_TRUE(table && table->FindField(annotation.Field))
            << annotation.Class << "." << annotation.Field;
    }
}

TEST(FieldAnnotations, OfferTheFixedValuesAroundThoseOfTheProviders)
{
    // Without providers just the fixed values are offered, which may be none.
    EXPECT_EQ(ValuesOf("SpecialOfferActiveCondition", "OfferId"), (Texts{"Any", "None"}));
    EXPECT_EQ(EntityConverter().Values(), Texts{"park_extension"});
    EXPECT_EQ(ValuesOf("TaskFailedCondition", "task_template_id"), Texts());

    SpecialOffersFieldConverter::GetValidValues = [] { return Texts{"offer_care"}; };
    // Answers with the names it was asked for, so the expected texts show which table and column a
    // converter uses.
    SheetFieldConverter::GetValidValues = [](auto& table, auto& column) {
        return Texts{table + "." + column};
    };
    EXPECT_EQ(ValuesOf("SpecialOfferActiveCondition", "OfferId"), (Texts{"Any", "offer_care", "None"}));
    EXPECT_EQ(ValuesOf("ShowTipAction", "tip_id"), Texts{"tips.identifier"});
    // The third value puts an empty choice in front.
    EXPECT_EQ(
        SheetFieldConverter().GetStandardValues(SheetFieldAttribute{"a", "b", true}), (Texts{"", "a.b"}));
    EXPECT_EQ(OwnerConverter().Values(), (Texts{"none", "villagers.identifier"}));
    EXPECT_EQ(QuestProviderConverter().Values(), (Texts{"", "villagers.identifier"}));
    // The fixed park_extension and nine answers of the provider.
    EXPECT_EQ(EntityConverter().Values().size(), 10U);
    // The providers are static and would otherwise stay set for the tests that follow.
    SpecialOffersFieldConverter::GetValidValues = nullptr;
    SheetFieldConverter::GetValidValues = nullptr;
}

TEST(FieldAnnotations, WindowsAndPopupsAreFoundByTheirClasses)
{
    const Texts windows = ValuesOf("WindowOpenedCondition", "window_type"),
                popups = PopupTypeConverter().Values();
    // Both searches need sorted lists, so they rely on the converters returning their names in
    // order.
    EXPECT_TRUE(std::ranges::includes(windows, Texts{"BaseWindow", "ShopWindow", "TeamWindow"}));
    EXPECT_TRUE(std::ranges::binary_search(popups, "LevelUpNotification"));
    EXPECT_FALSE(std::ranges::binary_search(popups, "ShopWindow"));
}

TEST(FieldAnnotations, AListIsShownWithCommas)
{
    const FieldConverter& converter =
        *FindAnnotation("AnyDialogueFinishedCondition", "dialogue_ids")->Converter;
    // A list has no standard values to choose from, but it can still be written as text.
    EXPECT_FALSE(converter.GetStandardValuesSupported());
    for (const auto& [list, text] : {std::pair{Texts{"a", "b", "c"}, "a,b,c"}, {Texts(), ""}})
        EXPECT_EQ(converter.ConvertToText(*engine::ValueTypeOf<Texts>(), &list), text);
}

}
}
