/*
 * Checks how level definitions are read from JSON, repaired, hashed and written back, and also
 * covers the template level, the text picture and the conditions for publishing. A Level carries
 * its definition as JSON text, which LoadLevelDefinition turns into a LevelDefinition. Many tests
 * skip the record and build a definition straight from a few tiles, then compare it with exact
 * expected text. Some faults are repaired on reading, such as repeated ids or tiles outside the
 * grid, while others, such as a missing coordinate or a wrong type, refuse the whole level.
 */
#include "TestLevel.h"
#include "level/Level.h"
#include "level/LevelFactory.h"
#include "level/LevelPicture.h"

#include <utility>

namespace warren {
namespace {

class LevelJson : public LevelTest {
protected:
    static std::unique_ptr<LevelDefinition> Read(const std::string& tiles, const std::string& rest = "") {
        // The grid is 10 x 10, so coordinates run from 0 to 9. The rest follows the tile array
        // directly and must therefore start with a comma.
        auto level = LevelDefinition::FromJson(R"({"tiles":[)" + tiles + "]" + rest + "}", {10, 10});
        EXPECT_TRUE(level) << level.Error();
        // After a failed read the test goes on with an empty definition, so that callers can
        // dereference the result.
        return level ? std::move(*level) : std::make_unique<LevelDefinition>();
    }

    static std::string ObjectJson(const std::string& object) {
        const auto level = Read(R"({"coordinate":{"x":1,"y":2},"objects":[)" + object + "]}");
        return ToJson(*level->Tiles().at(0)->objects.at(0));
    }

