/*
 * Checks that ReadLevelFile takes both a drawing made of rows of characters and the stored JSON of
 * a level, and that a refusal names the file and the problem. Both tests write their text to
 * level.json in a temporary folder and read it back.
 */
#include "TestLevel.h"
#include "engine/TemporaryFolder.h"
#include "level/LevelDrawing.h"

namespace warren {
namespace {

struct LevelFile : LevelTest {
    const TemporaryFolder folder;

    Result<Level> Read(const std::string& json) {
        const auto file = folder.Path() / "level.json";
        EXPECT_FALSE(Files::Write(file, json));
        return ReadLevelFile(file);
    }
};

TEST_F(LevelFile, ContainsALevelOrADrawing) {
    const Result<Level> drawn = Read(R"({"id": "a", "name": "A", "theme": 2, "rows": ["R.E"]})");
    ASSERT_TRUE(drawn) << drawn.Error();
    EXPECT_EQ(drawn->name, "A");
    EXPECT_EQ(drawn->theme, Theme::Hell);
    // The drawn level goes in again as its own stored JSON, and its definition must come back
    // unchanged.
    const Result<Level> stored = Read(ToJson(*drawn));
    ASSERT_TRUE(stored) << stored.Error();
    EXPECT_EQ(stored->jsonDefinition, drawn->jsonDefinition);
}

TEST_F(LevelFile, DescribesItsFaults) {
    // Pairs a file with a part of its error message. In the third, "." has one character where
    // "R.E" has three.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"id": "a"})", "rows"},
        {R"({"rows": []})", "rows"},
        {R"({"rows": ["R.E", "."]})", "as long as the first"},
        {R"({"rows": ["RxE"]})", "nothing says what this is: x"},
        {R"({"rows": ["RxE"], "legend": {"x": "trampolin"}})", "no object is named trampolin"},
    };
    for (const auto& [json, problem] : cases) {
        const Result<Level> level = Read(json);
        ASSERT_FALSE(level) << json;
        EXPECT_NE(level.Error().find("level.json: "), std::string::npos) << level.Error();
        EXPECT_NE(level.Error().find(problem), std::string::npos) << level.Error();
    }
}

} // namespace
} // namespace warren
