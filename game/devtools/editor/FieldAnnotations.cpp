/*
 * Holds the fixed list that pairs a field of a class with the converter for its values, and finds
 * an entry by those two names. By makes an entry that needs no sheet, while FromSheet adds the
 * table and column that SheetFieldConverter reads. The values themselves are not stored here: the
 * converter fetches them whenever StandardValues is called.
 */
#include "devtools/editor/FieldAnnotations.h"

#include <algorithm>

namespace devtools {
namespace {

// Each entry gets a converter of its own. That costs little, because converters hold no state of
// their own: their providers are static, and so shared by all entries of a type.
template <class Converter>
FieldAnnotation By(const char* className, const char* field)
{
    return {className, field, std::make_shared<Converter>()};
}

// CanBeNull keeps its default of false, so these fields offer no empty choice.
FieldAnnotation FromSheet(
    const char* className, const char* field, const char* table, const char* column = "identifier")
{
    return {className, field, std::make_shared<SheetFieldConverter>(), SheetFieldAttribute{table, column}};
}

}

const std::vector<FieldAnnotation>& FieldAnnotations()
{
    // Built on the first call and kept until the program ends, which keeps the pointers from
    // FindAnnotation valid. Column names reach the provider exactly as written, so a suffix such
    // as "[dont_import]" is part of the name.
    static const std::vector<FieldAnnotation> all{
        FromSheet("AchievementLevelCompletedCondition", "achievement_id", "items", "part_id [dont_import]"),
        FromSheet("AddBoosterAction", "booster_id", "booster"),
        FromSheet("AddBoosterGeneratableAction", "booster_id", "booster"),
        FromSheet("BoosterOpenedCondition", "booster_template", "booster"),
        FromSheet("BoosterOpenedConditionGenerated", "booster_template", "booster"),
        FromSheet("TweenCameraToBuildingAction", "building_id", "buildings"),
        FromSheet("ConvertProductCondition", "product_id", "items"),
        FromSheet("ProductCompletedCondition", "product_id", "items", "product_id [dont_import]"),
        FromSheet("AddProductAction", "product_id", "items"),
        FromSheet("AddSpecificProductAction", "product_id", "items"),
        FromSheet("UnlockProductAction", "product_id", "items"),
        FromSheet("ItemSoldCondition", "object_id", "items"),
        FromSheet("ItemUsedCondition", "item_id", "items"),
        FromSheet("TasksFinishedByProviderCondition", "provider_id", "villagers"),
        FromSheet("ShowTipAction", "tip_id", "tips"),
        By<DialogueFieldConverter>("PlayDialogueAction", "dialogue_id"),
        By<DialogueFieldConverter>("DialogueFinishedCondition", "dialogue_id"),
        By<CSVConverter>("AnyDialogueFinishedCondition", "dialogue_ids"),
        By<OwnerConverter>("VODialogueTemplate", "initial_owner"),
        By<SpeakerConverter>("PlaySpecialAnimationAction", "agent_id"),
        By<PopupTypeConverter>("PopupClosedCondition", "popup_type"),
        By<WindowTypeConverter>("WindowOpenedCondition", "window_type"),
        By<WindowTypeConverter>("WindowClosedCondition", "window_type"),
        By<TaskFieldConverter>("CreateTaskAction", "task_template_id"),
        By<TaskFieldConverter>("CreateTaskAndAcceptAction", "task_template_id"),
        By<TaskFieldConverter>("TaskFailedCondition", "task_template_id"),
        By<TaskFieldConverter>("TaskFinishedCondition", "task_template_id"),
        By<MatchTemplateConverter>("MatchesPlayedCondition", "match_template_id"),
        By<MatchTemplateConverter>("MatchesWonPerTemplateCondition", "match_template_id"),
        By<NotPlacableReasonConverter>("NotPlacableReasonShownCondition", "reason"),
        By<PaymentPackagesFieldConverter>("RemovePaymentPackageAction", "package_id"),
        By<PaymentPackagesFieldConverter>("UnlockPaymentPackageAction", "package_id"),
        By<PaymentPackagesFieldConverter>("PaymentPackageNotActiveCondition", "package_id"),
        By<SpecialOffersFieldConverter>("SpecialOfferActiveCondition", "OfferId"),
    };
    return all;
}

const FieldAnnotation* FindAnnotation(std::string_view className, std::string_view field)
{
    // Both names must match exactly, in case too, as with "OfferId". The class is compared by name
    // alone, so an entry for a base class is not found under a derived one. If a pair were listed
    // twice, the first would win.
    const auto found = std::ranges::find_if(FieldAnnotations(), [&](const FieldAnnotation& annotation) {
        return annotation.Class == className && annotation.Field == field;
    });
    return found == FieldAnnotations().end() ? nullptr : &*found;
}

}