    // Joins the names in the order of the tile's objects, so that one string shows both what was
    // kept and where it lies.
    static std::string Names(const Tile& tile) {
        std::string names;
        for (const TileObjectPtr& object : tile.objects)
            names += (names.empty() ? "" : " ") + object->name;
        return names;
    }
};

// Published levels are stored with these hashes. If this test fails, fix the code, not the hashes.
TEST_F(LevelJson, FilesAndHashesStayTheSame) {
    const std::pair<const char*, int32_t> levels[] = {
        {"forest.json", -1449032776}, {"hell.json", 725317664}, {"snow_lobby.json", -1274641784}};
    for (const auto& [name, hash] : levels) {
        const std::string file = ReadTestFile(name);
        const auto level = FromJson<Level>(file);
        ASSERT_TRUE(level) << name << ": " << level.Error();
        // The files end with a line break that ToJson does not write. Apart from that, the record
        // must come back byte for byte.
        EXPECT_EQ(ToJson(*level) + "\n", file);

        const auto definition = level->LoadLevelDefinition();
        ASSERT_TRUE(definition) << name << ": " << definition.Error();
        // The definition must reproduce its stored text too, and a clone must have the same hash
        // as its source.
        EXPECT_EQ((*definition)->ToJson(), level->jsonDefinition) << name;
        EXPECT_EQ((*definition)->GetHashCode(), hash) << name;
        EXPECT_EQ((*definition)->Clone()->GetHashCode(), hash) << name;
        EXPECT_EQ((*definition)->ObjectCountByName().Size(), level->objectCountByName.Size()) << name;
    }
}

TEST_F(LevelJson, OmitsSettingsWithoutEffect) {
    // A rotation with speed 0 and a movement with the vector 0, 0 do nothing, even though the
    // latter has speed 2, so both are left out along with zeros, empty lists and unknown fields.
    EXPECT_EQ(ObjectJson(R"({"id":"a","name":"crate_wood","startRotation":0,"startFeatureMask":0,"linkedObjectIds":[],)"
                         R"("rotationalMovement":{"isClockwise":true,"speed":0},"tilesetInfo":null,)"
                         R"("positionalMovement":{"vector":{"x":0,"y":0},"speed":2},"layer":2,"unknown":1})"),
              R"({"id":"a","name":"crate_wood"})");
    // In a contained object a startFeatureMask of 0 is kept, unlike in the object that contains
    // it.
    EXPECT_EQ(
        ObjectJson(R"({"id":"a","name":"crate_wood","containedObject":{"id":"b","name":"gold","startFeatureMask":0}})"),
        R"({"id":"a","name":"crate_wood","containedObject":{"id":"b","name":"gold","startFeatureMask":0}})");
}

TEST_F(LevelJson, ReadsSpeedsOfMovementsAsWholeNumbers) {
    // Halves go to the even neighbour, so 2.5 becomes 2 and 3.5 becomes 4. A number given as text
    // is read as well.
    const std::pair<const char*, int> speeds[] = {{"2.5", 2}, {"3.5", 4}, {"\"3\"", 3}, {"1", 1}};
    for (const auto& [json, speed] : speeds) {
        const auto level = Read(R"({"coordinate":{"x":1,"y":2},"objects":[{"id":"a","rotationalMovement":{"speed":)" +
                                std::string(json) + "}}]}");
        EXPECT_EQ(level->TileObjectWithId("a", false)->rotationalMovement->speed, speed);
    }
}

TEST_F(LevelJson, KeepsOneObjectPerLayerAndAllItems) {
    const auto tile = [](const std::string& names) {
        std::string objects;
        // Splits the names at spaces and numbers the ids o0, o1 and so on. For "gold crate_wood"
        // the first end is 4 and the next start 5; then no space is found, the end becomes the
        // length 15, and start 16 ends the loop.
        for (size_t start = 0, i = 0; start < names.size(); ++i) {
            const size_t end = std::min(names.find(' ', start), names.size());
            objects += (i ? "," : "") + (R"({"id":"o)" + std::to_string(i)) + R"(","name":")" +
                       names.substr(start, end - start) + "\"}";
            start = end + 1;
        }
        return R"({"coordinate":{"x":1,"y":2},"objects":[)" + objects + "]}";
    };
    // The earlier object wins, so wall_wood gives way to crate_wood. The order matters as well:
    // gold may follow crate_wood, even twice, but crate_wood may not follow gold. Of two unknown
    // names the first stays, and ground still fits beside it.
    const std::pair<const char*, const char*> cases[] = {
        {"ground crate_wood gold wall_wood", "ground crate_wood gold"},
        {"gold crate_wood", "gold"},
        {"crate_wood gold gold", "crate_wood gold gold"},
        {"mystery enigma ground", "mystery ground"},
    };
    for (const auto& [given, kept] : cases) {
        const auto level = Read(tile(given));
        EXPECT_EQ(Names(*level->Tiles()[0]), kept);
    }
}

TEST_F(LevelJson, CompletesThemeGroupsAndHoles) {
    const std::string holes =
        R"({"coordinate":{"x":1,"y":2},"objects":[{"id":"b","name":"hole","linkedObjectIds":["a"]}]},)"
        R"({"coordinate":{"x":2,"y":2},"objects":[{"id":"a","name":"hole","linkedObjectIds":["b"]}]})";

    const auto level = Read(holes, R"(,"theme":0,"gridSize":{"x":3,"y":3},"linkedHoleIdPairs":[],)"
                                   R"("linkedGroundGroupById":{"g":{"id":"other"},"f":{}})");
    EXPECT_EQ(level->theme, Theme::Forest);
    // The size passed by the caller counts, not the 3 x 3 in the JSON.
    EXPECT_EQ(level->gridSize, Coordinate(10, 10));
    // The empty list is filled from the links of the holes. These point at each other, yet they
    // yield one pair, not two.
    EXPECT_EQ(level->LinkedHoleIdPairs(), (std::vector<IdPair>{{"a", "b"}}));
    // Group g comes first although f would sort before it, and its id is taken from its key
    // instead of the stored "other".
    EXPECT_EQ(level->LinkedGroundGroupById().begin()->first, "g");
    EXPECT_EQ(level->LinkedGroundGroupById().begin()->second.id, "g");

    // A list that already has pairs is kept as it is, even though no object here is called x or y.
    const auto stored = Read(holes, R"(,"theme":3,"linkedHoleIdPairs":[{"id1":"x","id2":"y"}])");
    EXPECT_EQ(stored->theme, Theme::Snow);
    EXPECT_EQ(stored->LinkedHoleIdPairs(), (std::vector<IdPair>{{"x", "y"}}));
}

TEST_F(LevelJson, RejectsLevelsThatCannotBePlayed) {
    // Each case holds the JSON, the grid size and the error without its common beginning. Errors
    // within a tile give the path to the value with indexes from 0, whereas the position in
    // invalid JSON counts from 1.
    const std::tuple<std::string, Coordinate, std::string> cases[] = {
        {R"({"tiles":[{"objects":[]}]})", {9, 9}, "tiles[0].coordinate: is missing"},
        {R"({"tiles":[{"coordinate":{"x":1,"y":1},"objects":[{"id":7}]}]})",
         {9, 9},
         "tiles[0].objects[0].id: a text is expected"},
        {R"({"tiles":[{"coordinate":{"x":1,"y":1},"objects":[{"speed":1.5}]}]})",
         {9, 9},
         "tiles[0].objects[0].speed: a whole number is expected"},
        {R"({"tiles":[]})", {100000, 100000}, "a grid of 100000 x 100000 is impossible"},
        {R"({"tiles":[]})", {0, 5}, "a grid of 0 x 5 is impossible"},
        {"", {9, 9}, "no valid JSON from character 1 on"},
    };
    for (const auto& [json, gridSize, error] : cases)
        EXPECT_EQ(LevelDefinition::FromJson(json, gridSize).Error(), "The level cannot be read: " + error);
}

TEST_F(LevelJson, RepairsUntrustedLevels) {
    const auto level = Read(
        R"({"coordinate":{"x":1,"y":2},"objects":[{"id":"a","name":"ground","musicNote":12}]},)"
        R"({"coordinate":{"x":10,"y":2},"objects":[{"id":"out","name":"ground"}]},)"
        R"({"coordinate":{"x":1,"y":2},"objects":[{"id":"a","name":"crate_wood","containedObject":{"id":"a","name":"gold"},)"
        R"("positionalMovement":{"vector":{"x":-2147483648,"y":0},"speed":1}}]},null)",
        R"(,"theme":77,"linkedGroundGroupById":{"g":{"groundObjectIds":["a","a-1","a-2","gone"]}})");
    // Theme 77 does not exist, so the level falls back to Forest.
    EXPECT_EQ(level->theme, Theme::Forest);
    // The ids a-1 and a-2 go to the crate and the gold further down, and the group no longer lists
    // them. The id "gone" stays although no object has it.
    EXPECT_EQ(level->LinkedGroundIdsForGroupId("g"), (std::vector<std::string>{"a", "gone"}));
    // One tile is left of four entries: x 10 lies outside the grid, null is skipped, and the third
    // entry shares its coordinate with the first, so its crate joins the ground there.
    ASSERT_EQ(level->Tiles().size(), 1);

    const Tile& tile = *level->Tiles()[0];
    ASSERT_EQ(Names(tile), "ground crate_wood");
    EXPECT_FALSE(tile.objects[0]->musicNote);
    // The x of this vector is the smallest 32-bit number, which has no positive counterpart, and
    // the movement is dropped.
    EXPECT_FALSE(tile.objects[1]->positionalMovement);
    EXPECT_EQ(tile.objects[0]->id, "a");
    // Repeated ids get a suffix in reading order: the ground keeps a, the crate becomes a-1 and
    // the gold inside it a-2.
    EXPECT_EQ(tile.objects[1]->id, "a-1");
    EXPECT_EQ(tile.objects[1]->containedObject->id, "a-2");
}

TEST_F(LevelJson, TemplateLevelOpens) {
    // The fixed seed makes the template the same in every run.
    Random random(1);
    const Level level = LevelFactory::TemplateLevel(random);
    EXPECT_EQ(level.gridSize, Coordinate(15, 15));
    EXPECT_NE(level.theme, Theme::Universal);
    EXPECT_TRUE(level.jsonDefinition.starts_with(R"({"version":0,)"));

    const auto definition = level.LoadLevelDefinition();
    ASSERT_TRUE(definition) << definition.Error();
    EXPECT_EQ((*definition)->GetHashCode(), level.definitionHash);
    // Start and end lie on either side of the centre cell 7, 7 of the 15 x 15 grid.
    EXPECT_EQ((*definition)->StartCoordinate(), Coordinate(7, 6));
    EXPECT_EQ((*definition)->EndCoordinate(), Coordinate(7, 8));
    EXPECT_EQ((*definition)->EmptyGroundIds().size(), 1);
}

TEST_F(LevelJson, PictureShowsALevel) {
    Random random(1);
    const auto level = LevelFactory::TemplateLevelDefinition(Theme::Forest, {3, 3}, random);
    Place(*level, "crate_wood", "crate", {2, 1});
    const TileObjectPtr turret = Place(*level, "turret_wood_arrow", "turret", {0, 0});
    turret->SetStartDirection(Direction::West);
    level->SetContainedObject(level->TileObjectWithId("crate", false), ContainedTileObject{"gold", "gold", {}});

    // Rows run from the highest y down to 0, and a cell takes two characters, the second for a
    // direction: "t<" is the turret facing west at 0, 0. Spaces at the end of a row are cut off.
    // The legend lists the signs in the order in which they appear and leaves out the dot for
    // ground.
    EXPECT_EQ(LevelPicture(*level), "  2   p\n"
                                    "  1   . c\n"
                                    "  0 t<rv\n"
                                    "    0 1 2\n"
                                    "\n"
                                    "  p  portal_ground\n"
                                    "  c  crate_wood (gold)\n"
                                    "  t  turret_wood_arrow\n"
                                    "  r  rabbit\n");
}

TEST_F(LevelJson, OnlyValidatedLevelsCanBePublished) {
    Level level;
    level.definitionHash = 5;
    EXPECT_FALSE(level.CanPublish());
    // The validation counts because its hash 5 equals the definitionHash.
    level.validation = LevelValidation{{}, 5, {}};
    EXPECT_TRUE(level.CanPublish());
    level.publishedAt = "2026-01-01T00:00:00Z";
    EXPECT_FALSE(level.CanPublish());
    // A level that is already published can be published again if it is a kingdom.
    level.isKingdom = true;
    EXPECT_TRUE(level.CanPublish());
    // With a new definitionHash the old validation no longer fits, so the level must be validated
    // again.
    level.definitionHash = 6;
    EXPECT_FALSE(level.CanPublish());

    level.id = "i";
    level.name = "n";
    level.sharingToken = "t";
    // The owner is kept as JSON text, from which ToString takes the display name.
    level.owner.text = R"({"id":"u","usernameDisplay":"Ada"})";
    EXPECT_EQ(level.ToString(), "[i | t | n by Ada ]");
}

} // namespace
} // namespace warren
