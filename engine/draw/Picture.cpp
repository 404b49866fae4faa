#include "engine/draw/Picture.h"

#include "engine/canvas/Canvas.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Window.h"

#include <cmath>
#include <optional>

namespace engine {
namespace {

constexpr double kStep = 1.0 / 30;
constexpr Colour kBackground{0x0E / 255.f, 0x1B / 255.f, 0x33 / 255.f, 1};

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
    camera.Background = kBackground;
    const glm::vec3 centre = all ? all->Centre() : glm::vec3(0);
    const float distance = (all ? glm::length(all->Size()) / 2 : 1.f) / std::sin(glm::radians(15.f));
    camera.Far = distance * 3;
    camera.Near = distance / 100;
    camera.Transform().SetPosition(centre + glm::normalize(glm::vec3(0.5f, 0.35f, 1)) * distance);
    camera.Transform().LookAt(centre);
}

// An interface is shown as on the screen; a part of one stands in the middle of an empty canvas.
void AddInterface(Runtime& runtime, const Prefab& prefab)
{
    Object& eye = runtime.Root().AddChild("UICamera");
    eye.Transform().SetPosition({0, 0, -100});
    Camera& camera = eye.AddComponent<Camera>();
    camera.FieldOfView = 0;
    camera.Height = Canvas::kWorldHeight;
    camera.Background = kBackground;
    camera.Layers = {"UI", prefab.Template().Layer()};
    if (prefab.Template().GetBelow<Canvas>(Inactive::Include)) {
        runtime.LoadScene(prefab);
        return;
    }
    Object& canvas = runtime.Root().AddChild("UI");
    canvas.SetLayer("UI");
    canvas.AddComponent<Canvas>();
    Instantiate(prefab, canvas);
}

}

Ref<Texture> DrawPicture(const Prefab& prefab, const PictureOptions& options)
{
    ManualClock clock;
    const ClockScope scope(clock);
    Runtime runtime(clock);
    Window window(runtime, "Picture", options.Size, Display::None);
    if (options.Prepare)
        options.Prepare(runtime);
    const Object& things = prefab.Template();
    if (!things.GetBelow<Camera>(Inactive::Include) && things.GetBelow<Rect>(Inactive::Include))
        AddInterface(runtime, prefab);
    else
        runtime.LoadScene(prefab);
    if (Camera::All().empty())
        AddCamera(runtime.Root());
    for (double passed = 0; passed < options.Seconds; passed += kStep) {
        clock.Advance(kStep);
        runtime.Step();
    }
    return window.GetRenderer().Picture();
}

}
