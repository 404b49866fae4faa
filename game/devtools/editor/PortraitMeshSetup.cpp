/*
 * Renders chosen meshes through a camera and writes each picture as a PNG file. The public Render
 * methods pick which meshes are seen and which only hide others; the private Render sets up the
 * meshes for one picture, then calls TakeScreenshot, which draws and saves. Meshes and camera are
 * changed just for the time of a picture, and Subscription objects put them back at the end of
 * their scope, also when an error is thrown.
 */
#include "devtools/editor/PortraitMeshSetup.h"

#include "engine/base/Calendar.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"

#include <fmt/format.h>

#include <algorithm>

namespace devtools {
namespace {

// The time has whole seconds only, so the number tells apart the files made within one second. The
// day comes first, so sorting by name does not sort by time.
std::string Stamped(uint32_t number)
{
    const engine::CalendarTime now = engine::ToLocal(engine::Clock::Current().UnixMilliseconds());
    return fmt::format("{:02}{:02}{:04}_{:02}{:02}{:02}_{}", now.Day, now.Month, now.Year, now.Hour,
        now.Minute, now.Second, number);
}

// The slash after each list keeps the roles apart: mesh A behind occluder B gives "A /B /", but A
// and B both seen give "A B //".
uint32_t HashOf(const MeshRenderers& meshes, const MeshRenderers& occluders = {})
{
    std::string names;
    for (const MeshRenderers* const list : {&meshes, &occluders}) {
        for (const auto& mesh : *list)
            names += mesh->GetObject().Name + " ";
        names += "/";
    }
    return static_cast<uint32_t>(std::hash<std::string>()(names));
}

// The renderer leaves colours multiplied by their opacity, and a file has them apart.
void SeparateOpacity(engine::Texture& picture)
{
    for (engine::Pixel& pixel : picture.Edit()) {
        // For example, a channel of 64 at opacity 128 becomes 64 * 255 / 128 = 127. The limit of
        // 255 catches a channel greater than its opacity, which would not fit a byte, and the test
        // for 0 avoids a division by zero.
        for (uint8_t* const channel : {&pixel.R, &pixel.G, &pixel.B})
            *channel = pixel.A == 0 ? 0 : static_cast<uint8_t>(std::min(*channel * 255 / pixel.A, 255));
    }
}

}

const engine::Table MeshGroup::kTable =
    engine::Describe<MeshGroup>("MeshGroup", {{"meshes", &MeshGroup::meshes}});

const engine::Table OccludedMeshGroup::kTable = engine::Describe<OccludedMeshGroup>("OccludedMeshGroup",
    {{"occluders", &OccludedMeshGroup::occluders}, {"meshes", &OccludedMeshGroup::meshes}});

// The methods in the second list can be called by name. No method sets _camera; it gets its value
// through this table, and must have one before anything is drawn.
const engine::Table PortraitMeshSetup::kTable =
    engine::Describe<PortraitMeshSetup, engine::Component>("PortraitMeshSetup",
        {
            {"Camera", &PortraitMeshSetup::_camera},
            {"size", &PortraitMeshSetup::size},
            {"directory", &PortraitMeshSetup::directory},
            {"groups", &PortraitMeshSetup::groups},
            {"occludedGroups", &PortraitMeshSetup::occludedGroups},
        },
        {
            {"TakeScreenshot", &PortraitMeshSetup::TakeScreenshot},
            {"RenderSingles", &PortraitMeshSetup::RenderSingles},
            {"RenderGroups", &PortraitMeshSetup::RenderGroups},
            {"RenderOccluded", &PortraitMeshSetup::RenderOccluded},
            {"RenderOrdered", &PortraitMeshSetup::RenderOrdered},
        });

void PortraitMeshSetup::TakeScreenshot(const std::string& filename) { SaveAsPng(*Draw(), filename); }

void PortraitMeshSetup::RenderSingles()
{
    // These names carry no stamp, so another run writes to the same paths.
    for (const auto& mesh : AllMeshes())
        Render({mesh}, {}, mesh->GetObject().Name);
}

void PortraitMeshSetup::RenderGroups()
{
    for (const MeshGroup& group : groups)
        Render(group.meshes, {}, Stamped(HashOf(group.meshes)));
}

void PortraitMeshSetup::RenderOccluded()
{
    for (const OccludedMeshGroup& group : occludedGroups)
        Render(group.meshes, group.occluders, Stamped(HashOf(group.meshes, group.occluders)));
}

void PortraitMeshSetup::RenderOrdered()
{
    MeshRenderers earlier;
    for (const auto& mesh : AllMeshes()) {
        // The number is the count of meshes in front. For A, B and C, A is drawn alone as 0, B
        // behind A as 1, and C behind A and B as 2. The mesh joins the list only after its own
        // picture.
        Render({mesh}, earlier, Stamped(static_cast<uint32_t>(earlier.size())));
        earlier.push_back(mesh);
    }
}

MeshRenderers PortraitMeshSetup::AllMeshes() const
{
    const auto meshes = GetObject().GetAllBelow<engine::MeshRenderer>();
    return {meshes.begin(), meshes.end()};
}

// A solid material replaces what lies behind it, so one without any colour cuts a hole.
void PortraitMeshSetup::Render(
    const MeshRenderers& meshes, const MeshRenderers& occluders, const std::string& filename)
{
    std::vector<engine::Subscription> restore;
    for (const auto& mesh : AllMeshes()) {
        // The look is captured before the material is replaced below. Afterwards every mesh is
        // enabled, even one that was not before.
        restore.emplace_back([mesh, look = mesh->Material] {
            mesh->Material = look;
            mesh->SetEnabled(true);
        });
        // A mesh that is in both lists counts as seen and keeps its material.
        const bool isSeen = std::ranges::count(meshes, mesh) > 0,
                   hides = std::ranges::count(occluders, mesh) > 0;
        mesh->SetEnabled(isSeen || hides);
        if (hides && !isSeen) {
            // A new material is made rather than the present one changed, since other meshes may
            // share that one.
            mesh->Material = engine::MakeRef<engine::Material>();
            mesh->Material->Colour = {0, 0, 0, 0};
        }
    }
    TakeScreenshot(filename);
}

engine::Ref<engine::Texture> PortraitMeshSetup::Draw()
{
    engine::Renderer* const renderer = engine::Renderer::Find();
    if (!renderer)
        throw engine::Error("portraits cannot be drawn without a window");
    engine::Camera& camera = *_camera;
    // Copies the settings before they are changed below, and puts them back once the picture has
    // been copied from the target.
    const engine::Subscription restore(
        [&camera, width = camera.TargetWidth, height = camera.TargetHeight, background = camera.Background] {
            camera.TargetWidth = width;
            camera.TargetHeight = height;
            camera.Background = background;
        });
    camera.TargetWidth = camera.TargetHeight = size;
    // With no opacity in the background, whatever no mesh covers stays clear in the file.
    camera.Background = {0, 0, 0, 0};
    renderer->Draw();
    const auto picture = engine::MakeRef<engine::Texture>(size, size);
    picture->Paste(*camera.Target(), 0, 0, size, size, 0, 0);
    SeparateOpacity(*picture);
    return picture;
}

void PortraitMeshSetup::SaveAsPng(const engine::Texture& texture, const std::string& filename) const
{
    // The ending is compared by case, so "a.PNG" becomes "a.PNG.png".
    const std::filesystem::path file = GetPath(filename.ends_with(".png") ? filename : filename + ".png");
    engine::Log(engine::LogKind::Log, "Saving " + file.string());
    if (!engine::WriteFile(file, texture.ToPng()))
        throw engine::Error(file.string() + " could not be written");
}

std::filesystem::path PortraitMeshSetup::GetPath(const std::string& filename) const
{
    const std::filesystem::path folder =
        directory.empty() ? engine::DataFolder() / "portraits" : std::filesystem::path(directory);
    std::filesystem::create_directories(folder);
    // Without slashes the name cannot lead into another folder: "a/b" becomes "a_b". The name ".."
    // has no slash but means the parent folder, so it is replaced as a whole.
    return folder / (filename == ".." ? "__" : engine::ReplaceAll(filename, "/", "_"));
}

}
