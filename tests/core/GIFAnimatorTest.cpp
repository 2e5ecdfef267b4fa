/*
 * Plays short sprite sequences and checks which sprite is visible after each frame. A sequence
 * needs two parts under the same name: an atlas in the sprite cache and a JSON file with the time
 * per frame, which the fixture writes to a temporary folder that stands in for the resources.
 * Loading joins the two, and playing then advances with each update.
 */
#include "core/GIFAnimator.h"

#include "engine/Files.h"
#include "engine/Resources.h"
#include "engine/TemporaryFolder.h"
#include "engine/graphics/SpriteCache.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

struct GIFAnimatorTest : testing::Test {
    TemporaryFolder folder;
    SpriteCache sprites;
    GIFAnimator animator{sprites};

    GIFAnimatorTest() {
        Resources::Override(folder.Path());
        AddPictures("wave", {"1", "2", "3"});
        Write("wave", R"({"timePerFrame": 0.1})");
    }
    // The override is global, so it has to be removed before the folder disappears and other tests
    // run.
    ~GIFAnimatorTest() override { Resources::Override({}); }

    void AddPictures(const std::string& name, const std::vector<std::string>& pictures) {
        SpriteAtlas atlas{"Sprites/GIFSpriteSheets/" + name, {}};
        for (const std::string& picture : pictures)
            atlas.sprites.push_back({picture, {}, {}});
        sprites.Add(std::move(atlas));
    }
    void Write(const std::string& name, const std::string& json) {
        ASSERT_FALSE(Files::Write(folder.Path() / ("Sprites/GIFSpriteSheets/" + name + ".gif.json"), json));
    }

    // Updates before it reads the sprite, so the first letter is the sprite after one frame, not
    // the one at the start.
    std::string ShownInFrames(int count, float seconds) {
        std::string shown;
        while (count-- > 0) {
            animator.Update(seconds);
            shown += animator.CurrentSprite()->name;
        }
        return shown;
    }
};

TEST_F(GIFAnimatorTest, StopsAtTheLastSpriteOrLoops) {
    int ends = 0;
    ASSERT_TRUE(animator.LoadGIF("wave"));
    animator.Play(false, [&ends] { ++ends; });
    // At 0.1 seconds per sprite, each fills two frames of 0.05 seconds. The last one then stays,
    // and the callback is not repeated.
    EXPECT_EQ(ShownInFrames(9, 0.05f), "112233333");
    EXPECT_EQ(ends, 1);
    animator.Play(true);
    EXPECT_EQ(ShownInFrames(6, 0.5f), "123123") << "a long frame must not skip a sprite";
    // A time past the end shows the last sprite even while looping. Wrapping 7 around the 0.3
    // seconds would leave 0.1 and not reach "3".
    animator.SetAnimationTime(7);
    EXPECT_EQ(animator.CurrentSprite()->name, "3");
    animator.SetAnimationTime(0.15f);
    EXPECT_EQ(animator.CurrentSprite()->name, "2");
}

TEST_F(GIFAnimatorTest, BoundsContainAllSprites) {
    sprites.Add({"Sprites/GIFSpriteSheets/hop", {{"1", {}, {-1, 0, 1, 1}}, {"2", {}, {0, 1, 2, 1}}}});
    Write("hop", R"({"timePerFrame": 0.1})");
    ASSERT_TRUE(animator.LoadGIF("hop"));
    // The first sprite spans x from -1 to 0 and y from 0 to 1, the second x from 0 to 2 and y from
    // 1 to 2, so together they are 3 wide and 2 high.
    EXPECT_EQ(animator.Bounds(), (Rect{-1, 0, 3, 2}));
}

TEST_F(GIFAnimatorTest, AFailedLoadKeepsTheCurrentSequence) {
    ASSERT_TRUE(animator.LoadGIF("wave"));
    animator.Play(true);
    AddPictures("timeless", {"x"});
    AddPictures("damaged", {"x"});
    Write("damaged", R"({"timePerFrame": "soon"})");
    // These lack both parts, lack the JSON file, and have a time that is not a number.
    for (const char* name : {"missing", "timeless", "damaged"})
        EXPECT_FALSE(animator.LoadGIF(name)) << name;
    EXPECT_EQ(animator.CurrentSprite()->name, "1");
}

} // namespace
} // namespace warren
