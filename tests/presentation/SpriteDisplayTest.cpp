/*
 * Checks which sprite of an atlas is chosen for a tree, depending on the component, the theme and
 * the direction. The drawn page number tells which one it was.
 */
#include "presentation/EntityView.h"
#include "presentation/LevelViewFixture.h"
#include "presentation/sprites/SpriteDisplayComponent.h"

namespace warren {
namespace {

struct SpriteDisplayTest : LevelViewFixture {
    static constexpr const char* Names[] = {"tree", "tree_n", "tree_snow"};

    // The name of the sprite that is shown for the tree; empty if there is none.
    template<class Display> std::string Shown(bool isThemable = false) {
        // Each call uses a new display, and its fields are set before OnShow, so that nothing
        // remains of an earlier choice.
        Display display;
        display.view = levelView.FindView(*Entity("t"));
        display.spriteAtlas = "tests/trees";
        display.isThemable = isThemable;
        display.OnShow();
        DrawList list;
        display.Draw(list);
        return list.Vertices().empty() ? "" : Names[list.Vertices().front().page];
    }
};

TEST_F(SpriteDisplayTest, TheSpriteNameDependsOnEntityThemeAndDirection) {
    SpriteAtlas atlas{"tests/trees", {}};
    uint16_t page = 0;
    for (const char* name : Names)
        atlas.sprites.push_back({name, {.page = page++}, {0, 0, 1, 1}});
    media.Sprites().Add(std::move(atlas));
    theme = Theme::Snow;
    Build({"Rt"}, {{'t', "tree"}});
    EXPECT_EQ(Shown<SpriteDisplayComponent>(), "tree");
    EXPECT_EQ(Shown<SpriteDisplayComponent>(true), "tree_snow");
    EXPECT_EQ(Shown<RotatableSpriteComponent>(), "tree_n");

    theme = Theme::Hell;
    Build({"Rt"}, {{'t', "tree"}});
    // A themable display doesn't fall back to the plain tree, although the atlas has one.
    EXPECT_EQ(Shown<SpriteDisplayComponent>(true), "") << "the atlas has no tree for this theme";
}

} // namespace
} // namespace warren
