/*
 * Holds the registry of debug pages and the drawing helpers that the pages share. Pages register a
 * factory under their place while the program's constants are being initialised, and the view
 * later has them all built in one go. The helpers draw in immediate mode, and apart from the
 * background tint they keep no state between calls.
 */
#include "devtools/view/AbstractDebugMode.h"

#include "engine/base/Text.h"
#include "engine/overlay/Marks.h"

#include <glm/gtc/quaternion.hpp>

#include <charconv>
#include <cmath>
#include <map>

namespace devtools {
namespace {

// The map lives inside a function because constants in other source files add to it during static
// initialisation, whose order between files is not defined. The first call creates it, whichever
// file comes first.
std::map<PagePlace, PageFactory>& Factories()
{
    static std::map<PagePlace, PageFactory> factories;
    return factories;
}

}

void AddPage(PagePlace place, PageFactory make)
{
    // A place that is taken keeps its first page, and the second registration throws. From a
    // constant at namespace scope that ends the program at start, so a clash shows at once.
    if (!Factories().emplace(place, make).second)
        throw engine::Error(
            "two developers' pages have the place " + std::to_string(static_cast<int>(place)));
}

std::vector<std::unique_ptr<AbstractDebugMode>> MakeRegisteredPages()
{
    std::vector<std::unique_ptr<AbstractDebugMode>> pages;
    // The map is sorted by its key, so pages come out in the order of the PagePlace enumerators,
    // however they were registered.
    for (const auto& [place, make] : Factories())
        pages.push_back(make());
    return pages;
}

std::optional<int> WholeNumberOf(const std::string& text)
{
    const std::string_view digits = engine::Trim(text);
    const char* const end = digits.data() + digits.size();
    int number = 0;
    const auto [stop, error] = std::from_chars(digits.data(), end, number);
    // The whole trimmed text must be used up: " 42 " gives 42, while "42a", an empty text and a
    // number too large for an int give nothing.
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

AbstractDebugMode::AbstractDebugMode(std::string name, std::string description, int priority)
    : Name(std::move(name))
    , Description(std::move(description))
    , Priority(priority)
{
}

overlay::Style AbstractDebugMode::CreateFontStyle(
    int fontSize, FontStyle style, FontColor color, overlay::Align alignment)
{
    const engine::Colour text = color == FontColor::Black ? colours::kBlack
        : color == FontColor::Yellow                      ? colours::kYellow
        : color == FontColor::Red                         ? colours::kRed
                                                          : colours::kWhite;
    return {.FontSize = static_cast<float>(fontSize),
        .IsBold = style == FontStyle::Bold,
        .Align = alignment,
        .Text = text};
}

bool AbstractDebugMode::WideButton(const std::string& text, bool isUsable)
{
    const overlay::Pale pale(!isUsable);
    return overlay::Button(text, BUTTON_STYLE, overlay::kWholeWidth);
}

bool AbstractDebugMode::LabelledField(
    const std::string& label, std::string& text, const overlay::Style& style, float width)
{
    // The row lasts until the end of the function, so the label and the field both fall inside it.
    const overlay::Row row;
    overlay::Label(label, style);
    overlay::Style field = GetBackgroundStyle();
    field.FontSize = style.FontSize;
    return overlay::TextField(text, field, width);
}

void AbstractDebugMode::DrawSquare(const glm::vec3& pos, float spacing, const engine::Colour& color)
{
    // The box is centred on the position and 0.1 thick. A spacing of 2 reaches 1 to each side and
    // 0.05 up and down.
    const glm::vec3 half = glm::vec3(spacing, 0.1f, spacing) / 2.f;
    engine::marks::SetColour(color);
    engine::marks::Box({pos - half, pos + half});
}

void AbstractDebugMode::DrawArrow(const glm::vec3& pos, const glm::vec3& direction,
    const engine::Colour& color, float arrowHeadLength, float arrowHeadAngle)
{
    engine::marks::SetColour(color);
    engine::marks::Ray(pos, direction);
    const glm::vec3 up(0, 1, 0);
    // The heading turns +z about the vertical axis, and the rise tilts it. A direction of (0, 3,
    // 4) has heading 0 and a rise of about 37 degrees, negated because a positive turn about x
    // would tip +z downwards.
    const float rise = std::atan2(direction.y, std::hypot(direction.x, direction.z));
    const glm::quat along =
        glm::angleAxis(std::atan2(direction.x, direction.z), up) * glm::angleAxis(-rise, glm::vec3(1, 0, 0));
    // Both strokes start at the tip and point backwards. An angle of 20 turns them by 200 and 160
    // degrees from the arrow's direction.
    for (const float degrees : {180 + arrowHeadAngle, 180 - arrowHeadAngle}) {
        engine::marks::Ray(pos + direction,
            along * glm::angleAxis(glm::radians(degrees), up) * glm::vec3(0, 0, arrowHeadLength));
    }
}

void AbstractDebugMode::SetGuiBackgroundColor(const engine::Colour& color)
{
    // Only the first tint saves the old colour. A second one before the restore would otherwise
    // save the first tint as if it were the original.
    if (!_savedColor)
        _savedColor = overlay::Look::Current().Background;
    overlay::Look::Current().Background = color;
}

void AbstractDebugMode::RestoreGuiBackgroundColor()
{
    // Taking the saved colour also empties it, so a restore without a tint before it changes
    // nothing.
    if (const std::optional<engine::Colour> saved = std::exchange(_savedColor, std::nullopt))
        overlay::Look::Current().Background = *saved;
}

}
