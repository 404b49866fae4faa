// A full screen of 1,500 labels and pictures beside a scrolling list of 500 rows: what a frame costs here and
// in Dear ImGui, neither of them drawing. Aims: with nothing changed a tenth of it at most, with every tenth
// element changed, or while the list scrolls, no more than it.
#include "engine/canvas/Canvas.h"
#include "ImGuiScreen.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/RowList.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace {

// Half of the elements are pictures and half are labels, so there are 750 pairs.
constexpr int kElements = 1500;
constexpr int kRows = 500;

// The turn moves the choice along the seven names, so two turns in a row give different texts:
// element 0 has "Ada has 0" at turn 0 and "Bernadette has 0" at turn 1.
std::string TextOf(int element, int turn)
{
    constexpr const char* kNames[] = {"Ada", "Bernadette", "Chris", "Danielle", "Eve", "Ferdinand", "Gil"};
    return fmt::format("{} has {}", kNames[(element + turn) % 7], element);
}

// Writes the screen as the text of a prefab, in which the indentation sets what lies below what.
// Pictures and labels alternate in 30 columns, so a line holds 15 pairs and the 1,500 cells fill
// 50 lines. ImGuiFrame repeats these measures by hand, so a change here needs one there.
std::string Screen()
{
    std::string text = "UI + Canvas\n"
                       "    All + Row Gap=0\n"
                       "        Cells + Rect Grow=3 + Grid Columns=30 Cell=\"0 12\" Gap=1\n";
    for (int i = 0; i < kElements / 2; ++i) {
        text += fmt::format("            P{0} + Image Colour=#17294A\n"
                            "            L{0} + Label Size=16 Wraps=Never Cuts=false Text=\"{1}\"\n",
            i, TextOf(i, 0));
    }
    return text
        + "        List < styles/List + Rect Grow=1\n"
          "            Window\n"
          "                Content\n"
          "                    Row < styles/Raised + Rect Height=72\n"
          "                        Text + Label Size=16 Wraps=Never\n";
}

enum class Change { None, EveryTenth, Scrolling };

void Canvas(benchmark::State& state, Change change)
{
    engine::ManualClock clock;
    const engine::ClockScope scope(clock);
    engine::Runtime runtime(clock);
    engine::Object& screen = engine::Instantiate(*engine::Prefab::Parse(Screen()), runtime.Root());
    // Fills a row for the index it is given. The search includes inactive objects, so it finds the
    // label even when the row is not active at that moment.
    screen.GetBelow<engine::RowList>()->Show(kRows, [](engine::Object& row, int index) {
        row.GetBelow<engine::Label>(engine::Inactive::Include)->SetText(TextOf(index, 0));
    });
    engine::ScrollView& view = *screen.GetBelow<engine::ScrollView>();
    std::vector<engine::Label*> labels;
    std::vector<engine::Image*> images;
    // Splits the cells by whether they have a label. Both vectors keep the order of the children,
    // so labels[i] and images[i] are the pair that Screen wrote for i.
    for (const auto& cell : screen.FindChild("All/Cells")->Children()) {
        if (engine::Label* const label = cell->Get<engine::Label>())
            labels.push_back(label);
        else
            images.push_back(cell->Get<engine::Image>());
    }
    // Three steps before the timing keep the first building of the screen out of the result.
    for (int i = 0; i < 3; ++i)
        runtime.Step();
    int turn = 0;
    for (auto _ : state) {
        ++turn;
        // The test of the change stands in the loop's condition, so the other cases leave at once.
        // With i = 0, 10, 20 and so on, 75 labels and 75 pictures change, a tenth of the 1,500.
        for (int i = 0; change == Change::EveryTenth && i < kElements / 2; i += 10) {
            labels[i]->SetText(TextOf(i, turn));
            // The blue part runs through ten values, so it differs from that of the turn before
            // and the colour really changes.
            images[i]->SetColour({0.1f, 0.2f, static_cast<float>(turn % 10) / 10, 1});
        }
        // The list moves by 10 in each frame up to 29,990 and then jumps back to 0. That stays
        // within the 36,000 that 500 rows of 72 take up.
        if (change == Change::Scrolling)
            view.SetOffset(static_cast<float>(turn % 3000) * 10);
        runtime.Step();
    }
    // Read after the loop and thus outside the timing. It lets a reader check that both sides
    // produce a similar amount of geometry.
    state.counters["vertices"] = static_cast<double>(screen.Get<engine::Canvas>()->Paint().Vertices.size());
}

void CanvasUnchanged(benchmark::State& state) { Canvas(state, Change::None); }
void CanvasEveryTenthChanged(benchmark::State& state) { Canvas(state, Change::EveryTenth); }
void CanvasScrolling(benchmark::State& state) { Canvas(state, Change::Scrolling); }

// Dear ImGui is given the whole screen anew in each frame, so this one timing serves as the
// measure for all three cases of the canvas. The texts are made beforehand, so their formatting is
// not counted.
void ImGuiFrame(benchmark::State& state)
{
    ImGuiScreen screen;
    std::vector<std::string> texts;
    for (int i = 0; i < kElements / 2; ++i)
        texts.push_back(TextOf(i, 0));
    for (auto _ : state) {
        screen.Frame(ImGuiWindowFlags_NoDecoration, [&] {
            for (int i = 0; i < kElements / 2; ++i) {
                const ImVec2 place{static_cast<float>(i % 15) * 64, static_cast<float>(i / 15) * 13};
                ImGui::SetCursorPos(place);
                ImGui::Image(screen.Picture(), {31, 12});
                ImGui::SetCursorPos({place.x + 32, place.y});
                ImGui::TextUnformatted(texts[i].c_str());
            }
            ImGui::SetCursorPos({970, 0});
            ImGui::BeginChild("List", {300, 700});
            // The clipper hands out only the rows in view, about ten at 72 each in a height of
            // 700, so the 500 rows are not all submitted.
            ImGuiListClipper clipper;
            clipper.Begin(kRows);
            while (clipper.Step()) {
                for (int i = clipper.DisplayStart; i < clipper.DisplayEnd; ++i)
                    ImGui::Button(texts[i].c_str(), {280, 72});
            }
            ImGui::EndChild();
        });
    }
    state.counters["vertices"] = screen.Vertices();
}

BENCHMARK(CanvasUnchanged)->Unit(benchmark::kMicrosecond);
BENCHMARK(CanvasEveryTenthChanged)->Unit(benchmark::kMicrosecond);
BENCHMARK(CanvasScrolling)->Unit(benchmark::kMicrosecond);
BENCHMARK(ImGuiFrame)->Unit(benchmark::kMicrosecond);

}

BENCHMARK_MAIN();
