/*
 * Sets up just enough services to run matches in a plain loop, and offers loops that play them.
 * The constructor reads the templates and the manifest and registers the services; NewGame then
 * hands out one match at a time and clears the one before. PlayUntilPlanning is the basic loop:
 * PlayToEnd and PlayAgain alternate it with EndOwnTurn until the whistle or the end of the saved
 * turns.
 */
#include "match/EmptyStadium.h"

#include "animation/AnimationRepository.h"
#include "core/GameConstants.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "match/SavedMatch.h"
#include "model/match_flow/VOGame.h"
#include "model/match_flow/VOGameTemplate.h"
#include "park/InstanceManager.h"
#include "park/ParkManager.h"
#include "park/entities/FactoryManager.h"
#include "park/paths/PathManager.h"

namespace match {
namespace {

// A match that does not come to a plan within so many steps hangs.
constexpr int kMostSteps = 20'000;

// One instance stands for both the main and the current one, so nothing here ever switches.
class Grounds final : public park::IInstanceManager {
public:
    explicit Grounds(core::Service<core::IMessageBus> bus)
        : _instance{park::InstanceType::Main, std::make_unique<park::PathManager>(*bus),
            world::MakeEntityManager(bus)}
    {
    }

    park::Instance& Main() override { return _instance; }
    park::Instance& Current() override { return _instance; }
    bool Switching() const override { return false; }

private:
    park::Instance _instance;
};

std::unique_ptr<park::IInstanceManager> MakeGrounds(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<Grounds>(bus);
}

class Constants final : public core::IGameConstants {
public:
    float GetNumber(std::string_view name) const override { return Templates->Constant(name); }

    // GetNumber follows this pointer without a test, so it must be set before the first constant
    // is read.
    const model::Templates* Templates = nullptr;
};

std::unique_ptr<Constants> MakeConstants() { return std::make_unique<Constants>(); }

template <class T>
void ReadTemplates(const std::string& name, T& set)
{
    // The data folder lies beside the content folder, not in it.
    const auto file = engine::content::Folder().parent_path() / "data" / "templates" / (name + ".json");
    engine::ReadJson(engine::ReadFile(file).value(), set);
}

}

EmptyStadium::EmptyStadium()
{
    ReadTemplates("util.getGameConstantsTable", _templates.Constants);
    ReadTemplates("game.getGameTemplates", _templates.Games);

    core::ServiceLocator::SetInstance(_services);
    _services.RegisterSingleton(core::MakeMessageBus);
    _services.RegisterSingleton(animation::MakeAnimationRepository);
    _services.RegisterSingleton(park::MakeFactoryManager);
    _services.RegisterSingleton(MakeGrounds);
    // Built under its concrete type first, because Templates cannot be reached through
    // IGameConstants. It is registered for others once the pointer is set.
    const core::Service<Constants> constants = _services.BuildInstance(MakeConstants);
    constants->Templates = &_templates;
    _services.RegisterInstance<core::IGameConstants>(*constants);

    const resources::IGraphSerializer manifest = resources::MakeXmlGraphSerializerFactory()->CreateSerializer(
        "manifest", engine::content::Read("manifest_all.xml").value());
    _services.GetService<animation::AnimationRepository>()->Load(manifest.GetChildNode("animations"));
    _services.GetService<park::IFactoryManager>()->Load(manifest.GetChildNode("gameobjects"));
}

EmptyStadium::~EmptyStadium() { CleanUp(); }

engine::Ref<Game> EmptyStadium::NewGame(
    const engine::Ref<match_flow::VOGame>& record, const core::MongoId& userId)
{
    // The old match goes before the new one is built, so that their pieces are never in the world
    // together.
    CleanUp();
    return _game = engine::MakeRef<Game>(
               _services, record, core::FindById(_templates.Games, record->GameTemplateId), userId);
}

void EmptyStadium::CleanUp()
{
    // The exchange empties _game first, so a later call finds no match to clean. The local Ref is
    // let go at the end of this statement, before the runtime steps.
    if (const auto game = std::exchange(_game, nullptr))
        game->CleanUp();
    _runtime.Step(); // Entities stay in memory until the next frame.
}

int PlayUntilPlanning(Game& game)
{
    game.Start();
    int steps = 0;
    // The limit is tested before each update: 20,000 updates may run, and the next one throws
    // instead. A match that already waits for plans gives 0.
    for (; !game.TurnActive() && !game.IsEnded(); ++steps) {
        if (steps == kMostSteps)
            throw engine::Error("the match hangs in turn " + std::to_string(game.CurrentTurn()));
        game.Update();
    }
    return steps;
}

int PlayToEnd(Game& game, const std::function<void()>& afterTurn)
{
    int steps = PlayUntilPlanning(game);
    while (!game.IsEnded()) {
        game.EndOwnTurn();
        steps += PlayUntilPlanning(game);
        // This is also called after the turn that ends the match.
        if (afterTurn)
            afterTurn();
    }
    return steps;
}

void PlayAgain(Game& game, const std::vector<TurnRecord>& turns, const std::function<void()>& afterTurn)
{
    const auto planBy = [&](const engine::Ref<IGameKI>& planner) {
        game.SetPlanner(Side::User, planner);
        game.SetPlanner(Side::Opponent, planner);
    };
    // One planner replays both sides, since each saved turn holds the actions of both.
    planBy(MakeRecordedSide(turns));
    PlayUntilPlanning(game);
    for (size_t i = 0; i < turns.size(); ++i) {
        game.EndOwnTurn();
        PlayUntilPlanning(game);
        // A turn that was never closed leaves the history too short, which counts as a difference.
        // The comparison covers the actions, the draws, the steps and the hash.
        if (game.History().size() <= i || game.History()[i] != turns[i])
            throw engine::Error("turn " + std::to_string(i + 1) + " ends otherwise than it was saved");
        if (afterTurn)
            afterTurn();
    }
    // Reached only if all turns agreed; after a throw the match keeps the recorded planner.
    planBy(nullptr);
}

}
