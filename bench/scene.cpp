// What the player sees in a match, drawn by the processor: a pitch with its stand, 14 footballers who run and
// 300 elements of interface at 1280 x 720. Aim: 30 frames a second.
#include "engine/draw/Window.h"
#include "engine/scene/Prefab.h"

#include <fmt/format.h>

#include <chrono>
#include <ctime>
#include <fstream>

namespace {

constexpr int kFigures = 14, kElements = 300, kFrames = 120;

std::string Scene()
{
    std::string text = "Scene\n"
                       "    Camera at=\"0 16 -22\" turned=\"38 0 0\"\n"
                       "        + Camera FieldOfView=45 Background=#0E1B33\n"
                       "    UICamera at=\"0 0 -50\"\n"
                       "        + Camera Layers=[UI] Order=10 Clear=Depth FieldOfView=0 Height=10\n"
                       "    Light turned=\"50 -35 0\" + Light\n"
                       "    Pitch < models/pitch\n"
                       "    Goal < models/goal at=\"0 0 23.65\" turned=\"0 180 0\"\n"
                       "    Stand < models/stand at=\"0 0 27\" turned=\"0 180 0\"\n"
                       "        + ClipPlayer Clip=models/stand#cheer PlaysWhenShown=true\n";
    // Five players stand in a row, 4 apart in x from -8 to 8, and the rows lie at z -6, 0 and 6,
    // so 14 players leave the last row one short. Player7 gets x = 2 * 4 - 8 = 0, z = 1 * 6 - 6 =
    // 0 and a turn of 350 degrees.
    for (int i = 0; i < kFigures; ++i) {
        text += fmt::format("    Player{} < models/footballer at=\"{} 0 {}\" turned=\"0 {} 0\"\n"
                            "        + ClipPlayer Clip=models/footballer#run PlaysWhenShown=true\n"
                            "        + ContactShadow\n",
            i, (i % 5) * 4 - 8, (i / 5) * 6 - 6, i * 50);
    }
    text += "    UI layer=UI + Canvas\n"
            "        Cells + Grid Columns=30 Cell=\"40 24\" Gap=2\n";
    // Each pass adds two elements, an image and a label, so 150 passes make the 300. Their
    // indentation must stay deeper than that of Cells, which puts them into its grid.
    for (int i = 0; i < kElements / 2; ++i) {
        text += fmt::format("            P{0} + Image Colour=#17294AC0\n"
                            "            L{0} + Label Size=16 Wraps=Never Cuts=false Text=\"{0}\"\n",
            i);
    }
    return text;
}

struct MilliSeconds { // a frame
    double Passed, Worked; // by the clock, and by all processors together: other programs do not count
};

// Game time moves by exactly 1/30 s a step, however long the step really takes, so each call plays
// the same 4 s of movement over its 120 frames. The results are means: 2.4 s in all gives 20 ms a
// frame.
MilliSeconds Measure(engine::Runtime& runtime, engine::ManualClock& clock)
{
    const auto start = std::chrono::steady_clock::now();
    const std::clock_t worked = std::clock();
    for (int i = 0; i < kFrames; ++i) {
        clock.Advance(1 / 30.0);
        runtime.Step();
    }
    const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - start;
    return {passed.count() / kFrames, (std::clock() - worked) * 1000.0 / CLOCKS_PER_SEC / kFrames};
}

long ResidentMegabytes()
{
    long size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    // The second number in statm counts pages, taken here as 4 KB each, and the division rounds
    // down: 51,300 pages are 205,200 KB, shown as 200 MB.
    return resident * 4 / 1024;
}

}

int main()
{
    engine::ManualClock clock;
    const engine::ClockScope scope(clock);
    engine::Runtime runtime(clock);
    engine::Window window(runtime, "Bench", {1280, 720}, engine::Display::None);
    runtime.LoadScene(*engine::Prefab::Parse(Scene()));
    Measure(runtime, clock); // shaders and textures are ready after it
    const MilliSeconds whole = Measure(runtime, clock);
    // Copied before rasterising is switched off, so that the counts belong to the last frame of
    // the full measurement.
    const engine::Renderer::Figures figures = window.GetRenderer().LastFrame();
    window.GetRenderer().SetRasterising(false);
    const MilliSeconds without = Measure(runtime, clock);
    // The gap between the two values of work is what rasterising costs. Work can exceed the time
    // of a frame when several threads share it.
    fmt::print("{:.1f} frames a second, {:.1f} ms a frame\n"
               "{:.1f} ms of work a frame, {:.1f} ms without rasterising\n"
               "{} draw calls, {} triangles, {} MB of memory\n",
        1000 / whole.Passed, whole.Passed, whole.Worked, without.Worked, figures.DrawCalls, figures.Triangles,
        ResidentMegabytes());
    return 0;
}
