#include "engine/draw/Renderer.h"

#include "engine/draw/Camera.h"
#include "engine/draw/PaintPass.h"
#include "engine/draw/PictureNotes.h"
#include "engine/draw/Screen.h"
#include "engine/draw/WorldPass.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <optional>
#include <string_view>
#include <vector>

namespace engine {
namespace {

constexpr int kSamples = 4; // a pixel, for smooth edges

Renderer* current = nullptr;

bool HasTarget(const Camera* camera) { return camera->TargetWidth > 0 && camera->TargetHeight > 0; }

// Rows of a texture go from the top down, those of the window from the bottom up.
const glm::mat4 kTopDown(1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);

void Clear(ClearMode mode, const Colour& colour)
{
    if (mode == ClearMode::Nothing)
        return;
    glDepthMask(GL_TRUE);
    glClearColor(colour.R * colour.A, colour.G * colour.A, colour.B * colour.A, colour.A);
    glClear(GL_DEPTH_BUFFER_BIT | (mode == ClearMode::Colour ? GL_COLOR_BUFFER_BIT : 0));
}

}

struct Renderer::Parts {
    gl::Context Context{};
    WorldPass World{};
    PaintPass Paint{};
    struct Kept {
        std::unique_ptr<gl::Surface> Surface;
        int64_t Frame;
    };
    std::map<std::array<int, 3>, Kept> Surfaces{}; // by size and samples; those of the last frame
    const gl::Surface* Screen = nullptr;
    CameraView View{}; // of a camera with a texture
    std::deque<CameraView> Views{}; // of those of the screen in their order; they keep meshes on the card
    PictureNotes Notes{}; // of the screen
    PictureNotes FrontNotes{}; // of what is painted there above the backdrop
    std::optional<int> Backdrop{};
    bool IsScreenDrawn = false; // as the notes say
    struct Filled {
        PictureNotes Notes;
        uint64_t Version = 0; // of the texture when it was filled
        int64_t Frame = 0;
    };
    std::map<const Camera*, Filled> Targets{}; // of the cameras that were active in the last frame
    int64_t Frame = 0;
    bool IsSoftware =
        std::string_view(reinterpret_cast<const char*>(glGetString(GL_RENDERER))).starts_with("llvmpipe");

    const gl::Surface& SurfaceOf(int width, int height, int samples)
    {
        Kept& kept = Surfaces[{width, height, samples}];
        if (!kept.Surface)
            kept.Surface = std::make_unique<gl::Surface>(width, height, samples);
        kept.Frame = Frame;
        return *kept.Surface;
    }

    void Draw(const CameraView& view, ClearMode clear, const Colour& background, DrawFigures& figures)
    {
        // A camera that sees only canvases has no use for depth, unless it shares that of the one before it.
        const bool usesDepth = view.SeesWorld() || clear == ClearMode::Nothing;
        if (view.SeesWorld() || clear == ClearMode::Colour)
            Clear(clear, background);
        if (view.SeesWorld())
            World.Draw(view, figures);
        gl::Context::ReportErrors("the world");
        (usesDepth ? glEnable : glDisable)(GL_DEPTH_TEST);
        Paint.Draw(view, figures);
        gl::Context::ReportErrors("painted lists");
    }

    // Draws what the camera sees into its texture, unless that shows it already.
    void Fill(Camera& camera, DrawFigures& figures)
    {
        const gl::Surface& surface = SurfaceOf(camera.TargetWidth, camera.TargetHeight, kSamples);
        const Ref<Texture> target = camera.Target();
        Filled& filled = Targets[&camera];
        filled.Frame = Frame;
        View.Collect(camera, kTopDown * camera.ToClip());
        filled.Notes.Begin();
        filled.Notes.Add(camera.Background);
        View.Note(filled.Notes);
        if (filled.Version == target->Version() && !filled.Notes.HaveChanged())
            return;
        filled.Version = 0;
        surface.Begin();
        Draw(View, ClearMode::Colour, camera.Background, figures);
        TextureCard::Fill(target, surface);
        filled.Version = target->Version();
    }

