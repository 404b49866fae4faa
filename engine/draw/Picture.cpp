#include "engine/draw/Picture.h"

#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Window.h"

#include <cmath>
#include <optional>

namespace engine {
namespace {

constexpr double kStep = 1.0 / 30;
constexpr int kSmooth = 4;

// Looks at everything from ahead, a little from above and the side.
void AddCamera(Object& scene)
{
    std::optional<Bounds> all;
    for (const MeshRenderer* renderer : MeshRenderer::All()) {
        const Bounds bounds = renderer->Bounds();
        if (!all)
            all = bounds;
        all->Include(bounds.Least);
        all->Include(bounds.Most);
    }
    Camera& camera = scene.AddChild("Camera").AddComponent<Camera>();
    camera.FieldOfView = 30;
    camera.Background = {0x0E / 255.f, 0x1B / 255.f, 0x33 / 255.f, 1};
    const glm::vec3 centre = all ? all->Centre() : glm::vec3(0);
    const float distance = (all ? glm::length(all->Size()) / 2 : 1.f) / std::sin(glm::radians(15.f));
    camera.Far = distance * 3;
    camera.Near = distance / 100;
    camera.Transform().SetPosition(centre + glm::normalize(glm::vec3(0.5f, 0.35f, 1)) * distance);
    camera.Transform().LookAt(centre);
}

}

Ref<Texture> DrawPicture(const Prefab& prefab, const PictureOptions& options)
{
    ManualClock clock;
    const ClockScope scope(clock);
    Runtime runtime(clock);
    Window window(runtime, "Picture", options.Size, Display::None, kSmooth);
    if (options.Prepare)
        options.Prepare(runtime);
    Object& scene = runtime.LoadScene(prefab);
    if (Camera::All().empty())
        AddCamera(scene);
    for (double passed = 0; passed < options.Seconds; passed += kStep) {
        clock.Advance(kStep);
        runtime.Step();
    }
    return window.GetRenderer().Picture();
}

}
