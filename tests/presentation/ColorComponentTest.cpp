/*
 * Checks how the state of an entity colours its view: burning darkens it, freezing makes it
 * bluish, and a tint or fade set from outside lasts until the entity leaves the level. The tests
 * change the simulation or the colour component, run frames, and then read the colour from the
 * view. Messages of an entity fade through the same component, but separately from the view.
 */
#include "presentation/ColorComponent.h"

#include "presentation/EntityView.h"
#include "presentation/LevelViewFixture.h"
#include "presentation/messages/LevelMessages.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"

namespace warren {
namespace {

using ColorComponentTest = LevelViewFixture;

TEST_F(ColorComponentTest, BurntEntitiesAreDarkAndFrozenOnesBlue) {
    Build({"R....c"}, {{'c', "crate_wood"}});
    RunFrames(20);
    LevelEntity* crate = game.Environment().EntityWithName("crate_wood");
    const EntityView* view = levelView.FindView(*crate);
    EXPECT_EQ(view->color.r, 1);
    // The crate serves as its own cause, so no second burning entity is needed.
    crate->burnableComponent->QueueAffectByEntity(*crate);
    RunFrames(10);
    EXPECT_LT(view->color.r, 0.9f);
    // Equal red and blue show that the crate only becomes darker and gets no tint.
    EXPECT_EQ(view->color.r, view->color.b);

    LevelEntity* rabbit = game.Environment().localPlayer;
    rabbit->freezableComponent->AffectByEntity(*rabbit);
    RunFrames(10);
    EXPECT_LT(levelView.FindView(*rabbit)->color.r, levelView.FindView(*rabbit)->color.b);
}

TEST_F(ColorComponentTest, TintAndAlphaLastUntilTheEntityLeaves) {
    levelView.Owner().AddComponent<LevelMessages>();
    Build({"R.."});
    RunFrames(5);
    const LevelEntity& rabbit = *game.Environment().localPlayer;
    auto* messages = levelView.GetComponent<LevelMessages>();
    const MessageDisplay& message = *messages->DisplayPermanentMessage(rabbit, "Warren", false, {}, false);
    RunFrames(10);
    EntityView& view = *levelView.FindView(rabbit);
    auto& color = *view.Owner().GetComponent<ColorComponent>();

    ColorableExtensions::SetColor(levelView, rabbit, {0.5f, 1, 1, 1});
    // At 0.032 seconds per frame the easing takes 10 frames. After 5 of them the view is halfway
    // from 1 to 0.5, which is 0.75, and the message halfway from 1 to 0.
    color.EaseTo(0.5f, 0.32f, EaseFunction::Linear);
    color.EaseMessageDisplayAlphaTo(0, 0.32f, EaseFunction::Linear);
    RunFrames(5);
    EXPECT_NEAR(view.color.a, 0.75f, 0.01f);
    EXPECT_NEAR(message.Alpha(), 0.5f, 0.01f);
    RunFrames(10);
    // The tint must survive the easing, which changes only the alpha.
    EXPECT_EQ(view.color, (Color{0.5f, 1, 1, 0.5f}));
    EXPECT_EQ(message.Alpha(), 0);

    game.Manager().ResetEnvironment({});
    // The view needs a frame to follow the reset, after which neither tint nor fade may be left.
    RunFrames(1);
    EXPECT_EQ(levelView.FindView(*game.Environment().localPlayer)->color, White);
}

} // namespace
} // namespace warren
