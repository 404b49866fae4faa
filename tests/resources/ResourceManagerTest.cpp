#include "resources/ManifestLoader.h"
#include "resources/PrefabRepository.h"
#include "resources/ResourcesResourceLoader.h"

#include "engine/base/Bytes.h"
#include "engine/base/Clock.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace resources {
namespace {

// Has a manifest that names a kit, and knows what was asked for.
struct Loader : IResourceLoader {
    void LoadResource(const engine::Ref<ResourceDefinition>& def) override
    {
        loaded.push_back(def->name);
        def->state = ResourceState::Loading;
        const std::string text = R"(<manifest><resources><resource name="kit" loader="test" type="prefab"/>)"
                                 R"(</resources></manifest>)";
        if (def->type == "manifest")
            def->typeHandler->Handle(*def, {{"more", text}}, Source::File);
        def->state = ResourceState::Loaded;
    }
    std::vector<std::string> loaded;
};

struct SilentLoader : IResourceLoader {
    void LoadResource(const engine::Ref<ResourceDefinition>& def) override
    {
        def->state = ResourceState::Loading;
    }
};

struct ResourceManagerTest : testing::Test {
    ResourceManagerTest()
    {
        manifests->AddLoader("resources", *manager);
        manager->AddResourceLoader("test", loader);
        manager->AddResourceLoader("resources", content);
        manager->AddResourceTypeHandler("manifest", *manifests);
        manager->AddResourceTypeHandler("prefab", prefabHandler);
    }

    test::LogWatch log;
    core::MessageBus bus;
    std::unique_ptr<IGraphSerializerFactory> xml = MakeXmlGraphSerializerFactory();
    std::unique_ptr<IResourceManager> manager = MakeResourceManager();
    std::unique_ptr<IManifestLoader> manifests = MakeManifestLoader(*xml);
    PrefabRepository prefabs{bus};
    PrefabTypeHandler prefabHandler{prefabs};
    Loader loader;
    SilentLoader silent;
    ResourcesResourceLoader content;
};

TEST_F(ResourceManagerTest, ManifestsBringWhatIsWanted)
{
    EXPECT_TRUE(manager->IsPreloadDone());
    EXPECT_TRUE(manager->LoadResource("kit")) << "unknown: it comes as soon as it is named";
    EXPECT_TRUE(manager->LoadResource("ball"));
    manifests->LoadManifest(R"(<manifest>
        <gossip><resource name="rumour"/></gossip>
        <resources>
            <!-- a manifest in the manifest is read before what follows -->
            <resource name="more" loader="test" type="manifest" preload=" TRUE "/>
            <resource name="goal" loader="test" type="prefab" preload="true"/>
            <resource url="ball" loader="test" type="prefab"/>
            <resource name="flag" loader="test" type="prefab"/>
        </resources>
    </manifest>)");
    EXPECT_EQ(loader.loaded, (std::vector<std::string>{"more", "kit", "goal", "ball"}));
    EXPECT_FALSE(manager->LoadResource("ball"));
    EXPECT_TRUE(manager->LoadResource("flag"));
    EXPECT_TRUE(manager->IsPreloadDone());
    EXPECT_FALSE(manager->GetResourceDefinition("rumour"));
}

TEST_F(ResourceManagerTest, AMissingFileCostsOnlyItself)
{
    manifests->LoadManifest(R"(<manifest><resources>
        <resource name="ghost" loader="resources" url="scenes/ghost" type="prefab" preload="true"/>
        <resource name="first" loader="resources" url="scenes/start" type="prefab" preload="true"/>
    </resources></manifest>)");
    EXPECT_EQ(manager->GetResourceDefinition("ghost")->state, ResourceState::Unloaded);
    EXPECT_TRUE(manager->IsPreloadDone());
    EXPECT_EQ(log.Entries().size(), 1U);
    EXPECT_EQ(prefabs.GetEntry("first.start")->Template().Name, "Start");
    EXPECT_THROW(prefabs.GetEntry("ghost"), engine::Error);
}

TEST_F(ResourceManagerTest, TheStartWaitsHalfAMinuteForWhatNeverArrives)
{
    engine::ManualClock clock;
    const engine::ClockScope scope(clock);
    clock.Advance(100);
    manager->AddResourceLoader("cdn", silent);
    manifests->LoadManifest(R"(<manifest><resources>
        <resource name="poster" loader="cdn" type="prefab" preload="true"/>
    </resources></manifest>)");
    clock.Advance(29);
    EXPECT_FALSE(manager->IsPreloadDone());
    clock.Advance(1);
    EXPECT_TRUE(manager->IsPreloadDone());
}

TEST(XmlHelper, MovesAndPacksElements)
{
    const auto xml = MakeXmlGraphSerializerFactory();
    const IGraphSerializer squad = xml->CreateSerializer(
        "squad", "<squad><a/><b name=\"Jürgen's\" empty=\"\"/><c level=\"5\"/></squad>");
    const auto order = [&] {
        std::string names;
        for (const IGraphSerializer& child : squad.GetChildNodes())
            names += child.Name();
        return names;
    };
    const IGraphSerializer c = squad.GetChildNode("c");
    IGraphSerializer mutableSquad = squad;
    const struct {
        const char* child;
        int offset;
        const char* order;
    } moves[] = {{"c", 1, "abc"}, {"a", -1, "abc"}, {"c", -2, "cab"}, {"c", 1, "acb"}, {"a", 2, "cba"}};
    for (const auto& move : moves) {
        mutableSquad.MoveChildNode(squad.GetChildNode(move.child), move.offset);
        EXPECT_EQ(order(), move.order);
    }
    EXPECT_EQ(c.FindChildNode("b", "name", "Jürgen's").GetAttribute("empty", "none"), "");
    EXPECT_FALSE(c.FindChildNode("b", "name", "' or '1'='1"));
    EXPECT_EQ(c.GetAttribute("level", 1), 5);
    EXPECT_THROW(c.GetAttribute("level", false), engine::Error);

    const IGraphSerializer again = xml->UnpackBase64(xml->PackBase64(c), "squad");
    EXPECT_EQ(again.GetAsString(), c.GetAsString());
    EXPECT_FALSE(xml->CreateSerializer("team", "<squad/>"));
    EXPECT_THROW(xml->CreateSerializer("team", "<squad/>").Name(), engine::NullReference);
    EXPECT_THROW(xml->CreateSerializer("squad", "<squad>"), engine::Error);
}

TEST(XmlHelper, TakesCopiesFromAnotherDocument)
{
    const auto xml = MakeXmlGraphSerializerFactory();
    const IGraphSerializer player = xml->CreateSerializer("player", "<player><name>Jo</name></player>");
    IGraphSerializer squad = xml->CreateSerializer("squad");
    for (const char* name : {"Uli", "Kim"})
        squad.GetOrCreateChildNode("bench").ImportElement(player).GetChildNode("name").SetText(name);
    EXPECT_EQ(squad.OuterXml(),
        "<squad><bench><player><name>Uli</name></player><player><name>Kim</name></player></bench></squad>");
    EXPECT_EQ(player.GetChildText("name"), "Jo");
    EXPECT_EQ(player.GetChildText("number", "none"), "none");
}

}
}
