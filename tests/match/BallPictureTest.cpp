#include "match/pieces/BallAnimationModule.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match_flow/MatchByHand.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/marks/GroundShapes.h"
#include "world/GameEntity.h"

#include <gtest/gtest.h>

namespace match {
namespace {

class BallPicture : public testing::Test, public test::MatchByHand {
protected:
    BallPicture()
    {
        Start();
        GiveBall(Own(4), {48, 40});
    }

    float DistanceTo(const glm::vec3& point) const
    {
        const glm::vec3 shown = park_view::ModelOf(*Match->GetBall()->Owner())->Transform().Position();
        return glm::distance(park_view::OnGround(shown), park_view::OnGround(point));
    }
};

TEST_F(BallPicture, RollsWithoutTheBallAndComesBackWhenThatMoves)
{
    const FixedVector2 place = Match->GetBall()->Position();
    Match->GetBall()->Owner()->GetModule<BallAnimationModule>()->AnimateTo({48, 0, 50});
    Frames(10, 0.1);
    EXPECT_NEAR(DistanceTo({48, 0, 50}), 3, 1);
    Frames(12, 0.1);
    Picture("rolled");
    EXPECT_LT(DistanceTo({48, 0, 50}), 0.01);
    EXPECT_EQ(Match->GetBall()->Position(), place);

    GiveBall(Own(4), {48, 36});
    EXPECT_LT(DistanceTo(ToWorld(Match->GetBall()->Position())), 0.01);
}

TEST_F(BallPicture, LiesAtTheFootDuringAKick)
{
    DragBall(Own(4), {48, 46});
    Hand.Up();
    Hand.Click(Control("GoArea/Go"));
    for (int frame = 0; frame < 50 && !Match->GetBall()->PictureJoint; ++frame)
        Frames(1);
    ASSERT_TRUE(Match->GetBall()->PictureJoint);
    Picture("at_the_foot");
    EXPECT_LT(DistanceTo(Match->GetBall()->PictureJoint->Transform().Position()), 0.8);
    Frames(10);
    EXPECT_FALSE(Match->GetBall()->PictureJoint);
}

}
}
