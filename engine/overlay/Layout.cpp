#include "engine/overlay/Layout.h"

#include "engine/overlay/Overlay.h"

#include <glm/vector_relational.hpp>
#include <imgui.h>
#include <imgui_stdlib.h>

#include <algorithm>
#include <map>

namespace engine::overlay {
namespace {

// A row or column that is being filled.
struct Line {
    bool IsRow = false;
    bool IsEmpty = true;
    ImGuiID Id = 0;
    ImVec2 Start{};
    float Room = 0; // along the line
    float Stretched = 0; // by flexible spaces
};

std::vector<Line> lines;
std::vector<std::pair<glm::vec2, glm::vec2>> areas; // from, to
std::map<ImGuiID, float> lengths; // of what stood in each line in the last frame, without flexible spaces
std::map<ImGuiID, glm::vec2> scrolled; // what the pages were told last
int items = 0;

Colour Times(const Colour& a, const Colour& b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }

ImVec4 Shade(const Colour& colour, float by = 1)
{
    return {
        std::min(colour.R * by, 1.f), std::min(colour.G * by, 1.f), std::min(colour.B * by, 1.f), colour.A};
}

// Goes to the place of the next item and gives it a name of its own.
void Next()
{
    if (!lines.empty()) {
        Line& line = lines.back();
        if (line.IsRow && !line.IsEmpty)
            ImGui::SameLine();
        line.IsEmpty = false;
    }
    ImGui::PushID(++items);
}

void Done() { ImGui::PopID(); }

// Colours and letters of a style, for one item.
class Styled {
public:
    explicit Styled(const Style& style)
    {
        const Look& look = Look::Current();
        const Colour text = Times(Times(style.Text, look.Content), look.All);
        const Colour back = Times(Times(style.Background, look.Background), look.All);
        ImGui::PushStyleColor(ImGuiCol_Text, Shade(text));
        ImGui::PushStyleColor(ImGuiCol_Button, Shade(back));
        ImGui::PushStyleColor(ImGuiCol_FrameBg, Shade(back));
        ImGui::PushStyleColor(ImGuiCol_ButtonHovered, Shade(back, 1.25f));
        ImGui::PushStyleColor(ImGuiCol_ButtonActive, Shade(back, 0.8f));
        ImGui::PushStyleVar(ImGuiStyleVar_ButtonTextAlign, ImVec2(Part(style.Align), 0.5f));
        constexpr int kSizes = std::size(kFontPixels);
        const int size = style.FontSize > (kFontPixels[0] + kFontPixels[1]) / 2 ? 1 : 0;
        ImGui::PushFont(ImGui::GetIO().Fonts->Fonts[(style.IsBold ? kSizes : 0) + size]);
        ImGui::SetWindowFontScale(style.FontSize / kFontPixels[size]);
    }
    ~Styled()
    {
        ImGui::SetWindowFontScale(1);
        ImGui::PopFont();
        ImGui::PopStyleVar();
        ImGui::PopStyleColor(5);
    }
    Styled(const Styled&) = delete;
    Styled& operator=(const Styled&) = delete;

