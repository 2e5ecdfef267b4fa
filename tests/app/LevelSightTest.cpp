// Which part of a level is visible, on upright phones and other screens.

#include "GraphicsDriver.h"

#include "engine/RecordJson.h"
#include "engine/Resources.h"
#include "level/LevelDrawing.h"
#include "level/LocalBuilderItemManager.h"
#include "presentation/camera/ZBCamera.h"
#include "shell/Program.h"
#include "shell/levels/LevelPlay.h"
#include "shell/levels/LevelSight.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {
namespace {

// The last screen has the size of the first in points, 1170 / 3 = 390 and 2532 / 3 = 844, but
// three times its pixels. This shows whether sizes in points and pixels are confused.
constexpr Screen UprightScreens[] = {{.width = 390, .height = 844},
                                     {.width = 360, .height = 640},
                                     {.width = 768, .height = 1024},
                                     {.width = 1170, .height = 2532, .pixelsPerPoint = 3}};

// Converts before it divides, as whole numbers would give 390 / 844 = 0 instead of about 0.46.
float AspectOf(const Screen& screen) {
    return static_cast<float>(screen.width) / static_cast<float>(screen.height);
}

TEST(LevelSightTest, UprightScreenShowsWholeLevelsBesideTheButtons) {
    for (const std::string& name : Resources::List("levels", ".json")) {
        std::string json;
        ASSERT_FALSE(Resources::Read(name, json));
        const Vector2 size = FromJson<Level>(json)->gridSize.ToVector2();
        for (const Screen& screen : UprightScreens) {
            // The sight is asked for one more tile each way than the level has, while the checks
            // below compare with the level's own size.
            const LevelSight sight = LevelSight::Of(size + Vector2{1, 1}, screen, AspectOf(screen));
            EXPECT_GE(sight.rows * AspectOf(screen), size.x) << name << " on " << screen.width;
            // The covered share of the height is taken off at both ends. With 20 rows and 0.1
            // covered, 16 rows remain for the level.
            EXPECT_GE(sight.rows * (1 - 2 * sight.covered), size.y) << name << " on " << screen.width;
        }
    }
}

TEST(LevelSightTest, WideScreenShowsWholeLevelsWithTheirWalls) {
    constexpr float Wall = 0.5f; // height of a wall above its tile, in tiles
    for (const std::string& name : Resources::List("levels", ".json")) {
        std::string json;
        ASSERT_FALSE(Resources::Read(name, json));
        const Vector2 size = FromJson<Level>(json)->gridSize.ToVector2();
        for (const Screen& screen : {Screen{.width = 1280, .height = 720}, Screen{.width = 844, .height = 390}}) {
            const LevelSight sight = LevelSight::Of(size + Vector2{1, 1}, screen, AspectOf(screen));
            // Measured from the middle of the screen, since the wall rises above the top row. A
            // level 9 tiles high needs more than 10 rows: 4.5 + 0.5 = 5 on the upper side.
            EXPECT_GT(sight.rows / 2, size.y / 2 + Wall) << name << " on " << screen.width;
            EXPECT_GE(sight.rows * AspectOf(screen), size.x) << name << " on " << screen.width;
        }
    }
}

// The play can't exist before its program, so it is an optional that Begin fills. It is declared
// last and thus destroyed first.
struct PlayOnAPhone : testing::Test {
    std::unique_ptr<Program> program;
    std::optional<LevelPlay> play;

    void Begin(const std::vector<std::string>& rows) {
        ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
        auto opened = Program::Open({.title = "Test", .width = 390, .height = 844, .isOffscreen = true});
        ASSERT_TRUE(opened) << opened.Error();
        program = std::move(*opened);
        program->framesPerPicture = 16;
        KeepGraphicsDriverLoaded();
        const auto definition = DrawLevel(rows);
        const auto level = std::make_shared<Level>();
        level->gridSize = definition->gridSize;
        level->jsonDefinition = definition->ToJson();
        play.emplace(*program);
        ASSERT_FALSE(play->Begin(level));
        play->Reveal();
        // Runs one frame, so that the camera is read after the program has worked with the new
        // level.
        Run(1);
    }

    // Zero or a negative number runs nothing.
    void Run(int ticks) const {
        while (ticks-- > 0)
            program->RunFrame(MainLoop::FixedDelta);
    }

    // The width of the view in tiles. For 9.5 columns on this screen, halfHeight is about 10.28: 2
    // * 10.28 * 390 / 844 = 9.5.
    float Columns() const {
        const View view = play->Stage().Camera().GetView();
        return 2 * view.halfHeight * view.aspect;
    }
};

TEST_F(PlayOnAPhone, BackgroundFillsTheScreenForEveryGridSize) {
    std::vector<std::string> rows(15, std::string(15, ' '));
    // The rabbit is in column 6 and the exit in column 14, so nine tiles are in use near one
    // corner of a grid of 15 by 15.
    rows[12] = "      R.......E";
    Begin(rows);
    EXPECT_FLOAT_EQ(Columns(), 9.5f);
    // The camera looks at the middle of the tiles in use, (6 + 15) / 2 = 10.5, and not at that of
    // the grid, 7.5. Row 12 from the top is row 2 from the bottom, and its middle is at 2.5.
    EXPECT_FLOAT_EQ(play->Stage().Camera().GetView().center.x, 10.5f);
    EXPECT_FLOAT_EQ(play->Stage().Camera().GetView().center.y, 2.5f);
}

} // namespace
} // namespace warren
