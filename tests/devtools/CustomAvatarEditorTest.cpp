/*
 * Drives the custom avatar page in a development game with a simulated pointer, then checks the
 * avatar look-ups against the shipped templates. The first test hangs an EntryListener on the
 * object above the entries, so what they report upwards ends in one string that is compared whole.
 * It then holds the figure's buttons and reads the model's position and rotation. The second test
 * opens no page and asks the managers directly.
 */
#include "club/LookManagers.h"
#include "club/look/AvatarEquipmentViewModel.h"
#include "club/look/ColourPairViewModel.h"
#include "engine/scene/Operations.h"
#include "model/products/VOProductTemplate.h"
#include "support/Developer.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

// Hears what the editor's entries report.
class EntryListener final : public engine::Component {
public:
    // Reports are appended as they arrive, so one comparison checks their content and their order.
    std::string Heard;

    void OnEquipmentClicked(const engine::Ref<club::VOEquipmentTemplate>& part) { Heard += part->Id + " "; }
    void StartColorSelection(const engine::Ref<club::VOEquipmentTemplate>& part)
    {
        Heard += "colour of " + part->Id + " ";
    }
    void OnColourClicked(const engine::Ref<club::ColourPair>& pair)
    {
        Heard += pair->SecondaryColour ? "pair" : "";
    }

    static const engine::Table kTable;
};

// Nothing here calls the handlers directly. They are reached by the names in this table, which
// must match what the entries send.
const engine::Table EntryListener::kTable =
    engine::Describe<EntryListener, engine::Component>("EntryListener", {},
        {{"OnEquipmentClicked", &EntryListener::OnEquipmentClicked},
            {"StartColorSelection", &EntryListener::StartColorSelection},
            {"OnColourClicked", &EntryListener::OnColourClicked}});

TEST(CustomAvatarEditor, ListsThePartsWhoseEntriesReportUpwardsAndMovesItsFigure)
{
    test::Visitor visitor(test::LocalGame::Run::Development);
    test::Developer developer(visitor.Game, visitor.Hand);
    developer.OpenPage("Team");
    developer.Press("Open Custom Avatar Creator");
    // OpenPage had brought up the tools view; F11 hides it again before the editor is clicked and
    // pictured.
    visitor.Hand.Press(engine::Key::F11);
    visitor.Wait(0.6);
    visitor.Look("avatar_editor");
    const EntryListener& listener = visitor.At("Body").AddComponent<EntryListener>();
    // Entries count from zero, so #3 among the heads is head_04 and #1 among the hair is hair_02.
    for (const char* const entry : {"Heads/Parts/#3", "Hair/Parts/#1", "Hair/Group/Colour", "Colours/#2"})
        visitor.Click(std::string("Body/Choices/") + entry, 0.1);
    EXPECT_EQ(listener.Heard, "head_04 hair_02 colour of hair_01 pair");

    const engine::Transform& model =
        visitor.Game.Runtime.FindObject("FigureStage")->FindChild("Model")->Transform();
    const glm::quat rest = model.LocalRotation();
    const auto hold = [&](const std::string& button) {
        visitor.Hand.Down(test::Hand::MiddleOf(visitor.At("Body/Stage/Controls/" + button)));
        visitor.Wait(1);
        visitor.Hand.Up();
        visitor.Wait(0.5);
    };
    hold("Up");
    EXPECT_NEAR(model.LocalPosition().y, -0.6, 0.03);
    hold("Left");
    // The angle between two unit quaternions is twice the arc cosine of their dot product. The
    // absolute value is needed because q and -q are the same rotation.
    EXPECT_NEAR(glm::degrees(2 * std::acos(std::abs(glm::dot(model.LocalRotation(), rest)))), 45, 2);
    visitor.Click("Body/Stage/Controls/Reset", 0.1);
    EXPECT_EQ(model.LocalPosition().y, 0);
    EXPECT_EQ(model.LocalRotation(), rest);
}

TEST(CustomAvatarEditor, TheLookUpsFindTheShippedTemplates)
{
    test::LocalGame game;
    const auto avatars = game.Get<club::IAvatarManager>();
    EXPECT_EQ(avatars->GetEquipmentTemplate("hair_03")->Type, club::EquipmentType::Hair);
    EXPECT_EQ(avatars->GetColorTemplate("skin_colour_02")->Type, club::EquipmentType::Skin);
    // Ids are case-sensitive, and a hair part's id is not found among the colours. The result is
    // false only if both look-ups fail.
    EXPECT_FALSE(avatars->GetEquipmentTemplate("Hair_03") || avatars->GetColorTemplate("hair_03"));

    const club::LookProducts socks = avatars->GetAllPatternTemplates(club::EquipmentType::Socks);
    EXPECT_GT(socks.size(), avatars->GetUnlockedPartsOfType(club::EquipmentType::Socks).size());
    for (const auto& product : socks)
        EXPECT_TRUE(product->AvatarPart->Texture.starts_with("socks"));
    const auto colours = game.Get<club::IColourManager>();
    EXPECT_GT(colours->GetAllColourTemplates(club::ColourCategory::Emblem).size(),
        colours->GetUnlockedColoursOfCategory(club::ColourCategory::Emblem).size());
}

}
}
