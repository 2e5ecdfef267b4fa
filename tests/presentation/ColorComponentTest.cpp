#include "presentation/ColorComponent.h"

#include "entities/LevelEntity.h"
#include "entities/destruction/BurnableComponent.h"
#include "entities/destruction/FreezableComponent.h"
#include "presentation/EntityView.h"
#include "presentation/LevelViewFixture.h"

namespace warren {
namespace {

using ColorComponentTest = LevelViewFixture;

TEST_F(ColorComponentTest, FireCharsAndIceIsBlue) {
    Build({"R....c"}, {{'c', "crate_wood"}});
    RunFrames(20);
    LevelEntity* crate = game.Environment().EntityWithName("crate_wood");
    const EntityView* view = levelView.FindView(*crate);
    EXPECT_EQ(view->color.r, 1);
    crate->burnableComponent->QueueAffectByEntity(*crate);
    RunFrames(10);
    EXPECT_LT(view->color.r, 0.9f);
    EXPECT_EQ(view->color.r, view->color.b);

    LevelEntity* rabbit = game.Environment().localPlayer;
    rabbit->freezableComponent->AffectByEntity(*rabbit);
    RunFrames(10);
    EXPECT_LT(levelView.FindView(*rabbit)->color.r, levelView.FindView(*rabbit)->color.b);
}

} // namespace
} // namespace warren
