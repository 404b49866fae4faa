/*
 * Renders portraits into a temporary folder and judges them by their pixels. The fixture points
 * the setup at that folder and reads the written files back. Taking them also empties the folder,
 * so each check sees only what was rendered since the last one. One test uses a small scene of two
 * boxes with known outlines, the other the scene that ships with the wardrobe.
 */
#include "devtools/editor/PortraitMeshSetup.h"

#include "engine/base/Files.h"
#include "engine/draw/Window.h"
#include "support/Program.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <set>

namespace devtools {
namespace {

class Portraits : public testing::Test {
protected:
    // Must run before anything is rendered, since it sets the folder and the size of the pictures.
    // The scene needs a PortraitMeshSetup somewhere below it.
    PortraitMeshSetup& SetUpIn(engine::Object& scene)
    {
        PortraitMeshSetup& setup = *scene.GetBelow<PortraitMeshSetup>();
        setup.directory = folder / "pictures";
        setup.size = 32;
        program.Frames(1);
        return setup;
    }

    // Returns the pictures that have been written, by their names, and removes them.
    std::vector<engine::Ref<engine::Texture>> TakePictures() const
    {
        // A directory is listed in no particular order. The set sorts the paths, so that an index
        // means the same picture on each run.
        const std::set<std::filesystem::path> files(
            std::filesystem::directory_iterator(folder / "pictures"), {});
        std::vector<engine::Ref<engine::Texture>> pictures;
        for (const std::filesystem::path& file : files)
            pictures.push_back(engine::Texture::FromPng(engine::ReadFile(file).value()));
        // The folder goes as well, so the next rendering has to create it again.
        std::filesystem::remove_all(folder / "pictures");
        return pictures;
    }

    test::TemporaryFolder folder;
    // The window below takes the runtime of this program, so the program must be declared before
    // it.
    test::Program program;
    engine::Window window{program.Runtime, "", {64, 64}, engine::Display::None};
};

// The view is 4 units high on 32 pixels, which makes 8 pixels a unit. The wall is 3 units wide and
// covers pixels 4 to 27, while the front box covers only the middle.
TEST_F(Portraits, AnOccluderCutsAHoleIntoThePicture)
{
    PortraitMeshSetup& setup = SetUpIn(program.Add(R"(Scene
    Camera at="0 0 -5" + Camera FieldOfView=0 Height=4
    Setup + PortraitMeshSetup Camera=../Camera occludedGroups=[{occluders=[Front] meshes=[Wall]}]
        Front at="0 0 -2" + MeshRenderer Mesh=box Material=Prefabs/UI/pattern
        Wall scale="3 3 1" + MeshRenderer Mesh=box Material=Prefabs/UI/pattern
)"));
    // Returns the opacity in a corner, on the wall, and in the middle.
    const auto opacities = [](const engine::Ref<engine::Texture>& picture) {
        // In a picture 32 pixels wide, a step of 33 goes one down and one to the right. Place 7 is
        // thus index 231, row 7 and column 7.
        const auto at = [&](size_t place) { return static_cast<int>(picture->Pixels()[place * 33].A); };
        return std::vector{at(1), at(7), at(16)};
    };
    setup.RenderOccluded();
    EXPECT_EQ(opacities(TakePictures().at(0)), (std::vector{0, 255, 0}));
    setup.RenderOrdered();
    const auto ordered = TakePictures();
    // The first picture holds the front box alone, and the second the wall with the hole that the
    // box leaves.
    EXPECT_EQ(opacities(ordered.at(0)), (std::vector{0, 0, 255}));
    EXPECT_EQ(opacities(ordered.at(1)), (std::vector{0, 255, 0}));
    setup.TakeScreenshot("../away");
    // The screenshot shows both boxes without a hole. It is found among the other pictures
    // although its name points to the folder above.
    EXPECT_EQ(opacities(TakePictures().at(0)), (std::vector{0, 255, 255}));
}

TEST_F(Portraits, TheSceneDrawsTheWardrobe)
{
    PortraitMeshSetup& setup = SetUpIn(program.Runtime.LoadScene(*engine::Prefab::Load("scenes/portraits")));
    setup.RenderGroups();
    setup.RenderOccluded();
    const auto pictures = TakePictures();
    EXPECT_EQ(pictures.size(), 4U);
    // A picture may be written and still be empty, so each needs at least one opaque pixel.
    for (const auto& picture : pictures)
        EXPECT_TRUE(std::ranges::count(picture->Pixels(), 255, &engine::Pixel::A) > 0);
    setup.RenderSingles();
    EXPECT_TRUE(std::filesystem::exists(folder / "pictures/footballer_2_beard.png"));
}

}
}
