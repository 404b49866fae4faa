#include "engine/canvas/Image.h"
#include "engine/draw/Light.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Paint.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "support/Program.h"

#include <SDL.h>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace engine {
namespace {

constexpr Pixel kBlack{0, 0, 0, 255}, kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255};

Pixel At(const Ref<Texture>& picture, int x, int y)
{
    return picture->Pixels()[static_cast<size_t>(y) * picture->Width() + x];
}

std::string Told(const Pixel& pixel)
{
    return fmt::format("{} {} {} {}", pixel.R, pixel.G, pixel.B, pixel.A);
}

#define EXPECT_PIXEL(picture, x, y, colour) EXPECT_EQ(Told(At(picture, x, y)), Told(colour))

// A square of two units whose left half has one colour and whose right half another.
class Flag : public Painted {
public:
    Flag()
    {
        for (const Pixel& colour : {kRed, kGreen}) {
            const auto first = static_cast<uint32_t>(_list.Vertices.size());
            const float left = colour == kRed ? -1.f : 0.f;
            for (const glm::vec2 corner :
                {glm::vec2(0, -1), glm::vec2(1, -1), glm::vec2(1, 1), glm::vec2(0, 1)})
                _list.Vertices.push_back({{left + corner.x, corner.y}, {0, 0}, colour});
            _list.Indices.insert(
                _list.Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        }
        _list.Batches.push_back({.Count = 12, .Clip = {-0.5f, -1, 1, 0.5f}});
    }

    const PaintList& Paint() override { return _list; }
    glm::mat4 PaintToWorld() const override { return glm::mat4(1); }
    int PaintOrder() const override { return 0; }
    const std::string& PaintLayer() const override { return _layer; }
    bool IsPainted() const override { return true; }

private:
    PaintList _list;
    std::string _layer = "Flags";
    PaintedEntry _entry{*this};
};

// It looks different in each picture, and counts them.
struct MovingFlag : Flag {
    glm::mat4 PaintToWorld() const override { return glm::mat4(static_cast<float>(++Pictures)); }
    int PaintOrder() const override { return Order; }

    int Order = 0;
    mutable int Pictures = 0;
};

class RendererTest : public testing::Test {
protected:
    test::Program Program;
    engine::Window Window{Program.Runtime, "Test", {64, 64}, Display::None};

    Ref<Texture> Draw()
    {
        Program.Frames(1);
        return Window.GetRenderer().Picture();
    }

