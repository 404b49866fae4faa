/*
 * Runs the content checks on the shipped data, then on data broken on purpose, and tests the
 * comparison of cached records by itself. The first test must pass cleanly before anything is
 * damaged, since only then do the later failures come from the damage.
 */
#include "devtools/checks/CacheValidator.h"
#include "engine/base/Files.h"
#include "model/products/VOProductTemplate.h"
#include "support/Developer.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

using test::Developer;

TEST(Validator, PassesTheShippedContentAndNamesWhatIsBroken)
{
    test::Visitor visitor(test::LocalGame::Run::Development);
    engine::Object& checks =
        engine::Instantiate(*engine::Prefab::Load("scenes/validate")->Template().FindChild("Checks"),
            visitor.Game.Runtime.Root());
    const auto validate = [&] {
        checks.Send("Validate");
        // The labels of an earlier run may still be on the screen and would satisfy the wait at
        // once. These frames let the new run replace them.
        visitor.Game.Frames(2);
        visitor.WaitUntil([] { return Developer::Says("Defined: ") && !Developer::Says("testing"); });
    };
    validate();
    visitor.Look("validator");
    // Without its first letter the word is found in both spellings, "Failed" and "failed".
    EXPECT_FALSE(Developer::Says("ailed")) << testing::PrintToString(Developer::Labels());
    // A count of zero would mean that no text was examined at all.
    EXPECT_NE(Developer::LabelAfter("-LocaPart"), "(0)");
    EXPECT_FALSE(std::filesystem::exists(engine::DataFolder() / "DataCache"));

    const auto& product = visitor.Game.Club().Templates->Products->Templates.front();
    product->Skin = "nowhere";
    std::filesystem::create_directories(engine::DataFolder() / "DataCache/getLevels");
    // A single brace is not complete JSON, so reading this entry fails. The report names its
    // folder.
    engine::WriteFile(engine::DataFolder() / "DataCache/getLevels/A", "{");
    validate();
    EXPECT_TRUE(Developer::Says("Products: failed"));
    EXPECT_TRUE(Developer::Says("-" + product->Id.Value()));
    EXPECT_TRUE(Developer::Says("-getLevels could not be read"));
}

TEST(Validator, EachRecordOfTheSecondReadNeedsAPartnerOfItsOwn)
{
    const auto texts = [](const char* table) {
        return resources::GenericCache::AnyRecord{
            "GetLocalizationTableResponse", std::string(R"({"Loca":)") + table + "}"};
    };
    const auto ab = texts(R"({"a":"1","b":"2"})"), a = texts(R"({"a":"1"})"), c = texts(R"({"c":"3"})");
    // The order does not matter, and a table may match one that contains it: a is part of ab.
    EXPECT_TRUE(CacheValidator::AreEqual({c, a}, {ab, c}));
    // One a is the partner of ab, but c is left without one, although both lists have two records.
    EXPECT_FALSE(CacheValidator::AreEqual({a, a}, {ab, c}));
    EXPECT_FALSE(CacheValidator::AreEqual({a}, {a, c}));
    EXPECT_FALSE(CacheValidator::AreEqual({{"VOLevel", "1"}}, {{"VOLevel", "2"}}));
}

}
}
