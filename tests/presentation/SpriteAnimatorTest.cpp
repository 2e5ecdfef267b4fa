/*
 * Plays small layered animations on a SpriteAnimator and reads the visible sprites back as text.
 * SetUp fills the sprite cache first and then the animation cache. The tests then start, jump and
 * update, partly with callbacks that change the animator during an update.
 */
#include "presentation/sprites/SpriteAnimator.h"

#include "presentation/sprites/SpriteAnimationCache.h"

#include <gtest/gtest.h>

namespace warren {

// The members depend on those before them: the animation cache uses the sprites, and the animator
// uses the animation cache.
struct SpriteAnimatorTest : testing::Test {
    SpriteCache sprites;
    SpriteAnimationCache cache{sprites};
    SpriteAnimator animator{cache, "pond"};

    void SetUp() override {
        SpriteAtlas sheet{"sheet", {}};
        for (const char* name : {"a", "b", "c", "d", "bank"})
            sheet.sprites.push_back({name, {}, {}});
        sprites.Add(std::move(sheet));

        SpriteAnimation waves;
        waves.name = "waves";
        // The layers differ in length on purpose: two frames for the bank and four for the waves.
        // A hyphen stands for a frame without a picture.
        waves.frameSpriteNamesByLayerIndex = {{0, {"bank", "-"}}, {1, {"a", "b", "c", "d"}}};
        waves.offsetBySpriteName = {{"a", {100, -50}}};
        waves.offsetBySpriteNameBySkinName = {{"snow", {}}};
        waves.timePerFrame = 0.1f;
        SpriteAnimation torn = waves;
        torn.name = "torn";
        // No sheet contains the sprite "lost", so the lower layer of this animation can't be
        // shown.
        torn.frameSpriteNamesByLayerIndex = {{0, {"lost"}}, {1, {"b"}}};
        cache.LoadAnimations({"pond", {{3}, {5}}, {waves, torn}, {{"default", {"sheet"}}, {"snow", {"sheet"}}}},
                             "default");
    }

    // The names of the visible sprites, one for each layer, such as "bank a".
    std::string Shown() const {
        std::string names;
        for (const SpriteAnimator::Layer& layer : animator.layers)
            names += (names.empty() ? "" : " ") + (layer.sprite ? layer.sprite->name : "-");
        return names;
    }
};

TEST_F(SpriteAnimatorTest, NeverSkipsAFrame) {
    ASSERT_TRUE(animator.SetAnimation("waves", true));
    std::string shown;
    for (int i = 0; i < 6; ++i) {
        // An update of 0.25 s would cover two frames of 0.1 s, yet the picture moves on by one at
        // most. After d the loop begins again with a.
        animator.Update(0.25f);
        shown += Shown() + ", ";
    }
    EXPECT_EQ(shown, "bank a, - b, - c, - d, bank a, - b, ") << "a shorter layer keeps its last picture";
}

TEST_F(SpriteAnimatorTest, JumpsToATime) {
    // 0.35 s at 0.1 s per frame lies in the fourth frame, which is d.
    animator.SetAnimation("waves", true, 0.35f);
    EXPECT_EQ(Shown(), "bank d") << "a shorter layer begins with its first picture";
    // A time beyond the end stays on the last frame even in a loop. Wrapped around the length of
    // 0.4 s, 7 s would not lead to d.
    animator.SetAnimationTime(7);
    EXPECT_EQ(Shown(), "bank d");
    animator.SetAnimationTime(0);
    EXPECT_EQ(Shown(), "bank a");
    // The offset is scaled from the stored values: 100 becomes 0.5 and -50 becomes -0.25.
    EXPECT_EQ(animator.layers[1].offset, Vector2(0.5f, -0.25f));
}

TEST_F(SpriteAnimatorTest, MayBeginAnotherAnimationAtTheEnd) {
    // The callback replaces the state in the middle of Update, which has to go on with the new
    // one. Otherwise the loop flag or the picture would still be those of the finished animation.
    animator.SetAnimation("waves", false, 0.35f, [this] { animator.SetAnimation("waves", true, 0.1f); });
    animator.Update(0.1f);
    animator.Update(0.1f);
    EXPECT_TRUE(animator.state->loop);
    EXPECT_EQ(Shown(), "- b");
    EXPECT_FLOAT_EQ(animator.state->lastFrameTime, 0.2f);
}

TEST_F(SpriteAnimatorTest, MayBeStoppedAtTheEnd) {
    // Here no state is left when the callback returns, so Update must not touch it again. The last
    // picture remains.
    animator.SetAnimation("waves", false, 0.35f, [this] { animator.state.reset(); });
    animator.Update(0.1f);
    animator.Update(0.1f);
    EXPECT_FALSE(animator.state);
    EXPECT_EQ(Shown(), "bank d");
}

TEST_F(SpriteAnimatorTest, ShowsTheOtherLayersIfASpriteIsMissing) {
    animator.SetAnimation("waves", true);
    animator.SetAnimation("torn", true);
    // The bank of the previous animation must disappear as well, or the layers would show a
    // mixture of both.
    EXPECT_EQ(Shown(), "- b");
}

TEST_F(SpriteAnimatorTest, KeepsPlayingIfTheNextAnimationIsUnknown) {
    animator.SetAnimation("waves", true);
    EXPECT_FALSE(animator.SetAnimation("storm", true));
    EXPECT_EQ(animator.state->animation->name, "waves");
    EXPECT_EQ(cache.GetAnimation("pond", "waves", "snow"), nullptr) << "this skin hasn't been loaded";
}

} // namespace warren
