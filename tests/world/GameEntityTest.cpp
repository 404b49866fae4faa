/*
 * Exercises a game entity without a world around it: its spatial module, its list of modules, its
 * type, and the component that passes pointer and trigger events on to it. Most of the checks add
 * a Witness, whose log is compared word for word, so both the content and the order of
 * notifications are fixed. Changes made to an entity reach the modules added to it, and the tests
 * cover modules that leave during a notification or lose their owner on disposal.
 */
#include "world/GameEntity.h"
#include "engine/canvas/Events.h"

#include "support/Entities.h"
#include "world/GameEntityComponent.h"

#include <gtest/gtest.h>

namespace world {
namespace {

// Writes down all that it is told.
class Witness final : public IGameEntityModule,
                      public ISpatialStateListener,
                      public IGameEntityStateListener,
                      public IPlayerTriggerHandler {
public:
    explicit Witness(std::string& log, std::function<void()> onState = {})
        : _log(log)
        , _onState(std::move(onState))
    {
    }
    void Dispose() override { _log += "disposed "; }
    void OnSpatialMoved(Cell old, Cell current, const CellSet& oldCells) override
    {
        _log += "moved " + old.ToString() + current.ToString() + CornerOf(oldCells);
    }
    void OnSpatialRotated(const CellSet& oldCells, float rotation) override
    {
        // The number logged is the change in rotation, not the new angle.
        _log += "turned " + std::to_string(static_cast<int>(rotation)) + CornerOf(oldCells);
    }
    void OnDeformed(const CellSet& oldCells) override { _log += "deformed" + CornerOf(oldCells); }
    void OnEntityStateChanged(GameEntityState from, GameEntityState to) override
    {
        _log += engine::NameOf(from) + ">" + engine::NameOf(to) + " ";
        // The callback runs after the entry is written, so the log keeps its order even if the
        // callback changes the entity.
        if (_onState)
            _onState();
    }
    void OnPlayerEnterTrigger() override { _log += "enter "; }
    void OnPlayerExitTrigger() override { _log += "exit "; }

private:
    static std::string CornerOf(const CellSet& cells)
    {
        // Gives the number of cells and their corner, for example "2@[3:0:0]", which is enough to
        // tell the old cells from the new.
        return " from " + std::to_string(cells.Count()) + "@" + cells.GetTopLeftCell().ToString() + " ";
    }

    std::string& _log;
    std::function<void()> _onState;
};

class Clickable final : public IGameEntityModule, public IEntityInteraction {
public:
    // Accepting a single type makes a true result prove that the component passed on a drop and
    // not another interaction.
    bool Interact(InteractionType type) override { return type == InteractionType::Drop; }
    bool MayDrop() const override { return true; }
};

}

TEST(SpatialModule, TellsExactlyWhatChanged)
{
    const auto entity = engine::MakeRef<GameEntity>();
    const auto spatial = engine::MakeRef<SpatialModule>(*entity);
    entity->Spatial = spatial;
    // Init comes before the witness is added, so its own notifications stay out of the log.
    spatial->Init(2.5f, 0, CellSet(0, 0, 2, 1, 0, 1), 0);
    std::string log;
    entity->AddModule(engine::MakeRef<Witness>(log));

    // Each step starts where the one before ended, so their order matters. From 2.5, a move by 0.4
    // gives 2.9, still cell 2, and 0.2 more gives 3.1, cell 3. 450 degrees is stored as 90, and
    // turning from 270 to 0 is told as -270, not as 90. After the silent move the place is cell 9,
    // yet the old cells told next are still those at 3. Reset tells only of differences, one
    // revision for each, whereas Init tells of both place and shape with a single revision even if
    // nothing changed.
    const struct {
        const char* name;
        std::function<void()> act;
        std::string log;
        int revisions;
    } steps[] = {
        {"within the cell", [&] { spatial->Move(0.4f, 0, 0); }, "", 0},
        {"over its edge", [&] { spatial->Move(0.2f, 0, 0); }, "moved [2:0:0][3:0:0] from 2@[2:0:0] ", 1},
        {"more than a turn", [&] { spatial->SetRotation(450); }, "turned 90 from 2@[3:0:0] ", 1},
        {"turned already", [&] { spatial->SetRotation(90); }, "", 0},
        {"on", [&] { spatial->SetRotation(270); }, "turned 180 from 2@[3:0:0] ", 1},
        {"back", [&] { spatial->SetRotation(0); }, "turned -270 from 2@[3:0:0] ", 1},
        {"silently", [&] { spatial->SilentMoveTo(9, 9, 0); }, "", 0},
        {"the same shape and place", [&] { spatial->Reset(9.5f, 9, CellSet(0, 0, 2, 1, 0, 1), 0); }, "", 0},
        {"a new shape and place", [&] { spatial->Reset(0, 0, CellSet(0, 0, 1, 1, 0, 1), 0); },
            "deformed from 2@[3:0:0] moved [9:9:0][0:0:0] from 2@[3:0:0] ", 2},
        {"Init where it is", [&] { spatial->Init(0, 0, CellSet(0, 0, 1, 1, 0, 1), 0); },
            "moved [0:0:0][0:0:0] from 1@[0:0:0] deformed from 1@[0:0:0] ", 1},
        {"around a point", [&] { spatial->RotateAround(2, 0, 180); }, "turned 180 from 1@[0:0:0] ", 1},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.name);
        log.clear();
        // The revision only grows by what happened in this step, so the difference is compared and
        // not the running total.
        const int revision = spatial->StateRevision();
        step.act();
        EXPECT_EQ(log, step.log);
        EXPECT_EQ(spatial->StateRevision() - revision, step.revisions);
    }
    // Half a turn around x = 2 takes x = 0 to x = 4. The step logs a turn but no move, although
    // the cell has changed.
    EXPECT_EQ(spatial->Cell(), Cell::GetCell(4, 0, 0));
}

