// What the ground under the game costs: frames, copies of prefabs, reading of records, the start.
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace engine {
namespace {

// Has a number, a handle and a text, so that copying and reading it covers three different kinds
// of field.
struct Walker : Component {
    // Does next to nothing, so the time of a frame is mostly that of the engine reaching the
    // component.
    void Update(float seconds) override { Way += seconds; }
    float Way = 0;
    Handle<Walker> Friend;
    std::string Text;
    static const Table kTable;
};
// The name given here is the one that the prefab texts further down use, so the two must change
// together.
const Table Walker::kTable = Describe<Walker, Component>(
    "BenchWalker", {{"Way", &Walker::Way}, {"Friend", &Walker::Friend}, {"Text", &Walker::Text}});

void Frame10000Components(benchmark::State& state)
{
    ManualClock clock;
    Runtime runtime(clock);
    for (int i = 0; i < 10000; ++i)
        runtime.Root().AddChild("Walker").AddComponent<Walker>();
    for (auto _ : state) {
        // The manual clock moves only when told to. Each frame advances it by 0.02 seconds, which
        // makes 50 frames a second whatever the real speed is.
        clock.Advance(0.02);
        runtime.Step();
    }
}
BENCHMARK(Frame10000Components)->Unit(benchmark::kMicrosecond);

// Has no end: it is resumed, loops once and waits again, which leaves only the cost of the
// engine's waking it.
Routine Wait()
{
    for (;;)
        co_await NextFrame();
}

// All the routines belong to a single component, so its own Update hardly counts beside the 10,000
// resumptions.
void Frame10000Routines(benchmark::State& state)
{
    ManualClock clock;
    Runtime runtime(clock);
    Walker& walker = runtime.Root().AddChild("Walker").AddComponent<Walker>();
    for (int i = 0; i < 10000; ++i)
        walker.StartRoutine(Wait());
    for (auto _ : state) {
        clock.Advance(0.02);
        runtime.Step();
    }
}
BENCHMARK(Frame10000Routines)->Unit(benchmark::kMicrosecond);

void Instantiate200Objects1000Times(benchmark::State& state)
{
    ManualClock clock;
    Runtime runtime(clock);
    // The root and 199 children make 200 objects. The number of the child appears in its name, its
    // Way and its Text: Child7 has Way=7 and the text "number 7".
    std::string text = "Root\n";
    for (int i = 0; i < 199; ++i)
        text +=
            fmt::format("    Child{}\n        + BenchWalker Way={} Friend=. Text=\"number {}\"\n", i, i, i);
    // Parsed once outside the loop, so only the copying is timed and not the reading of the text.
    const Ref<Prefab> prefab = Prefab::Parse(text);
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i) {
            // A step follows whenever i ends in 9, so no more than ten destroyed copies, or 2,000
            // objects, come between two steps. Those 100 steps are part of the time.
            Instantiate(*prefab, runtime.Root()).Destroy();
            if (i % 10 == 9)
                runtime.Step();
        }
    }
}
BENCHMARK(Instantiate200Objects1000Times)->Unit(benchmark::kMillisecond);

// Mixes texts, numbers, a flag, a list and a map, so that reading a record takes in fields of many
// kinds.
struct Player {
    std::string Id, Name, Template;
    int Level = 0, Experience = 0, Matches = 0;
    float Value = 0;
    bool IsNew = false;
    std::vector<int> Stats;
    OrderedMap<std::string, int> Limits;
    static const Table kTable;
};
// Ties each key of the document to a member. The keys need not match the names of the members:
// "xp" stands for Experience.
const Table Player::kTable = Describe<Player>("BenchPlayer",
    {
        {"_id", &Player::Id},
        {"name", &Player::Name},
        {"template_id", &Player::Template},
        {"level", &Player::Level},
        {"xp", &Player::Experience},
        {"matches_played", &Player::Matches},
        {"value", &Player::Value},
        {"is_new", &Player::IsNew},
        {"stats", &Player::Stats},
        {"limits", &Player::Limits},
    });

// Makes the 20,000 records on the first call and returns the same ones afterwards.
const std::vector<Player>& Players()
{
    static const std::vector<Player> players = [] {
        std::vector<Player> made(20000);
        for (size_t i = 0; i < made.size(); ++i) {
            const int n = static_cast<int>(i);
            // The values follow from the index, so each run of the program gets the same records.
            // For 123 the level is 23, the experience 369, the matches 33 and the value 61.5; it
            // is not new, its last stat is 6 and its stamina 4.
            made[i] = {fmt::format("0000005a12345678{:08x}", i), fmt::format("Player number {}", i),
                "product_defender_bronze", n % 50, n * 3, n % 90, 0.5f * static_cast<float>(n), n % 2 == 0,
                {1, 2, 3, 4, 5, 6, 7, n % 9}, {{"Pace", 3}, {"Passing", 5}, {"Stamina", n % 7}}};
        }
        return made;
    }();
    return players;
}

const std::string& Document()
{
    static const std::string text = ToJson(Players());
    return text;
}

// The aim: ReadRecords takes at most 1.5 times the two below together.
void ReadRecords(benchmark::State& state)
{
    // Fetched before the loop, because the first call makes the records and writes them out as
    // text.
    const std::string& text = Document();
    for (auto _ : state)
        benchmark::DoNotOptimize(FromJson<std::vector<Player>>(text));
    // The length of the text times the iterations lets the library print a rate in bytes per
    // second.
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * text.size()));
}
BENCHMARK(ReadRecords)->Unit(benchmark::kMillisecond);

// The first half of the yardstick: the text is parsed but no record is filled.
void ParseOnly(benchmark::State& state)
{
    const std::string& text = Document();
    for (auto _ : state)
        benchmark::DoNotOptimize(JsonDocument(text).Root());
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * text.size()));
}
BENCHMARK(ParseOnly)->Unit(benchmark::kMillisecond);

// The second half: the memory for all the texts, lists and maps, which filled records need in any
// case. If parsing takes 40 ms and this 10 ms, ReadRecords may take 75 ms.
void CopyFinishedRecords(benchmark::State& state)
{
    for (auto _ : state) {
        std::vector<Player> copy = Players();
        benchmark::DoNotOptimize(copy);
    }
}
BENCHMARK(CopyFinishedRecords)->Unit(benchmark::kMillisecond);

// Each iteration has a runtime of its own, so its construction, the parsing of the small scene,
// one step and the destruction are all in the time.
void StartToFirstFrame(benchmark::State& state)
{
    for (auto _ : state) {
        Runtime runtime;
        runtime.LoadScene(*Prefab::Parse("Start\n    + BenchWalker\n"));
        runtime.Step();
    }
}
BENCHMARK(StartToFirstFrame)->Unit(benchmark::kMicrosecond);

}
}

BENCHMARK_MAIN();