    // Collects what the cameras of the screen see. Returns whether the screen shows it already.
    bool IsShown(const std::vector<Camera*>& cameras, const glm::ivec2& size, int samples)
    {
        Views.resize(cameras.size());
        Notes.Begin();
        FrontNotes.Begin();
        Notes.Add(size);
        Notes.Add(samples);
        for (size_t i = 0; i < cameras.size(); ++i) {
            Notes.Add(cameras[i]->Clear);
            Notes.Add(cameras[i]->Background);
            Views[i].Collect(*cameras[i], cameras[i]->ToClip());
            Views[i].Note(Notes);
            Views[i].NoteLists(FrontNotes, Backdrop.value_or(0));
        }
        return IsScreenDrawn && !Notes.HaveChanged();
    }
};

Renderer::Renderer()
    : _parts(std::make_unique<Parts>())
{
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthFunc(GL_LEQUAL);
    current = this;
}

Renderer::~Renderer() { current = nullptr; }

Renderer* Renderer::Find() { return current; }

bool Renderer::Draw()
{
    DrawFigures figures;
    _parts->Frame += 1;
    const glm::ivec2 screenSize = glm::max(glm::ivec2(engine::Screen::Current().Size), glm::ivec2(1));
    std::vector<Camera*> cameras = Camera::All();
    std::ranges::stable_sort(cameras, {}, &Camera::Order);

    glFrontFace(GL_CW);
    for (Camera* camera : cameras) {
        if (HasTarget(camera))
            _parts->Fill(*camera, figures);
    }
    std::erase_if(_parts->Targets, [&](const auto& target) { return target.second.Frame != _parts->Frame; });

    std::erase_if(cameras, HasTarget);
    const auto overlays = std::ranges::lower_bound(cameras, kOverlayOrder, {}, &Camera::Order);
    if (_isCovered && overlays != cameras.begin())
        cameras.erase(cameras.begin(), overlays - 1);
    // A canvas smooths its own edges, except slanted ones. Without a graphics card those are not worth the
    // time.
    const int samples = _isCovered && _parts->IsSoftware ? 0 : kSamples;
    if (_parts->IsShown(cameras, screenSize, samples))
        return false;
    _parts->IsScreenDrawn = false;
    glFrontFace(GL_CCW);
    _parts->Screen = &_parts->SurfaceOf(screenSize.x, screenSize.y, samples);
    _parts->Screen->Begin();
    if (cameras.empty() || cameras.front()->Clear != ClearMode::Colour)
        Clear(ClearMode::Colour, {0, 0, 0, 1});
    for (size_t i = 0; i < cameras.size(); ++i)
        _parts->Draw(_parts->Views[i], cameras[i]->Clear, cameras[i]->Background, figures);
    _parts->Screen->CopyTo(0);
    std::erase_if(_parts->Surfaces, [&](const auto& kept) { return kept.second.Frame != _parts->Frame; });
    gl::Context::ReportErrors("the screen");
    _parts->IsScreenDrawn = true;
    _figures = {figures.Calls, figures.Triangles};
    return true;
}

void Renderer::Forget()
{
    _parts->IsScreenDrawn = false;
    _parts->Targets.clear();
}

void Renderer::SetBackdrop(std::optional<int> order) { _parts->Backdrop = order; }

bool Renderer::MovesBackdropAlone() const { return _parts->Backdrop && !_parts->FrontNotes.HaveChanged(); }

bool Renderer::IsSoftware() const { return _parts->IsSoftware; }

void Renderer::SetRasterising(bool isOn)
{
    (isOn ? glDisable : glEnable)(GL_RASTERIZER_DISCARD);
    Forget();
}

Ref<Texture> Renderer::Picture() const
{
    if (!_parts->Screen)
        return {};
    const int width = _parts->Screen->Width, height = _parts->Screen->Height;
    const Ref<Texture> resolved = MakeRef<Texture>(width, height), picture = MakeRef<Texture>(width, height);
    TextureCard::Fill(resolved, *_parts->Screen);
    const std::span<const Pixel> from = resolved->Pixels();
    const std::span<Pixel> to = picture->Edit();
    for (int row = 0; row < height; ++row) {
        for (int x = 0; x < width; ++x) {
            const Pixel& pixel = from[static_cast<size_t>(height - 1 - row) * width + x];
            to[static_cast<size_t>(row) * width + x] = {pixel.R, pixel.G, pixel.B, 255};
        }
    }
    return picture;
}

}