TEST(SpatialModule, AddedCellsTurnWithTheShape)
{
    const auto entity = engine::MakeRef<GameEntity>();
    entity->Spatial = engine::MakeRef<SpatialModule>(*entity);
    ISpatialModule& spatial = *entity->Spatial;
    const CellSet shape(0, 0, 2, 1, 0, 1);
    spatial.Init(5, 5, shape, 0);
    // The shape now covers (5,5) and (5,6).
    spatial.SetRotation(90);
    const CellSet wanted = CellSet::FromCells(
        std::vector{Cell::GetCell(5, 5, 0), Cell::GetCell(5, 6, 0), Cell::GetCell(4, 5, 0)});
    // The added cell is given in world coordinates although the shape is already turned. It lies
    // left of the others, and the entity's cell becomes (4,5).
    spatial.AddGlobalOccupiedCells(CellSet(4, 5, 1, 1, 0, 1));
    EXPECT_EQ(spatial.OccupiedCells(), wanted);
    EXPECT_EQ(spatial.Cell(), Cell::GetCell(4, 5, 0));
    spatial.Move(1, 0, 0);
    EXPECT_EQ(spatial.OccupiedCells(), wanted.Translated(1, 0, 0));
    // The caller's own set must stay as it was, since the module adds cells to its shape.
    EXPECT_EQ(shape.Count(), 2);
}

