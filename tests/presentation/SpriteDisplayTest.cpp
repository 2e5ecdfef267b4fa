#include "presentation/EntityView.h"
#include "presentation/LevelViewFixture.h"
#include "presentation/sprites/SpriteDisplayComponent.h"

namespace warren {
namespace {

struct SpriteDisplayTest : LevelViewFixture {
    static constexpr const char* Names[] = {"tree", "tree_n", "tree_snow", "tree_snow_n"};

    // The picture that is shown for the tree; empty when there is none.
    std::string Shown(bool isThemable, bool isRotatable) {
        EntityView& view = *levelView.FindView(*Entity("t"));
        SpriteDisplayComponent display;
        display.view = &view;
        display.spriteAtlas = "tests/trees";
        display.isThemable = isThemable;
        display.isRotatable = isRotatable;
        display.OnShow();
        DrawList list;
        display.Draw(list);
        return list.Vertices().empty() ? "" : Names[list.Vertices().front().page];
    }
};

TEST_F(SpriteDisplayTest, ThePictureIsNamedAfterTheEntityItsThemeAndItsDirection) {
    SpriteAtlas atlas{"tests/trees", {}};
    uint16_t page = 0;
    for (const char* name : Names)
        atlas.sprites.push_back({name, {.page = page++}, {0, 0, 1, 1}});
    media.Sprites().Add(std::move(atlas));
    theme = Theme::Snow;
    Build({"Rt"}, {{'t', "tree"}});
    EXPECT_EQ(Shown(false, false), "tree");
    EXPECT_EQ(Shown(true, false), "tree_snow");
    EXPECT_EQ(Shown(false, true), "tree_n");
    EXPECT_EQ(Shown(true, true), "tree_snow_n");

    theme = Theme::Hell;
    Build({"Rt"}, {{'t', "tree"}});
    EXPECT_EQ(Shown(true, false), "") << "there is none for hell";
}

} // namespace
} // namespace warren