    static float Part(Align align) { return align == Align::Left ? 0 : align == Align::Centre ? 0.5f : 1; }
};

void BeginLine(bool isRow, float width)
{
    Next();
    ImGui::BeginGroup();
    const ImVec2 room = ImGui::GetContentRegionAvail();
    lines.push_back({isRow, true, ImGui::GetID("line"), ImGui::GetCursorPos(),
        isRow ? (width ? width : room.x) : room.y});
    if (width)
        ImGui::PushItemWidth(width);
    else
        ImGui::PushItemWidth(ImGui::CalcItemWidth());
}

void EndLine()
{
    const Line line = lines.back();
    lines.pop_back();
    ImGui::PopItemWidth();
    ImGui::EndGroup();
    const ImVec2 size = ImGui::GetItemRectSize();
    lengths[line.Id] = (line.IsRow ? size.x : size.y) - line.Stretched;
    Done();
}

}

void BeginFrame()
{
    lines.clear();
    areas.clear();
    items = 0;
}

bool IsOnArea(const glm::vec2& pixels)
{
    return std::ranges::any_of(areas, [&](const auto& area) {
        return glm::all(glm::greaterThanEqual(pixels, area.first))
            && glm::all(glm::lessThan(pixels, area.second));
    });
}

Look& Look::Current()
{
    static Look look;
    return look;
}

Area::Area(const glm::vec2& place, const glm::vec2& size, const Style& style)
{
    const Look& look = Look::Current();
    ImGui::SetNextWindowPos({place.x, place.y});
    ImGui::SetNextWindowSize({size.x, size.y});
    ImGui::PushStyleColor(
        ImGuiCol_WindowBg, Shade(Times(Times(style.Background, look.Background), look.All)));
    const std::string name = "area" + std::to_string(++items);
    ImGui::Begin(name.c_str(), nullptr,
        ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoSavedSettings);
    lines.push_back(
        {false, true, ImGui::GetID("line"), ImGui::GetCursorPos(), ImGui::GetContentRegionAvail().y});
    const ImVec2 start = ImGui::GetWindowPos(), real = ImGui::GetWindowSize();
    areas.emplace_back(glm::vec2(start.x, start.y), glm::vec2(start.x + real.x, start.y + real.y));
}

Area::~Area()
{
    lines.pop_back();
    ImGui::End();
    ImGui::PopStyleColor();
}

Row::Row(float width) { BeginLine(true, width); }
Row::~Row() { EndLine(); }
Column::Column(float width) { BeginLine(false, width); }
Column::~Column() { EndLine(); }

Scroll::Scroll(glm::vec2& position, const glm::vec2& size)
    : _position(position)
{
    Next();
    ImGui::BeginChild("scroll", {size.x, size.y}, false, ImGuiWindowFlags_HorizontalScrollbar);
    _isMoved = scrolled[ImGui::GetID("line")] != position;
    if (_isMoved) {
        ImGui::SetScrollX(position.x);
        ImGui::SetScrollY(position.y);
    }
    lines.push_back(
        {false, true, ImGui::GetID("line"), ImGui::GetCursorPos(), ImGui::GetContentRegionAvail().y});
}

Scroll::~Scroll()
{
    if (!_isMoved) // else it gets there in the next frame
        _position = {ImGui::GetScrollX(), ImGui::GetScrollY()};
    scrolled[lines.back().Id] = _position;
    lines.pop_back();
    ImGui::EndChild();
    Done();
}

void Label(const std::string& text, const Style& style, float width)
{
    Next();
    {
        const Styled styled(style);
        const ImVec2 size = ImGui::CalcTextSize(text.c_str());
        const float spare = std::max(width - size.x, 0.f);
        const ImVec2 start = ImGui::GetCursorPos();
        ImGui::SetCursorPosX(start.x + spare * Styled::Part(style.Align));
        ImGui::TextUnformatted(text.data(), text.data() + text.size());
        if (width > 0 || style.Height > 0) {
            ImGui::SetCursorPos(start);
            ImGui::Dummy({std::max(width, size.x), std::max(style.Height, size.y)});
        }
    }
    Done();
}

bool Button(const std::string& text, const Style& style, float width)
{
    Next();
    bool isPressed = false;
    {
        const Styled styled(style);
        isPressed = ImGui::Button(text.empty() ? " " : text.c_str(), {width, style.Height});
    }
    Done();
    return isPressed;
}

bool TextField(std::string& text, const Style& style, float width)
{
    Next();
    bool hasChanged = false;
    {
        const Styled styled(style);
        if (width > 0)
            ImGui::SetNextItemWidth(width);
        hasChanged = ImGui::InputText("##text", &text);
    }
    Done();
    return hasChanged;
}

bool SelectionGrid(int& selected, const std::vector<std::string>& names, int columns, const Style& style)
{
    const int before = selected;
    columns = std::max(columns, 1);
    Style chosen = style;
    std::swap(chosen.Text, chosen.Background);
    const Column grid;
    const float gap = ImGui::GetStyle().ItemSpacing.x;
    const float width = (ImGui::GetContentRegionAvail().x - gap * static_cast<float>(columns - 1))
        / static_cast<float>(columns);
    for (size_t first = 0; first < names.size(); first += static_cast<size_t>(columns)) {
        const Row row;
        for (size_t i = first; i < std::min(first + static_cast<size_t>(columns), names.size()); ++i) {
            if (Button(names[i], static_cast<int>(i) == before ? chosen : style, std::max(width, 1.f)))
                selected = static_cast<int>(i);
        }
    }
    return selected != before;
}

void Space(float pixels)
{
    if (!lines.empty() && lines.back().IsRow) {
        ImGui::SameLine(0, pixels);
        lines.back().IsEmpty = true; // the next one is in its place already
    } else {
        ImGui::SetCursorPosY(ImGui::GetCursorPosY() + pixels);
    }
}

void FlexibleSpace()
{
    if (lines.empty())
        return;
    Line& line = lines.back();
    const float spare = std::max(line.Room - lengths[line.Id], 0.f);
    line.Stretched += spare;
    Space(spare);
}

}
