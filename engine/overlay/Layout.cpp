/*
 * Lays out and draws pages with ImGui, anew in each frame. BeginFrame comes first; then Area, Row,
 * Column and Scroll each push a Line while they live, and items take their place from the
 * innermost one. These objects must end in reverse order, as nested scopes do, because both lines
 * and ImGui's own stacks are popped from the top. Some of the shared variables are cleared in each
 * frame; others, such as lengths and scrolled, carry what was measured into the next. Labels,
 * buttons, text fields and captions are also noted for Items.
 */
#include "engine/overlay/Layout.h"

#include "engine/overlay/Overlay.h"

#include <glm/vector_relational.hpp>
#include <imgui.h>
#include <imgui_stdlib.h>

#include <algorithm>
#include <cmath>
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
std::vector<bool> pales; // of each Pale that lasts, whether it or one around it is on
std::vector<Item> shown;
std::string written; // the text that the active field last gave to its page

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
    // The number depends on how many items came before in this frame. Drawing the same ones in the
    // same order gives an item the same ID again, by which ImGui knows a held button or an active
    // field.
    ImGui::PushID(++items);
}

void Done() { ImGui::PopID(); }

Colour TextColour(const Style& style)
{
    return Times(Times(style.Text, Look::Current().Content), Look::Current().All);
}

ImFont* FontOf(const Style& style)
{
    const auto nearest = std::ranges::min_element(
        kFontPixels, {}, [&](float pixels) { return std::abs(pixels - style.FontSize); });
    // The fonts have to be loaded as all plain sizes and then all bold ones, both in the order of
    // kFontPixels: of four sizes, the third would be 2 when plain and 6 when bold.
    const auto index = (style.IsBold ? std::ssize(kFontPixels) : 0) + (nearest - kFontPixels);
    return ImGui::GetIO().Fonts->Fonts[static_cast<int>(index)];
}

// Keeps what was drawn last for Items.
void Note(Item::Kind kind, const std::string& text, const Style& style)
{
    // This asks ImGui for the last item, so it must run before anything else is drawn, even a
    // Dummy.
    const ImVec2 from = ImGui::GetItemRectMin(), to = ImGui::GetItemRectMax();
    const ImVec2 middle((from.x + to.x) / 2, (from.y + to.y) / 2);
    shown.push_back({kind, text, TextColour(style), {middle.x, middle.y},
        ImGui::IsRectVisible(middle, middle), !pales.empty() && pales.back()});
}