TEST(GameEntity, ModulesComeAndGoInOrder)
{
    std::string log;
    const auto entity = engine::MakeRef<GameEntity>();
    const auto ground = engine::MakeRef<GroundModule>();
    const auto witness = engine::MakeRef<Witness>(log);
    // This listener stands before the ground module in the list, so it removes an entry that the
    // running notification has yet to pass. The witness behind it must still be told.
    entity->AddModule(engine::MakeRef<Witness>(log, [&] { entity->RemoveModules<GroundModule>(); }));
    entity->AddModule(ground);
    entity->AddModule(witness);
    EXPECT_EQ(ground->Owner(), engine::Handle<GameEntity>(entity.Get()));
    EXPECT_EQ(entity->GetModules<IGameEntityStateListener>().size(), 2u);

    // Setting the state it already has still notifies both listeners.
    entity->SetCurrentState(GameEntityState::Undefined); // the first listener takes a module out meanwhile
    EXPECT_EQ(log, "Undefined>Undefined Undefined>Undefined ");
    EXPECT_FALSE(entity->HasModule<GroundModule>());
    EXPECT_FALSE(ground->Owner());
    EXPECT_THROW(entity->GetModule<GroundModule>()->MaterialName.clear(), engine::NullReference);

    log.clear();
    const engine::Handle<GameEntity> known = entity.Get();
    entity->SetCurrentState(GameEntityState::Default);
    entity->Dispose();
    // The second call must be silent: the log has one "disposed" for each of the two witnesses.
    entity->Dispose();
    EXPECT_EQ(log, "Undefined>Default Undefined>Default disposed disposed ");
    // Disposal puts the state back without telling the listeners, as the log above has no entry
    // for it.
    EXPECT_EQ(entity->CurrentState(), GameEntityState::Undefined);
    // The handle turns false on disposal even though a reference still keeps the object alive.
    EXPECT_FALSE(known);
    EXPECT_FALSE(witness->Owner());
}

TEST(GameEntityType, IsDeclaredOnce)
{
    const TestType type("test advisor");
    EXPECT_EQ(GameEntityType::Of("test advisor"), type);
    // A name can be declared once; looking it up with Of is the way to get the same type again.
    EXPECT_THROW(TestType("test advisor"), engine::Error);
    EXPECT_THROW(GameEntityType::Of("nobody"), engine::InvalidCast);
}

TEST(GameEntityComponent, PassesOnWhatReachesItsObject)
{
    GameEntityComponent component;
    engine::PointerEvent event;
    EXPECT_FALSE(component.MayDrop(event)); // no entity yet
    component.OnClicked(Cell::Empty);

    std::string log;
    const auto entity = engine::MakeRef<GameEntity>();
    component.SetGameEntity(entity.Get());
    entity->AddModule(engine::MakeRef<Witness>(log));
    entity->AddModule(engine::MakeRef<Witness>(log));
    component.OnPlayerEnterTrigger();
    // Both witnesses are told, not just the first module that fits.
    EXPECT_EQ(log, "enter enter ");
    // No module takes interactions yet, so the drop is refused.
    EXPECT_FALSE(component.OnDrop(event));
    entity->AddModule(engine::MakeRef<Clickable>());
    EXPECT_TRUE(component.OnDrop(event) && component.MayDrop(event));
}

TEST(BorderModule, FollowsTheCellsOfItsEntity)
{
    const auto entity = engine::MakeRef<GameEntity>();
    entity->Spatial = engine::MakeRef<SpatialModule>(*entity);
    entity->Spatial->Init(0, 0, CellSet(0, 0, 3, 3, 0, 1), 0);
    const auto border = engine::MakeRef<BorderModule>();
    entity->AddModule(border);
    // The border is one cell wide, which leaves 1 of the 3 by 3 cells inside.
    EXPECT_EQ(border->InnerCells(), CellSet(1, 1, 1, 1, 0, 1));
    border->GetChunk().translate(5, 5); // only a copy
    // Nine tiles cover the whole square, the inner cell included.
    EXPECT_EQ(border->GetChunk().tiles.size(), 9u);
    EXPECT_TRUE(border->GetChunk().getTile(0, 0));
    entity->Spatial->MoveTo(Cell::GetCell(2, 0, 0));
    EXPECT_EQ(border->InnerCells(), CellSet(3, 1, 1, 1, 0, 1));
}

}
