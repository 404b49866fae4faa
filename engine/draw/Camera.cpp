/*
 * Turns a camera's place, lens and picture size into the matrix for drawing and into conversions
 * between world and screen. WorldToScreen builds on WorldToViewport and that on ToClip, while
 * ScreenToWorld goes back by trigonometry instead of an inverse matrix, and ScreenRay uses it
 * twice. The two ways must agree, so a change to the projection in ToClip needs its match in
 * ScreenToWorld.
 */
#include "engine/draw/Camera.h"

#include "engine/draw/Screen.h"
#include "engine/draw/TextureCensus.h"
#include "engine/scene/Object.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <cmath>

namespace engine {

const Table Camera::kTable = Describe<Camera, Component>("Camera",
    {
        {"Layers", &Camera::Layers},
        {"Order", &Camera::Order},
        {"Clear", &Camera::Clear},
        {"Background", &Camera::Background},
        {"FieldOfView", &Camera::FieldOfView},
        {"Height", &Camera::Height},
        {"Near", &Camera::Near},
        {"Far", &Camera::Far},
        {"TargetWidth", &Camera::TargetWidth},
        {"TargetHeight", &Camera::TargetHeight},
    });

Ref<Texture> Camera::Target()
{
    if (TargetWidth <= 0 || TargetHeight <= 0)
        return {};
    // A new size makes a new texture, so callers should ask again rather than keep an earlier one.
    if (!_target || _target->Width() != TargetWidth || _target->Height() != TargetHeight) {
        _target = MakeRef<Texture>(TargetWidth, TargetHeight);
        TextureCensus()[_target.Get()] = {GetObject().Name, true};
    }
    return _target;
}

glm::vec2 Camera::PixelSize() const
{
    if (TargetWidth > 0 && TargetHeight > 0)
        return {TargetWidth, TargetHeight};
    return Screen::Current().Size;
}

glm::mat4 Camera::ToClip() const
{
    const glm::vec2 size = PixelSize();
    // The lower limit avoids a division by zero when the picture has no height.
    const float aspect = size.x / std::max(size.y, 1.f);
    const float half = Height / 2;
    // In parallel view, Height 10 at an aspect of 2 shows -5 to 5 upwards and -10 to 10 across.
    const glm::mat4 projection = FieldOfView > 0
        ? glm::perspectiveLH(glm::radians(FieldOfView), aspect, Near, Far)
        : glm::orthoLH(-half * aspect, half * aspect, -half, half, Near, Far);
    const glm::vec3 eye = Transform().Position();
    const glm::quat turn = Transform().Rotation();
    return projection * glm::lookAtLH(eye, eye + turn * glm::vec3(0, 0, 1), turn * glm::vec3(0, 1, 0));
}

bool Camera::Sees(const std::string& layer) const
{
    return std::find(Layers.begin(), Layers.end(), layer) != Layers.end();
}

glm::vec3 Camera::WorldToViewport(const glm::vec3& world) const
{
    const glm::vec4 clip = ToClip() * glm::vec4(world, 1);
    const float w = std::abs(clip.w) < 1e-6f ? 1e-6f : clip.w; // a point beside the eye lies far outside
    // This is negative behind the camera, where a perspective picture also comes out mirrored, so
    // look at z before using x and y.
    const float ahead = glm::dot(world - Transform().Position(), Transform().Forward());
    return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, ahead};
}

glm::vec3 Camera::WorldToScreen(const glm::vec3& world) const
{
    const glm::vec3 viewport = WorldToViewport(world);
    const glm::vec2 size = PixelSize();
    // Rows count downwards: viewport 0.5, 0.75 on 800 x 600 pixels is 400, 150.
    return {viewport.x * size.x, (1 - viewport.y) * size.y, viewport.z};
}

glm::vec3 Camera::ScreenToWorld(const glm::vec2& screen, float distance) const
{
    const glm::vec2 size = glm::max(PixelSize(), glm::vec2(1));
    // With 800 x 600 pixels, the top right corner 800, 0 gives up = 1 and right = 1.33. At 60
    // degrees and a distance of 10, half is 5.77, so the point lies 7.70 to the right, 5.77 up and
    // 10 ahead.
    const float up = 1 - 2 * screen.y / size.y;
    const float right = (2 * screen.x / size.x - 1) * size.x / size.y;
    const float half = FieldOfView > 0 ? std::tan(glm::radians(FieldOfView) / 2) * distance : Height / 2;
    return Transform().Position() + Transform().Rotation() * glm::vec3(right * half, up * half, distance);
}

Ray Camera::ScreenRay(const glm::vec2& screen) const
{
    // The direction comes from two points under the same pixel, one unit of depth apart. They
    // spread in perspective and run straight ahead in parallel view, so neither case needs its own
    // branch.
    const glm::vec3 from = ScreenToWorld(screen, Near);
    return {from, glm::normalize(ScreenToWorld(screen, Near + 1) - from)};
}

}
