/*
 * Applies building changes by name and JSON fields to a copy of a club and checks what is left of
 * it. The fixture lays one tile and one gate and puts one bench in stock, and its tests go on from
 * there through Repeat. One test compares the serialised user before and after requests that must
 * be refused, another follows stock and statistics over two rounds of building and removing. The
 * last test needs no club and merges two lists of templates.
 */
#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/park/BuildingChanges.h"
#include "model/park/BuildingRules.h"
#include "model/products/WarehouseRules.h"
#include "park/entities/TemplateRepository.h"
#include "support/RestlessManager.h"

namespace park {
namespace {

// A club as the server sees it, with a tile at 8, 24, a gate at 20, 20 and one bench in stock.
struct Building : testing::Test {
    Building()
    {
        // The last argument is the id by which the requests below name this unit in
        // "user_product_id".
        products::AddProduct(club, "bench", 1, "benches");
        Repeat("createGround", R"("prototype_id": "paving", "cell_x": 8, "cell_y": 24, "forced_id": "tile")");
        Repeat(
            "createDecoration", R"("prototype_id": "gate", "cell_x": 20, "cell_y": 20, "forced_id": "gate")");
    }

    // Adds the braces itself, so callers can join fragments of fields by plain concatenation. An
    // engine::Error from the change passes on to the caller.
    void Repeat(const std::string& name, const std::string& fields)
    {
        model::FindChange(name)(engine::JsonDocument("{" + fields + "}").Root(), club);
    }

    test::LocalGame game{test::MakePatientTransport, test::LocalGame::Run::Development};
    // Must be declared after the game, which its initialiser reads.
    model::Club club = test::CopyOf(game.Club());
};

TEST_F(Building, WhatIsRefusedChangesNothing)
{
    // These two end in a comma and the place does not, so the place follows them and any further
    // field brings its own comma.
    const std::string tile = R"("prototype_id": "paving", "forced_id": "new", )";
    const std::string bench = R"("prototype_id": "bench", "forced_id": "new", )";
    const std::string free = R"("cell_x": 40, "cell_y": 40)";
    // The rows share one club and build on the fixture's objects. In the row with the huge
    // numbers, 2147483644 is a multiple of 4, but adding 4 to it passes the largest 32-bit int.
    const std::pair<const char*, std::string> refused[] = {
        {"createGround", R"("prototype_id": "bench", "forced_id": "new", )" + free},
        {"createGround", R"("prototype_id": "paving", )" + free},
        {"createGround", R"("prototype_id": "paving", "forced_id": "gate", )" + free},
        {"createGround", tile + R"("cell_x": 41, "cell_y": 40)"},
        {"createGround", tile + R"("cell_x": 8, "cell_y": 24)"},
        {"createGround", tile + R"("cell_x": 40, "cell_y": 12)"},
        {"createGround", tile + R"("cell_x": 2147483644, "cell_y": -2147483648)"},
        {"createGround", tile + free + R"(, "rotation": 90)"},
        {"createGround", tile + free + R"(, "user_product_id": "benches")"},
        {"createDecoration", bench + free + R"(, "user_product_id": "nothing")"},
        {"createDecoration", bench + free + R"(, "rotation": 45)"},
        {"createDecoration", bench + free + R"(, "scale": 2)"},
        {"createDecoration", bench + free + R"(, "cell_z": 1)"},
        {"createDecoration", bench + R"("cell_x": 7, "cell_y": 24, "user_product_id": "benches")"},
        {"createDecoration", bench + R"("cell_x": 30, "cell_y": 59, "rotation": 270)"},
        {"createDecoration", R"("prototype_id": "gate", "forced_id": "new", )" + free},
        {"updateGround", R"("instance_id": "gate", )" + free},
        {"updateGround", R"("instance_id": "tile", "cell_x": 20, "cell_y": 20)"},
        {"updateDecoration", R"("instance_id": "gate", "cell_x": 8, "cell_y": 21, "rotation": 90)"},
        {"removeGround", R"("instance_id": "tile")"},
        {"removeDecoration", R"("instance_id": "tile", "user_product_id": "new")"},
        {"pathConnectionChanged", R"("instance_id": "tile", "connected": true)"},
    };
    const std::string before = engine::ToJson(*club.User);
    for (const auto& [name, fields] : refused) {
        EXPECT_THROW(Repeat(name, fields), engine::Error) << name << fields;
        EXPECT_EQ(engine::ToJson(*club.User), before) << name << fields;
    }

    club.IsDevelopment = false;
    EXPECT_THROW(Repeat("createGround", tile + free), engine::Error);
}

TEST_F(Building, AUnitCountsAsBuiltOnlyOnce)
{
    // Turned by 90 the bench fits at 7, 24. The table above has the same cell without a rotation,
    // and there it is refused.
    const std::string bench = R"("prototype_id": "bench", "cell_x": 7, "cell_y": 24, "rotation": 90, )"
                              R"("user_product_id": "benches", "forced_id": "seat")";
    // Stock goes from 1 to 0 and back to 1 in both rounds. The second round also needs the id
    // "seat" to be free again after the removal.
    for (int round = 0; round < 2; ++round) {
        Repeat("createDecoration", bench);
        EXPECT_EQ(products::GetProductCount(club, "bench"), 0);
        Repeat(
            "updateDecoration", R"("instance_id": "seat", "cell_x": 6, "cell_y": 24)"); // onto its own cell
        Repeat("removeDecoration", R"("instance_id": "seat")");
        EXPECT_EQ(products::GetProductCount(club, "bench"), 1);
    }
    // Two rounds have built the same unit, yet the count is 1 and not 2.
    EXPECT_EQ(app::GetStatValue(club, "bench_built"), 1);
    EXPECT_EQ(app::GetStatValue(club, "ground_built"), 0) << "the tile was free";
}

TEST(TemplateRepository, AnUpdateKeepsTheObjectsThatOthersHold)
{
    using Repository = TemplateRepository<VOParkObjectTemplate>;
    const auto make = [](const char* id, int width) {
        return engine::MakeRef<VOParkObjectTemplate>(VOParkObjectTemplate{id, width});
    };
    const engine::Ref<VOParkObjectTemplate> held = make("b", 1);
    // "a" is missing from the fresh list and drops out, "b" stays the same object but takes width
    // 2, and "c" is taken over as it is.
    Repository::List templates{make("a", 1), held};
    const Repository::List fresh{make("b", 2), make("c", 3)};
    Repository::UpdateOrExtendTemplates(templates, fresh);
    EXPECT_EQ(templates, (Repository::List{held, fresh[1]}));
    EXPECT_EQ(held->Width, 2);
}

}
}
