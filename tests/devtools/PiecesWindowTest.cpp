/*
 * Opens the window of interface samples inside a running game and uses its pages as a visitor
 * would. OpenPieces comes first in each test, because the window is taken from a scene and is not
 * part of the game started here. After that the tests click through the pages and check the layout
 * at several widths, the stages with their clip and sign, and the saving of a profile picture.
 */
#include "app/CreditsViewModel.h"
#include "app/settings/FavoriteAnimalSelection.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Screen.h"
#include "engine/movement/ClipPlayer.h"
#include "support/Visitor.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <gtest/gtest.h>

#include <regex>

namespace devtools {
namespace {

void OpenPieces(test::Visitor& visitor)
{
    const auto scene = engine::Prefab::Load("scenes/kit");
    engine::Instantiate(*scene->Template().FindChild("Pieces"), visitor.Game.Runtime.Root());
    // The window belongs to a scene that is put into the game by hand, so the message that loading
    // is over has to be sent by hand too. The wait gives the window time to appear.
    visitor.Game.Get<core::IMessageBus>()->Publish(ui::LoadingScreenHiddenMessage{{&visitor}});
    visitor.Wait(0.6);
}

TEST(PiecesWindow, ComesWithItsSceneAndEveryPageStaysOnTheScreen)
{
    test::Visitor visitor;
    OpenPieces(visitor);
    ASSERT_EQ(visitor.Window(), "PiecesWindow");

    // Finds texts that still look like a localization key, such as "shop_item". Names of clips may
    // look like that, so they are exempt below.
    const std::regex key("[a-z]+_[a-z]");
    glm::vec2& screen = engine::Screen::Current().Size;
    // The size is shared by the whole process. This guard puts it back when the test is left, even
    // through a failed ASSERT.
    const engine::Subscription restore([&screen, before = screen] { screen = before; });
    for (const float width : {960.f, 1280.f, 1680.f}) {
        screen = {width, 720};
        // Half the extent of the canvas in world units. The height is fixed and the width follows
        // the aspect: 960 gives 4/3 of the height, 1680 gives 7/3.
        const glm::vec2 half = glm::vec2(width / 720, 1) * engine::Canvas::kWorldHeight / 2.0f;
        for (const auto& page : visitor.At("Body").Children()) {
            visitor.Wait(0.1);
            visitor.Click("Header/" + page->Name, 0.1);
            ASSERT_TRUE(page->IsActive()) << page->Name;
            for (const engine::Label* const label : page->GetAllBelow<engine::Label>()) {
                const std::string path = label->GetObject().Path();
                const bool namesClip = path.find("/Clips/") != std::string::npos;
                EXPECT_TRUE(namesClip || !std::regex_search(label->Text(), key))
                    << path << " says " << label->Text();
                // Content of a scrolling window may reach beyond the top or bottom, but never
                // beyond the sides.
                const bool scrolls = path.find("/Window/") != std::string::npos;
                for (const glm::vec3& corner : label->Rect().WorldCorners())
                    EXPECT_TRUE(std::abs(corner.x) <= half.x && (scrolls || std::abs(corner.y) <= half.y))
                        << path;
            }
        }
    }
}

TEST(PiecesWindow, ItsStagesShowAClipAnObjectAndASignThatFacesLikeTheCamera)
{
    test::Visitor visitor;
    OpenPieces(visitor);
    visitor.Click("Header/Stages");
    visitor.Click("Body/Stages/Clips/Window/Content/#4", 0.5);
    visitor.Look("pieces_stages");
    engine::Runtime& runtime = visitor.Game.Runtime;
    EXPECT_EQ(runtime.FindObject("FigureStage")->GetBelow<engine::ClipPlayer>()->Clip->Name,
        "models/footballer#" + visitor.TextAt("Body/Stages/Clips/Window/Content/#4/Text"));
    const engine::Object& stage = *runtime.FindObject("SignedStage");
    // The model has to be on the layer of its stage, down to the object that holds the mesh.
    EXPECT_EQ(stage.FindChild("Model/ui.goal.goal")->GetBelow<engine::MeshRenderer>()->GetObject().Layer(),
        stage.Layer());
    // Both directions have length one, so a distance near zero means that the sign is parallel to
    // the main camera, whichever camera draws the stage.
    EXPECT_LT(glm::distance(stage.FindChild("Model/Sign")->Transform().Forward(),
                  ui::WorldGUIUtils::MainCamera().Transform().Forward()),
        1e-3f);
}

TEST(PiecesWindow, AChosenProfilePictureIsSavedAndItsPageIsShownAgain)
{
    test::Visitor visitor;
    OpenPieces(visitor);
    visitor.Click("Header/Profile");
    visitor.Click("Body/Profile/Picker/Avatars/Pager/Next", 1);
    // This reference is used again after the page has been left, so the page must be hidden and
    // not destroyed.
    engine::Object& picker = visitor.At("Body/Profile/Picker");
    const auto entries = picker.GetAllBelow<app::AvatarViewModel>();
    visitor.Hand.Click(
        (*std::ranges::find(entries, "icon_bank", &app::AvatarViewModel::Avatar))->GetObject());
    visitor.Click("Body/Profile/Picker/Save");
    visitor.Game.ExpectSameOnServer();
    EXPECT_EQ(visitor.Game.Club().User->Settings->AvatarId, "icon_bank");

    // Another page is opened in between. Coming back must turn the list to its second page, index
    // 1, where the saved picture is, and not to the first.
    visitor.Click("Header/Stage");
    visitor.Click("Header/Profile", 1);
    visitor.Look("pieces_profile");
    EXPECT_EQ(picker.GetBelow<ui::SwipeListConfig>()->CurrentPageIndex(), 1);
    EXPECT_EQ(visitor.Find("Selection")->Parent()->Get<app::AvatarViewModel>()->Avatar(), "icon_bank");

    const auto headOf = [&](const std::string& portrait) {
        return visitor.At("Body/Profile/Lower/Shades/" + portrait + "/Layers/Head")
            .Get<engine::Image>()
            ->Colour();
    };
    // The darker shade multiplies the colour by 0.7 and leaves the opacity alone.
    EXPECT_FLOAT_EQ(headOf("Dark").R, headOf("Usual").R * 0.7f);
    EXPECT_EQ(headOf("Dark").A, 1);
    EXPECT_FALSE(visitor.At("Body/Profile/Lower/Credits/#1").GetBelow<engine::Label>());
    EXPECT_FALSE(visitor.At("Body/Profile/Lower/Credits/#2/Picture").IsActive());
}

}
}
