#pragma once

#include "core/Collections.h"
#include "park/visitors/VisitorFactory.h"
#include "park/walking/MoveToJob.h"
#include "support/PathNetwork.h"

#include <glm/vec2.hpp>

namespace test {

// Paths on which agents without a picture walk. The test steps them.
struct Strollers : PathNetwork {
    Strollers() { core::CosmeticRandom().seed(1); }
    ~Strollers()
    {
        for (const auto& agent : Agents)
            agent->Dispose();
    }

    // Lays the edge of a square of so many tiles a side, clockwise from the cell 20, 20.
    std::vector<engine::Ref<park::NavRect>> AddRing(int side)
    {
        std::vector<engine::Ref<park::NavRect>> ring;
        glm::ivec2 at(20, 20);
        for (const glm::ivec2 way : {glm::ivec2(4, 0), {0, 4}, {-4, 0}, {0, -4}}) {
            for (int i = 1; i < side; ++i, at += way)
                ring.push_back(Add(at.x, at.y));
        }
        return ring;
    }

    // A walker does only what the test tells him; a visitor has his behaviours.
    world::GameEntity& AddWalker(int x, int y)
    {
        world::GameEntity& agent = AddAgent(x, y);
        agent.AddModule(engine::MakeRef<park::WalkerModule>(Paths));
        return agent;
    }
    world::GameEntity& AddVisitor(int x, int y)
    {
        world::GameEntity& agent = AddAgent(x, y);
        park::AddVisitorBehaviours(agent, Paths);
        return agent;
    }

    void Step(int steps = 1)
    {
        world::Entities entities;
        for (const auto& agent : Agents)
            entities.push_back(agent.Get());
        park::AgentGroup group(entities);
        for (int i = 0; i < steps; ++i)
            group.Step();
    }

    static park::AgentModule& AgentOf(const world::GameEntity& entity)
    {
        return *entity.GetModule<park::AgentModule>();
    }
    static park::WalkerModule& WalkerOf(const world::GameEntity& entity)
    {
        return *entity.GetModule<park::WalkerModule>();
    }
    static animation::AutoAnimationController& FigureOf(const world::GameEntity& entity)
    {
        return entity.GetModule<park::AnimationModule>()->AAC();
    }

    std::vector<engine::Ref<world::GameEntity>> Agents;

private:
    world::GameEntity& AddAgent(int x, int y)
    {
        world::GameEntity& agent = *Agents.emplace_back(MakeEntity(x, y));
        agent.AddModule(engine::MakeRef<park::AnimationModule>(_config));
        agent.AddModule(engine::MakeRef<park::VisitorMotionModule>());
        agent.AddModule(engine::MakeRef<park::AgentModule>(Bus));
        return agent;
    }

    engine::Ref<animation::AutoAnimationConfig> _config =
        engine::MakeRef<animation::AutoAnimationConfig>(animation::AutoAnimationConfig{.Actor = "visitor",
            .States = {{"default",
                           {{.Name = "sit_down", .TargetState = "sitting", .StopFrame = 20},
                               {.Name = "wave", .StopFrame = 50}}},
                {"sitting", {{.Name = "stand_up", .TargetState = "default", .StopFrame = 20}}}}});
};

}
