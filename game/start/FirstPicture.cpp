#include "start/FirstPicture.h"

#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"

namespace start {

void ShowFirstPicture(engine::Runtime& runtime)
{
    engine::Object& scene = runtime.LoadScene(*engine::Prefab::Load("scenes/first_picture"));
    // It is destroyed after it has been drawn, so the same frame removes it.
    const engine::Subscription drawn = runtime.OnPhase(engine::Phase::Draw, [&] { scene.Destroy(); });
    runtime.Step();
}

}