    int PicturesInASecond(MovingFlag& flag)
    {
        flag.Pictures = 0;
        Program.Frames(30, 1 / 30.0);
        return flag.Pictures;
    }
};

// One unit of the world is 16 pixels here.
constexpr const char* kEye =
    "    Eye at=\"0 0 -10\"\n"
    "        + Camera FieldOfView=0 Height=4 Background=#0000FF Layers=[Default, Flags]\n";

TEST_F(RendererTest, DrawsMeshesWhereTheyAre)
{
    Object& scene = Program.Add(
        std::string("Scene\n") + kEye + "    Box at=\"1 1 0\"\n        + MeshRenderer Mesh=box\n");
    MeshRenderer& box = *scene.GetBelow<MeshRenderer>();
    box.OwnMaterial().Shines = true;
    box.OwnMaterial().Colour = {1, 0, 0, 1};
    const Ref<Texture> picture = Draw();
    EXPECT_PIXEL(picture, 48, 16, kRed);
    EXPECT_PIXEL(picture, 41, 23, kRed);
    EXPECT_PIXEL(picture, 39, 16, kBlue);
    EXPECT_PIXEL(picture, 48, 25, kBlue);

    box.GetObject().SetLayer("Hidden");
    EXPECT_PIXEL(Draw(), 48, 16, kBlue);
}

TEST_F(RendererTest, PaintsListsWithinTheirClip)
{
    Program.Add(std::string("Scene\n") + kEye);
    const Flag flag;
    const Ref<Texture> picture = Draw();
    EXPECT_PIXEL(picture, 26, 32, kRed);
    EXPECT_PIXEL(picture, 40, 32, kGreen);
    EXPECT_PIXEL(picture, 20, 32, kBlue); // left of the clip
    EXPECT_PIXEL(picture, 40, 20, kBlue); // above it
    EXPECT_PIXEL(picture, 40, 44, kGreen);
}

TEST_F(RendererTest, TheCameraThatCoversTheWorldIsStillDrawnUnderAnOverlay)
{
    Program.Add(std::string("Scene\n") + kEye);
    Program.Add("World + Camera Order=-1");
    Program.Add("Overlay + Camera Clear=Depth").Get<Camera>()->Order = Renderer::kOverlayOrder;
    Window.GetRenderer().SetCovered(true);
    EXPECT_PIXEL(Draw(), 32, 32, kBlue);
}

TEST_F(RendererTest, CameraFillsItsTextureTopRowFirst)
{
    Object& scene = Program.Add("Scene\n"
                                "    Eye at=\"0 0 -10\"\n"
                                "        + Camera FieldOfView=0 Height=4 Background=#00000000 TargetWidth=32 "
                                "TargetHeight=32 Layers=[Flags]\n");
    const Flag flag;
    Draw();
    const Ref<Texture> target = scene.GetBelow<Camera>()->Target();
    EXPECT_PIXEL(target, 20, 22, kGreen);
    EXPECT_PIXEL(target, 20, 10, Pixel{}); // the upper part is clipped away
    const Ref<Texture> copy = MakeRef<Texture>(32, 32, kBlack);
    copy->Paste(*target, 0, 0, 32, 32, 0, 0);
    EXPECT_PIXEL(copy, 20, 22, kGreen);
}

TEST_F(RendererTest, DrawsNothingUntilSomethingChanges)
{
    Object& scene = Program.Add(std::string("Scene\n") + kEye
        + "    Sun + Light\n"
          "    Box + MeshRenderer Mesh=box\n"
          "    Man < models/footballer\n"
          "    Far at=\"50 0 0\"\n"
          "        Stage + Camera TargetWidth=8 TargetHeight=8 Layers=[Stage]\n"
          "        Actor layer=Stage at=\"0 0 5\" + MeshRenderer Mesh=box\n"
          "    Page layer=Flags + Canvas\n"
          "        Frame + Image\n");
    const auto find = [&](const char* path) -> Object& { return *Handle(scene.FindChild(path)); };
    MeshRenderer& box = *find("Box").Get<MeshRenderer>();
    Renderer& renderer = Window.GetRenderer();
    Program.Frames(1);
    renderer.SetPause(1e9); // After one more picture the window leaves the drawing to the test.
    renderer.Forget();
    const auto draws = [&] {
        Program.Frames(1);
        return renderer.Draw();
    };
    draws();

    const struct {
        const char* what;
        std::function<void()> change;
    } cases[] = {
        {"a thing moves",
            [&] {
                find("Box").Transform().SetLocalPosition({1, 0, 0});
            }},
        {"it gets a colour",
            [&] {
                box.OwnMaterial().Colour = {1, 0, 0, 1};
            }},
        {"it gets a picture", [&] { box.OwnMaterial().Texture = MakeRef<Texture>(4, 4, kGreen); }},
        {"the picture is painted over", [&] { box.OwnMaterial().Texture->Edit()[0] = kBlue; }},
        {"another picture takes the place of the one that goes",
            [&] {
                box.OwnMaterial().Texture = Ref<Texture>();
                box.OwnMaterial().Texture = MakeRef<Texture>(4, 4, kRed);
            }},
        {"a joint bends",
            [&] {
                SkinnedMeshRenderer& man = *find("Man").GetBelow<SkinnedMeshRenderer>();
                man.Bones.back()->Transform().SetLocalRotation(glm::quat(glm::vec3(1, 0, 0)));
            }},
        {"the light changes",
            [&] {
                find("Sun").Get<Light>()->Key = {0, 0, 1, 1};
            }},
        {"a frame shows what a camera sees",
            [&] { find("Page/Frame").Get<Image>()->SetTexture(find("Far/Stage").Get<Camera>()->Target()); }},
        {"that camera sees something else", [&] { find("Far/Actor").SetActive(false); }},
        {"the background changes",
            [&] {
                find("Eye").Get<Camera>()->Background = {1, 1, 1, 1};
            }},
        {"the window has lost its picture", [&] { renderer.Forget(); }},
    };
    for (const auto& c : cases) {
        EXPECT_FALSE(draws()) << "before " << c.what;
        c.change();
        EXPECT_TRUE(draws()) << c.what;
        const std::string picture = renderer.Picture()->ToPng();
        renderer.Forget();
        renderer.Draw();
        EXPECT_TRUE(picture == renderer.Picture()->ToPng()) << c.what;
    }
}

TEST_F(RendererTest, AWindowWithoutTheFocusIsDrawnTenTimesASecond)
{
    Program.Add(std::string("Scene\n") + kEye);
    MovingFlag flag;
    EXPECT_EQ(PicturesInASecond(flag), 30);
    WindowNotices::Current().Focused(false);
    EXPECT_EQ(PicturesInASecond(flag), 10);
    WindowNotices::Current().Focused(true);
    EXPECT_EQ(PicturesInASecond(flag), 30);
}

TEST_F(RendererTest, ABackdropIsDrawnTenTimesASecondWhileNothingElseHappens)
{
    Program.Add(std::string("Scene\n") + kEye);
    MovingFlag flag;
    Window.GetRenderer().SetBackdrop(0);
    const auto look = [&] { Program.Frames(11, 0.5); };
    look();
    EXPECT_EQ(PicturesInASecond(flag), 10);
    SDL_Event movement{};
    movement.type = SDL_MOUSEMOTION;
    SDL_PushEvent(&movement);
    EXPECT_EQ(PicturesInASecond(flag), 30) << "The player is there again.";
    look();
    EXPECT_EQ(PicturesInASecond(flag), 10);
    MovingFlag popup;
    popup.Order = 1;
    look();
    EXPECT_EQ(PicturesInASecond(flag), 30) << "A popup moves in front of it.";
}

TEST(Picture, IsTheSameEachTime)
{
    const Ref<Prefab> prefab = Prefab::Parse("Scene\n"
                                             "    Man < models/footballer\n"
                                             "        + ContactShadow\n"
                                             "        + ParticleSystem Burst=50\n");
    const PictureOptions options{.Size = {160, 90}, .Seconds = 0.5f};
    const std::string first = DrawPicture(*prefab, options)->ToPng();
    EXPECT_GT(first.size(), 2000u); // something is on it
    EXPECT_TRUE(first == DrawPicture(*prefab, options)->ToPng());
}

}
}
