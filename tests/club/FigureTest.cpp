#include "club/Figure.h"
#include "club/LookManagers.h"
#include "engine/draw/MeshRenderer.h"
#include "support/Game.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace club {
namespace {

engine::Ref<VOAvatarEquipment> Part(const std::string& id, const std::string& pattern = {})
{
    return engine::MakeRef<VOAvatarEquipment>(VOAvatarEquipment{.EquipmentId = id, .TextureName = pattern});
}

bool HasPattern(const engine::Material& material)
{
    return std::ranges::any_of(material.Texture->Pixels(), [](engine::Pixel pixel) { return pixel.R > 0; });
}

TEST(Figure, EveryHeadHairAndPairOfShoesLooksDifferent)
{
    test::LocalGame game;
    engine::Object& figure = game.Add("Figure < models/footballer");
    std::map<EquipmentType, std::set<std::pair<float, uint32_t>>> shapes;
    for (const auto& part : game.Club().Templates->Avatars->EquipmentTemplates) {
        VOAvatar look;
        (part->Type == EquipmentType::Head          ? look.Head
                : part->Type == EquipmentType::Hair ? look.Hair
                                                    : look.Shoes) = Part(part->Id);
        if (part->Type != EquipmentType::Head && part->Type != EquipmentType::Hair
            && part->Type != EquipmentType::Shoes)
            continue;
        Dress(figure, look, {});
        std::pair<float, uint32_t> sum;
        for (const engine::MeshVertex& vertex : figure.GetBelow<engine::MeshRenderer>()->Mesh->Vertices)
            sum = {sum.first + glm::length(vertex.Position), sum.second + vertex.Part};
        EXPECT_TRUE(shapes[part->Type].insert(sum).second) << part->Id;
    }
    EXPECT_EQ(shapes.size(), 3u);
}

TEST(Figure, ASideSharesItsPatternsAndNoForeignNameBecomesAPath)
{
    test::Program program;
    engine::Object& figure = program.Add("Figure < models/footballer");
    const VOAvatar striped{.Shirt = Part("shirt_01", "shirt_02")};
    const auto first = Dress(figure, {}, striped), second = Dress(figure, {}, striped);
    EXPECT_NE(first, second);
    EXPECT_EQ(first->Texture.Get(), second->Texture.Get());
    EXPECT_TRUE(HasPattern(*first));

    EXPECT_FALSE(HasPattern(*Dress(figure, {}, {.Shirt = Part("shirt_01", "../Textures/shirt_02")})));
    EXPECT_FALSE(HasPattern(*Dress(figure, {.Head = Part("nobody")}, {.Shirt = Part("unknown")})));
}

}
}
