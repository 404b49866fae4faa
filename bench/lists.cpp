// The frame while a list of 1,000 rows scrolls, each with a picture, three texts and a button: here and in
// Dear ImGui with its clipper, neither of them drawing. Aim: no slower than it.
#include "ImGuiScreen.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/RowList.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <array>

namespace {

constexpr int kRows = 1000;
// The pitch is the row's height and a gap of 12.
constexpr float kRowHeight = 64, kPitch = 76;
// These names must match the children of Row in the screen below, and their order that of the
// columns in Texts().
constexpr const char* kLabels[] = {"Name", "Place", "Level"};

// The row's height is written out here and must stay equal to kRowHeight, or the two lists no
// longer show rows of the same size.
constexpr const char* kScreen = R"(
UI + Canvas
    List < styles/List + SwipeListConfig disabled
        Window
            Content
                Row < styles/Panel + Rect Height=64 + Row Padding="12 0"
                    Picture + Rect Width=48 Height=48 + Image Sprite=icon_ball
                    Name < styles/Strong + Rect Width=400
                    Place < styles/Text + Rect Width=300
                    Level < styles/Quiet + Rect Width=200
                    Buy < styles/Button + Rect Width=160
                        Text + Label Text=Buy
)";

// Row 57 reads "Bernadette 57", "Goal", "Level 7". The texts are made before the timed loops, so
// neither side pays for formatting them.
std::vector<std::array<std::string, 3>> Texts()
{
    constexpr const char* kNames[] = {"Ada", "Bernadette", "Chris", "Danielle", "Eve", "Ferdinand", "Gil"};
    std::vector<std::array<std::string, 3>> texts;
    for (int i = 0; i < kRows; ++i)
        texts.push_back({fmt::format("{} {}", kNames[i % 7], i), i % 3 ? "Midfield" : "Goal",
            fmt::format("Level {}", i % 50)});
    return texts;
}

// The argument is how far the list moves in a frame.
float OffsetAt(int frame, const benchmark::State& state)
{
    // The offset wraps at 990 * 76 = 75,240, ten rows before the end. At 76 a frame, frame 990
    // therefore jumps back to the top, which exchanges all visible rows at once.
    return static_cast<float>(frame * state.range(0) % static_cast<int>((kRows - 10) * kPitch));
}

void RowListScrolling(benchmark::State& state)
{
    engine::ManualClock clock;
    const engine::ClockScope scope(clock);
    engine::Runtime runtime(clock);
    engine::Object& screen = engine::Instantiate(*engine::Prefab::Parse(kScreen), runtime.Root());
    const auto texts = Texts();
    // The list asks for a row by its index, and column i of the texts goes to the child named
    // kLabels[i].
    screen.GetBelow<engine::RowList>()->Show(kRows, [&](engine::Object& row, int index) {
        for (size_t i = 0; i < 3; ++i)
            row.FindChild(kLabels[i])->Get<engine::Label>()->SetText(texts[index][i]);
    });
    engine::ScrollView& view = *screen.GetBelow<engine::ScrollView>();
    // These steps keep the work of the first frames, such as making rows, out of the timed loop.
    for (int i = 0; i < 3; ++i)
        runtime.Step();
    int frame = 0;
    for (auto _ : state) {
        // The offset is set before the step, so that the step has to deal with the movement.
        view.SetOffset(OffsetAt(++frame, state));
        runtime.Step();
    }
    // The canvas is painted once, after the timing, only to count what a comparable picture
    // consists of.
    state.counters["vertices"] = static_cast<double>(screen.Get<engine::Canvas>()->Paint().Vertices.size());
}

void ImGuiScrolling(benchmark::State& state)
{
    ImGuiScreen screen;
    ImGui::GetStyle().FrameRounding = 12;
    // A button of height 64 and this gap of 12 advance the cursor by 76, which is what the clipper
    // is told. If they differed, rows would drift from the places it computes.
    ImGui::GetStyle().ItemSpacing = {12, kPitch - kRowHeight};
    const auto texts = Texts();
    int frame = 0;
    for (auto _ : state) {
        screen.Frame(ImGuiWindowFlags_NoTitleBar, [&] {
            // Dear ImGui applies the new scroll position when the window next begins, so a frame
            // shows the offset set in the one before. The distance moved per frame is the same.
            ImGui::SetScrollY(OffsetAt(++frame, state));
            ImGuiListClipper clipper;
            clipper.Begin(kRows, kPitch);
            // Step() must be called until it returns false: it names the ranges to submit and
            // finally moves the cursor past the last row, so that the window can scroll over all
            // of them.
            while (clipper.Step()) {
                for (int i = clipper.DisplayStart; i < clipper.DisplayEnd; ++i) {
                    // The corner is read before any widget moves the cursor, and the background is
                    // added first so that it lies beneath the row's content.
                    const ImVec2 corner = ImGui::GetCursorScreenPos();
                    ImGui::GetWindowDrawList()->AddRectFilled(
                        corner, {1256, corner.y + kRowHeight}, 0xFF4A2917, 12);
                    // All buttons have the label "Buy", from which their identity is derived.
                    // Without the row's number they would clash.
                    ImGui::PushID(i);
                    ImGui::Image(screen.Picture(), {48, 48});
                    for (size_t column = 0; column < 3; ++column) {
                        // The columns start at 80, 430 and 780.
                        ImGui::SameLine(80 + 350 * static_cast<float>(column));
                        ImGui::TextUnformatted(texts[i][column].c_str());
                    }
                    ImGui::SameLine(1080);
                    ImGui::Button("Buy", {160, kRowHeight});
                    ImGui::PopID();
                }
            }
        });
    }
    state.counters["vertices"] = screen.Vertices();
}

// At 10 a frame, a new row comes into view about every eighth frame; at 76, one comes with each
// frame.
BENCHMARK(RowListScrolling)->Arg(10)->Arg(76)->Unit(benchmark::kMicrosecond);
BENCHMARK(ImGuiScrolling)->Arg(10)->Arg(76)->Unit(benchmark::kMicrosecond);

}

BENCHMARK_MAIN();
