#include "club/look/AvatarView.h"

#include "model/club/VOAvatar.h"
#include "model/club/VOPlayer.h"
#include "support/Game.h"

namespace club {
namespace {

TEST(AvatarView, AnotherFigureFacesThePlayerUnlessItKeepsTheTurn)
{
    test::LocalGame game;
    AvatarView& view = *game.Add("Screen + Canvas\n    Figure < styles/Figure").GetBelow<AvatarView>();
    game.Frames(1);
    const auto& players = game.Club().User->Players;
    const engine::Ref<VOAvatar> first = players.at(0)->Avatar, second = players.at(1)->Avatar;
    view.Show(first);
    const auto turn = [&] {
        view.RotateLeftDown();
        game.Frames(10, 0.1);
        view.RotateLeftUp();
    };
    const auto angle = [&] {
        game.Frames(1, 0);
        return game.Runtime.FindObject("FigureStage")->FindChild("Model")->Transform().LocalAngles().y;
    };
    const float ahead = angle();
    turn();
    const float turned = angle();
    EXPECT_GT(std::abs(turned - ahead), 20);
    view.Show(first);
    EXPECT_FLOAT_EQ(angle(), turned);
    view.Show(second);
    EXPECT_FLOAT_EQ(angle(), ahead);
    turn();
    view.KeepRotation = true;
    view.Show(first);
    EXPECT_FLOAT_EQ(angle(), turned);
}

}
}
