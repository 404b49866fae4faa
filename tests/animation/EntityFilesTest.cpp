/*
 * Checks how files of entities are read and how clips are then found through them. The database
 * takes XML or JSON text, leniently or strictly, and answers by id, while the provider joins the
 * database with the packages to deliver a clip. Bad input is expected to leave a line in the log
 * instead of an exception, so several tests count the lines before and after.
 */
#include "animation/library/AnimationEntityDatabase.h"
#include "animation/library/ClipProviders.h"
#include "engine/movement/Clip.h"
#include "resources/packages/ResourcePackageManager.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace animation {
namespace {

using EntityParser::Reading;

class EntityFiles : public testing::Test {
protected:
    test::LogWatch log;
    std::unique_ptr<resources::IResourcePackageManager> packages = resources::MakeResourcePackageManager();
    // The database is built on the packages, so they have to be declared before it.
    std::unique_ptr<IAnimationEntityDatabase> database = MakeAnimationEntityDatabase(*packages);
};

TEST_F(EntityFiles, TheFirstNameOfAnIdStaysAndASecondActorEndsTheReading)
{
    EntityParser::Entities entities;
    const EntityParser::Result result = EntityParser::Parse(R"(<any>
        <entity id="1" systemname="a"/><entity id="1" systemname="b" type="actor"/>
        <entity id="2" type="actor"/><entity id="1" systemname="a" type="exportpackage"/>
        <entity id="3" type="actor"/><entity id="4"/></any>)",
        entities, Reading::Lenient);
    // The actor b is dropped whole because id 1 is already named a, so the actor 2 becomes the
    // main entity. The later line with id 1 and the same name a is accepted as the package. Actor
    // 3 is the second one and ends the reading, which leaves 1, 2 and 3 but not 4.
    EXPECT_FALSE(result.IsWhole);
    EXPECT_EQ(result.MainEntity->Id, 2);
    EXPECT_EQ(result.PackageEntity, entities.at(1));
    EXPECT_EQ(entities.size(), 3u);
}

TEST_F(EntityFiles, ABadFileIsLoggedAndSkippedAsAWhole)
{
    const std::string good = R"(<import><entity id="1" systemname="a" type="b"/>)";
    // The texts are empty, unclosed, with an id that is no number, with an entity that lacks name
    // and type, and JSON that breaks off. Those with a good entity 1 at the front show that
    // nothing is kept from a file that fails later.
    for (const std::string& text :
        {std::string(), good, good + R"(<entity id="x" systemname="" type=""/></import>)",
            good + R"(<entity id="2"/></import>)", std::string(R"({"Entities": [{"Id": 1}, )")}) {
        const size_t lines = log.Entries().size();
        database->AddFile("bad", text, Reading::Strict);
        EXPECT_FALSE(database->GetEntityById(1)) << text;
        EXPECT_EQ(log.Entries().size(), lines + 1) << text;
    }
}

TEST_F(EntityFiles, AnExternalEntityIsNotResolved)
{
    database->AddFile("file",
        R"(<!DOCTYPE a [<!ENTITY x SYSTEM "file:///etc/passwd">]><a><entity id="1" systemname="&x;"/></a>)",
        Reading::Lenient);
    // The reference stays in the name as plain text, and the file that it points to is not read.
    EXPECT_EQ(database->GetEntityById(1)->SystemName, "&x;");
}

TEST_F(EntityFiles, JsonEntitiesAreEventsOfTheFirstThatTheyReference)
{
    database->AddFile("file", R"({"Entities": [{"Id": 5, "Referencing": [12, 15], "Properties": [
        {"Name": "n", "Value": "abc"}, {"Name": "b", "Value": "2"}, {"Name": "b", "Value": "false"}]}]})",
        Reading::Strict);
    // Of the two references the first, 12, becomes the parent; 15 gets no child.
    EXPECT_TRUE(database->GetChildEntitiesOfType(15, "Event").empty());
    const auto event = database->GetChildEntitiesOfType(12, "Event").at(0);
    // The text abc is no number, so the caller's default comes back.
    EXPECT_EQ(event->GetIntProperty("n", 9), 9);
    // The property b is given twice. The first value stays, and 2 counts as true.
    EXPECT_TRUE(event->GetBoolProperty("b", false));
    EXPECT_FALSE(event->GetBoolProperty("n", false));
}

TEST_F(EntityFiles, APackageGivesItsClipsAndWhatIsUnknownOneLineInTheLog)
{
    const auto provider = MakeAnimationResourceProvider(*packages, *database);
    // The second and third cases differ in the owner, 300 or 299, and that decides whether the
    // clip is found. The fifth tries to leave its package for a clip that exists in Cup and must
    // not get it.
    const struct {
        std::string Package, Folder, Animation;
        int Owner;
        bool IsFound;
    } cases[] = {{"Cup", "clips", "tilt", 0, true}, {"grounds", "kiosk", "serve", 300, true},
        {"Grounds", "kiosk", "serve", 299, false}, {"Nowhere", "clips", "tilt", 0, false},
        {"Visitor", "../cup/clips", "tilt", 0, false}, {"Cup", "clips", "spill", 0, false}};
    for (const auto& asked : cases) {
        const AutoAnimationConfig actor{
            .Actor = asked.Package, .BaseResourceName = asked.Folder, .PackageName = asked.Package};
        const size_t lines = log.Entries().size();
        // Asking twice shows that a miss is logged the first time and then passed over in silence.
        for (int time = 0; time < 2; ++time)
            EXPECT_EQ(
                provider->GetAnimation(actor, {.Name = asked.Animation, .Owner = asked.Owner}) != nullptr,
                asked.IsFound)
                << asked.Package;
        EXPECT_EQ(log.Entries().size() - lines, asked.IsFound ? 0u : 1u) << asked.Package;
    }
}

TEST_F(EntityFiles, TheManifestOfPackagesAnswersByNameAndPath)
{
    // This is a copy, so the packages added here do not reach the manager.
    resources::ResourceManifest manifest = packages->Manifest();
    manifest.Packages.push_back({"lost", "packages/lost", "None"});
    manifest.ScenePackages.push_back({"Scenery", 2});
    // Names are compared with their case: lost does not answer to Lost, nor Cup to cup.
    EXPECT_EQ(manifest.GetPackageByName("Lost"), nullptr);
    EXPECT_FALSE(manifest.HasPackage("cup"));
    EXPECT_EQ(
        manifest.GetPackageByAssetPath("packages/cup/clips/tilt.clip"), manifest.GetPackageByName("cup"));
    // Cup gives its own path for stalls, whereas Grounds gives a folder below its path. The
    // package lost has no editor path at all.
    EXPECT_EQ(manifest.GetEditorPath("Cup", "stalls"), "packages/cup");
    EXPECT_EQ(manifest.GetEditorPath("Grounds", "stalls"), "packages/grounds/stalls");
    EXPECT_FALSE(manifest.GetEditorPath("lost", "stalls"));
    EXPECT_EQ(manifest.GetMaxAllowedBudgets("Scenery"), 2);
    // An unknown scene gets a budget of 0 rather than an error.
    EXPECT_EQ(manifest.GetMaxAllowedBudgets("None"), 0);
}

}
}
