#include "Options.h"

#include "engine/base/Files.h"
#include "engine/draw/Window.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "engine/sound/SoundDevice.h"

#include <fmt/format.h>

#include <optional>

int main(int count, char** arguments)
{
    const Options options = Options::Read(count, arguments);
    try {
        if (!options.Data.empty())
            engine::SetDataFolder(options.Data);
        engine::Runtime runtime;
        std::optional<engine::Window> window;
        std::optional<engine::SoundDevice> sound;
        if (!options.Headless) {
            window.emplace(runtime, "Touchline");
            sound.emplace();
        }
        const engine::Ref<engine::Prefab> scene = engine::Prefab::Load(options.Scene);
        if (!scene)
            throw engine::Error("there is no scene " + options.Scene);
        runtime.LoadScene(*scene);
        runtime.SetFramesPerSecond(options.Headless ? 0 : 30);
        return runtime.Run(options.Frames);
    } catch (const std::exception& error) {
        fmt::print(stderr, "touchline cannot start: {}\n", error.what());
        return 1;
    }
}