// Colours and letters of a style, for one item.
class Styled {
public:
    explicit Styled(const Style& style)
    {
        const Look& look = Look::Current();
        const Colour text = TextColour(style);
        const Colour back = Times(Times(style.Background, look.Background), look.All);
        ImGui::PushStyleColor(ImGuiCol_Text, Shade(text));
        ImGui::PushStyleColor(ImGuiCol_Button, Shade(back));
        ImGui::PushStyleColor(ImGuiCol_FrameBg, Shade(back));
        ImGui::PushStyleColor(ImGuiCol_ButtonHovered, Shade(back, 1.25f));
        ImGui::PushStyleColor(ImGuiCol_ButtonActive, Shade(back, 0.8f));
        ImGui::PushStyleVar(ImGuiStyleVar_ButtonTextAlign, ImVec2(Part(style.Align), 0.5f));
        ImFont* const font = FontOf(style);
        ImGui::PushFont(font);
        // The nearest font is scaled to the exact size: 20 pixels from a font of 16 need 1.25. The
        // scale holds for the whole window, hence the reset in the destructor.
        ImGui::SetWindowFontScale(style.FontSize / font->FontSize);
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

// A field that is written in keeps its own text. When the page has corrected that, the field takes it over.
int FollowPage(ImGuiInputTextCallbackData* field)
{
    const std::string& ofPage = *static_cast<const std::string*>(field->UserData);
    // True only when the page has changed the text and nothing was typed since. If 12a was typed
    // and the page made it 12, written and the buffer are both 12a, so 12 goes in. If the buffer
    // is at 12ab already, the typing stays.
    if (ofPage != written && written == field->Buf) {
        field->DeleteChars(0, field->BufTextLen);
        field->InsertChars(0, ofPage.c_str());
    }
    return 0;
}

void BeginLine(bool isRow, float width)
{
    Next();
    ImGui::BeginGroup();
    const ImVec2 room = ImGui::GetContentRegionAvail();
    // The Id is taken within the line's own ID scope, so that it finds its length of the last
    // frame again.
    lines.push_back({isRow, true, ImGui::GetID("line"), ImGui::GetCursorPos(),
        isRow ? (width ? width : room.x) : room.y});
    // One width is pushed in either case, as EndLine pops one whatever was given.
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
    // Without the stretched part, or the next frame would take flexible spaces for content and
    // leave them no room.
    lengths[line.Id] = (line.IsRow ? size.x : size.y) - line.Stretched;
    Done();
}

}

void BeginFrame()
{
    lines.clear();
    areas.clear();
    shown.clear();
    items = 0;
}

const std::vector<Item>& Items() { return shown; }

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
    // ImGui may give the window another size than was asked for, so the area is noted with the
    // real one.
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
    // When the position is not the one told last, the page has set it, say from 0 to 200, and it
    // overrides ImGui's. Otherwise the destructor reports how far the user has scrolled, so the
    // referenced position must outlive this object.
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

Pale::Pale(bool isPale)
{
    // ImGui keeps an inner Pale(false) disabled within a pale one, and this entry has to say the
    // same for Note.
    pales.push_back(isPale || (!pales.empty() && pales.back()));
    ImGui::BeginDisabled(isPale);
}

Pale::~Pale()
{
    ImGui::EndDisabled();
    pales.pop_back();
}

void Label(const std::string& text, const Style& style, float width)
{
    Next();
    {
        const Styled styled(style);
        const ImVec2 size = ImGui::CalcTextSize(text.c_str());
        const bool isInRow = !lines.empty() && lines.back().IsRow;
        // In a row without a width nothing is spare, so the label is as wide as its text and the
        // alignment has no effect. Elsewhere, 200 of room and a text of 120 leave 80, so a centred
        // text starts 40 further on.
        const float room = width > 0 || isInRow ? width : ImGui::GetContentRegionAvail().x;
        const float spare = std::max(room - size.x, 0.f);
        const ImVec2 start = ImGui::GetCursorPos();
        ImGui::SetCursorPosX(start.x + spare * Styled::Part(style.Align));
        ImGui::PushTextWrapPos(style.Wraps ? 0.f : -1.f);
        ImGui::TextUnformatted(text.data(), text.data() + text.size());
        ImGui::PopTextWrapPos();
        Note(Item::Kind::Label, text, style);
        if (width > 0 || style.Height > 0) {
            // The text alone takes only its own size. A Dummy from the same start reserves the
            // whole box, so that what follows is placed after it.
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
        Note(Item::Kind::Button, text, style);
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
        if (width != 0)
            ImGui::SetNextItemWidth(width);
        const ImVec2 usual = ImGui::GetStyle().FramePadding;
        // ImGui makes a field as high as its letters and twice the padding: a height of 40 with
        // letters of 20 needs 10. GetFontSize already gives the size of the style, because styled
        // comes first.
        ImGui::PushStyleVar(ImGuiStyleVar_FramePadding,
            ImVec2(usual.x, std::max((style.Height - ImGui::GetFontSize()) / 2, usual.y)));
        // The field edits a copy, so that FollowPage can still compare with what the page gave.
        std::string edited = text;
        hasChanged =
            ImGui::InputText("##text", &edited, ImGuiInputTextFlags_CallbackAlways, FollowPage, &text);
        ImGui::PopStyleVar();
        if (hasChanged)
            text = edited;
        if (ImGui::IsItemActive())
            written = text;
        Note(Item::Kind::TextField, text, style);
    }
    Done();
    return hasChanged;
}

bool SelectionGrid(int& selected, const std::vector<std::string>& names, int columns, const Style& style)
{
    // The old choice stays marked until the whole grid is drawn, and pressing the chosen name
    // again returns false.
    const int before = selected;
    columns = std::max(columns, 1);
    Style chosen = style;
    std::swap(chosen.Text, chosen.Background);
    const Column grid;
    const float gap = ImGui::GetStyle().ItemSpacing.x;
    // With 320 of room, gaps of 10 and 3 columns, each button gets (320 - 20) / 3 = 100. Button
    // gets at least 1, because ImGui gives 0 and negative widths a meaning of their own.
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

void LongList(int count, const std::function<void(int index)>& drawRow)
{
    // The clipper works out the rows in view from the height of one, so all must be equally high,
    // and drawRow is not called for those out of view.
    ImGuiListClipper clipper;
    clipper.Begin(count);
    while (clipper.Step()) {
        for (int index = clipper.DisplayStart; index < clipper.DisplayEnd; ++index)
            drawRow(index);
    }
}

bool IsAtEnd() { return ImGui::GetScrollY() >= ImGui::GetScrollMaxY(); }

void ScrollToStart() { ImGui::SetScrollY(0); }

// This scrolls to the place reached so far, so it has to be called after the last item.
void ScrollToEnd() { ImGui::SetScrollHereY(1); }

void Caption(const std::string& text, const Style& style)
{
    ImFont* const font = FontOf(style);
    const ImVec2 screen = ImGui::GetIO().DisplaySize;
    const ImVec2 size = font->CalcTextSizeA(style.FontSize, screen.x, 0, text.c_str());
    const ImVec2 place(
        std::floor((screen.x - size.x) * Styled::Part(style.Align)), std::floor((screen.y - size.y) / 2));
    const Colour colour = TextColour(style);
    // Drawn behind all windows and outside any line, so a caption needs no Area and moves no other
    // item.
    ImDrawList& drawn = *ImGui::GetBackgroundDrawList();
    drawn.AddText(font, style.FontSize, {place.x + 1, place.y + 1}, IM_COL32_BLACK, text.c_str()); // a shadow
    drawn.AddText(font, style.FontSize, place, ImGui::ColorConvertFloat4ToU32(Shade(colour)), text.c_str());
    shown.push_back({Item::Kind::Label, text, colour, {place.x + size.x / 2, screen.y / 2}});
}

void FlexibleSpace()
{
    if (lines.empty())
        return;
    Line& line = lines.back();
    // With a Room of 300 and 220 of content in the last frame, 80 are spare. A line without an
    // earlier frame counts as 0 long, so its space first takes the whole room and settles in the
    // next frame.
    const float spare = std::max(line.Room - lengths[line.Id], 0.f);
    line.Stretched += spare;
    Space(spare);
}

}
