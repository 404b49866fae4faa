#include "park_view/entities/VisualState.h"
#include "support/Program.h"
#include "world/GameEntity.h"

#include <gtest/gtest.h>

#include <set>

namespace park_view {
namespace {

struct Flags final : world::Module, IVisualStateProvider {
    bool HasVisualState(const std::string& state) const override { return Given.contains(state); }

    std::set<std::string> Given;
};

TEST(VisualState, PartsFollowTheFlagsUntilTheModelIsGone)
{
    test::Program program;
    engine::Object& model = program.Add(R"(
Model + VisualGameEntityBinding
    + VisualStateComponentGameObject VisualStateObject=Glow RequiredStateFlags=[selected] ForbiddenStateFlags=[attached]
    Glow
)");
    const auto entity = engine::MakeRef<world::GameEntity>();
    const auto flags = engine::MakeRef<Flags>();
    entity->AddModule(flags);
    model.Get<VisualGameEntityBinding>()->SetEntity(entity.Get());
    EXPECT_THROW(model.Get<VisualGameEntityBinding>()->SetEntity(entity.Get()), engine::Error);

    const auto glowsWith = [&](std::set<std::string> given) {
        flags->Given = std::move(given);
        flags->OnStateChanged();
        return model.FindChild("Glow")->IsActive();
    };
    EXPECT_FALSE(glowsWith({}));
    EXPECT_TRUE(glowsWith({"selected"}));
    EXPECT_FALSE(glowsWith({"selected", "attached"}));

    model.Destroy();
    program.Frames(1);
    EXPECT_TRUE(flags->OnStateChanged.IsEmpty());
}

}
}
