/*
 * Checks that an object shows a pin while no path joins it to the entrance, and that the change is
 * announced. The fixture puts a kiosk with a pin, action spots and the connection module into a
 * running game and lays tiles up to it. The tests cut and mend that row, let a tick pass, and
 * compare the pin with the text gathered from the messages. The spots are held back at first, so
 * BringSpots has to come before any result.
 */
#include "park/InstanceManager.h"
#include "park/paths/PathNetworkConnectionModule.h"
#include "park_view/marks/Pin.h"
#include "support/PathNetwork.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

namespace park {
namespace {

using engine::MakeRef;
using world::Cell;
using world::GameEntityState;

struct Connector final : IPathConnectorData {
    core::MongoId Id() const override { return "kiosk"; }
    bool ConnectedToEntrance() const override { return IsConnected; }
    void SetConnectedToEntrance(bool connected) override { IsConnected = connected; }

    // Starts as connected, so a check that finds the path whole changes nothing and one that finds
    // it cut does.
    bool IsConnected = true;
};

struct SpotProvider final : world::Module, IActionSpotProviderModule {
    // Null stands for spots that are not there yet, which differs from an empty list.
    const ActionSpotList* ActionSpots() const override { return Spots ? &*Spots : nullptr; }
    void OccupyAllActionSpots(bool) override { }

    std::optional<ActionSpotList> Spots;
};

// A kiosk in the running game, which three tiles in a row connect with the entrance. Its first spot lies on
// the lawn.
struct PathConnection : testing::Test {
    void SetUp() override
    {
        for (int i = 0; i < 3; ++i)
            tiles.push_back(MakeRef<NavRect>(30 + 4 * i, 40, 4, 4, true));
        paths.AddNavRects(tiles);
        // The tiles start at x 30, 34 and 38, so the middle one is the only link between the
        // entrance and the kiosk's end.
        paths.ParkEntrance = tiles[0].Get();

        const auto bus = visitor.Game.Get<core::IMessageBus>();
        const auto pins = MakeRef<PinModule>(bus, visitor.Game.Get<IInstanceManager>(), PinPosition::Default);
        // The callback stands in for the real start of moving an object: it just sets the state
        // that the second test looks for.
        const auto module = MakeRef<PathNetworkConnectionModule>(connector, bus, paths, *pins,
            [](auto& entity) { entity.SetCurrentState(GameEntityState::Placing); });
        kiosk = world::MakeEntity(*bus, "Unseen", Cell::GetCell(40, 44, 0));
        kiosk->AddModule(pins);
        kiosk->AddModule(provider);
        kiosk->AddModule(module);
        instance.EntityManager->AddEntity(kiosk);
        // Writes down the announcements in order, so a repeated or missing one shows up in the
        // text.
        token = bus->Subscribe<EntranceConnectionChangedMessage>(
            [this](auto& message) { told += message.Connector->ConnectedToEntrance() ? "yes " : "no "; });
    }

    void BringSpots()
    {
        provider->Spots = {&onLawn, &onPath};
        kiosk->GetModule<PathNetworkConnectionModule>()->CheckForConnection();
    }

    // Lets a game tick pass, and returns the pin that is shown then.
    park_view::Pin* PinAfterTick()
    {
        // 16 frames of 0.2 seconds make 3.2 seconds, a little more than the 3 seconds between game
        // ticks. Inactive pins are included in the search, so a false result means that there is
        // none at all.
        visitor.Game.Frames(16, 0.2);
        return visitor.Game.Runtime.FindObject("Pins")->GetBelow<park_view::Pin>(engine::Inactive::Include);
    }

    test::Visitor visitor;
    Instance& instance = visitor.Game.Get<IInstanceManager>()->Current();
    PathManager& paths = *instance.PathManager;
    std::vector<engine::Ref<NavRect>> tiles;
    // The third tile covers y 40 to 43. The first spot at y 44 is just beyond it, the second at y
    // 43 is on it, and that one is enough for a connection.
    test::PlainSpot onLawn{Cell::GetCell(41, 44, 0)}, onPath{Cell::GetCell(40, 43, 0)};
    engine::Ref<Connector> connector = MakeRef<Connector>();
    engine::Ref<SpotProvider> provider = MakeRef<SpotProvider>();
    engine::Ref<world::GameEntity> kiosk;
    std::string told;
    engine::Subscription token;
};

}

TEST_F(PathConnection, ACutPathShowsThePinUntilItIsMended)
{
    tiles[1]->MoveTo(0, 0);
    EXPECT_FALSE(PinAfterTick()); // Nothing is known before the spots are there.
    BringSpots();
    // The check alone announces nothing; the "no " comes with the tick that follows.
    EXPECT_EQ(told, "");
    EXPECT_TRUE(PinAfterTick());
    tiles[1]->MoveTo(34, 40);
    EXPECT_FALSE(PinAfterTick());
    // This tile is also the entrance, so the rest of the row now leads nowhere.
    paths.RemoveNavRect(tiles[0]);
    EXPECT_TRUE(PinAfterTick());
    EXPECT_EQ(told, "no yes no ");

    // Once the kiosk is out of the entity manager its pin must go, and a further cut must not
    // bring it back.
    instance.EntityManager->RemoveEntity(kiosk.Get());
    paths.RemoveNavRect(tiles[2]);
    EXPECT_FALSE(PinAfterTick());
}

TEST_F(PathConnection, ThePinOffersToMoveTheObject)
{
    BringSpots();
    // Takes away the tile under the only spot that lies on a path.
    paths.RemoveNavRect(tiles[2]);
    park_view::Pin* const pin = PinAfterTick();
    ASSERT_TRUE(pin);
    pin->OnClick();
    visitor.WaitUntil([&] { return visitor.Popup(); });
    visitor.Wait(0.6);
    visitor.Look("not_connected");
    visitor.Click("Body/Panel/Buttons/#0");
    ASSERT_EQ(kiosk->CurrentState(), GameEntityState::Placing);

    // The club learns of the new way only when the kiosk stands again.
    paths.AddNavRect(MakeRef<NavRect>(38, 40, 4, 4, true));
    // The pin goes at once with the tick, but the announcement waits while the kiosk is being
    // placed.
    EXPECT_FALSE(PinAfterTick());
    EXPECT_EQ(told, "no ");
    kiosk->SetCurrentState(GameEntityState::Default);
    EXPECT_FALSE(PinAfterTick());
    EXPECT_EQ(told, "no yes ");
}

}
