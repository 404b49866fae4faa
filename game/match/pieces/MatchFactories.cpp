#include "match/pieces/MatchFactories.h"

#include "club/AvatarModule.h"
#include "match/pieces/BallAnimationModule.h"
#include "match/pieces/KitColours.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "park/agents/ColorSchemeModule.h"

namespace match {
namespace {

using park::ColorPart;

template <class M, class... Arguments>
M& AddModule(world::GameEntity& entity, Arguments&&... arguments)
{
    const auto module = engine::MakeRef<M>(std::forward<Arguments>(arguments)...);
    entity.AddModule(module);
    return *module;
}

void Paint(park::ColorSchemeModule& scheme, ColorPart part, const engine::Ref<club::VOColour>& colour)
{
    const auto share = [](int channel) { return static_cast<float>(channel) / 255; };
    if (colour)
        scheme.SetColor(part, {share(colour->R), share(colour->G), share(colour->B), 1});
}

engine::Ref<club::VOAvatar> KitOf(const VOPlayerData& data)
{
    // Two new clubs have the same colours. Each player sees his own side in them.
    auto kit = data.Game->UserTeam().Data->TeamAvatar;
    auto other = ChangeKit(data.Game->OpponentTeam().Data->TeamAvatar, kit);
    if (data.Team->IsHomeTeam != data.Game->UserTeam().IsHomeTeam)
        std::swap(kit, other);
    const bool isKeeper = data.Player->PlayerType == club::PlayerType::Goalkeeper;
    return isKeeper ? KeeperKit(kit, other) : kit;
}

void PaintFootballer(park::ColorSchemeModule& scheme, const VOPlayerData& data)
{
    const auto paint = [&](const engine::Ref<club::VOAvatarEquipment>& part, ColorPart first,
                           ColorPart second) {
        if (part) {
            Paint(scheme, second, part->SecondaryColour);
            Paint(scheme, first, part->PrimaryColour);
        }
    };
    scheme.SetColor(ColorPart::Misc, {1, 1, 1, 1});
    if (const auto& look = data.Player->Avatar; look && look->Skin && look->Skin->PrimaryColour) {
        paint(look->Skin, ColorPart::Skin, ColorPart::Skin);
        paint(look->Hair, ColorPart::Hair, ColorPart::Hair);
    }
    if (const engine::Ref<club::VOAvatar> kit = KitOf(data)) {
        paint(kit->Shirt, ColorPart::Shirt, ColorPart::Shirt2);
        paint(kit->Trousers, ColorPart::Trousers, ColorPart::Trousers2);
        paint(kit->Socks, ColorPart::Socks, ColorPart::Socks2);
    }
}

}

void PlayerFactory::AddModules(world::GameEntity& entity, const VOPlayerData& data)
{
    auto& position = AddModule<FixedPointPositionModule>(entity);
    auto& player = AddModule<BasePlayerDataProvider>(entity, data, &position);
    if (player.IsGoalkeeper())
        AddModule<GoalkeeperBehaviourModule>(entity, &position, player);
    else
        AddModule<PlayerBehaviourModule>(entity, &position, player);
    park::AddAgentModules(entity, _messageBus);
    if (!data.IsGhost)
        PaintFootballer(AddModule<park::ColorSchemeModule>(entity), data);
    AddModule<club::AvatarModule>(entity, data.Player->Avatar, KitOf(data));
    entity.SetCurrentState(world::GameEntityState::Default);
}

void BallFactory::AddModules(world::GameEntity& entity, const VOBallData& data)
{
    auto& position = AddModule<FixedPointPositionModule>(entity);
    AddModule<BallBehaviourModule>(entity, &position, data);
    AddModule<BallAnimationModule>(entity);
    entity.SetCurrentState(world::GameEntityState::Default);
}

void GoalFactory::AddModules(world::GameEntity& entity, const VOGoalData& data)
{
    auto& position = AddModule<FixedPointPositionModule>(entity);
    AddModule<GoalBehaviourModule>(entity, &position, data);
    entity.SetCurrentState(world::GameEntityState::Default);
}

}
