#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"

#include <filesystem>
#include <string>
#include <vector>

namespace devtools {

using MeshRenderers = std::vector<engine::Handle<engine::MeshRenderer>>;

struct MeshGroup {
    MeshRenderers meshes;

    static const engine::Table kTable;
};

struct OccludedMeshGroup {
    MeshRenderers occluders, meshes;

    static const engine::Table kTable;
};

// Draws the meshes below its object into square PNG files with a clear background, from which portraits can
// be put together: ./play --scene scenes/portraits. It needs a window, or one without a display.
class PortraitMeshSetup final : public engine::Component {
public:
    int size = 512; // pixels
    std::string directory; // Without one, the files go to "portraits" in the data folder.
    std::vector<MeshGroup> groups;
    std::vector<OccludedMeshGroup> occludedGroups;

    void TakeScreenshot(const std::string& filename); // of all meshes that are enabled
    void RenderSingles(); // Each file is named after its mesh.
    void RenderGroups();
    void RenderOccluded(); // The occluders are not seen, and hide what lies behind them.
    void RenderOrdered(); // Draws each mesh behind all earlier ones as occluders.

    void SaveAsPng(const engine::Texture& texture, const std::string& filename) const;
    std::filesystem::path GetPath(const std::string& filename) const; // It always lies in the folder.

    static const engine::Table kTable;

private:
    MeshRenderers AllMeshes() const;
    engine::Ref<engine::Texture> Draw();
    void Render(const MeshRenderers& meshes, const MeshRenderers& occluders, const std::string& filename);

    engine::Handle<engine::Camera> _camera;
};

}
