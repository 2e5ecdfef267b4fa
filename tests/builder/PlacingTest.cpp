#include "builder/BuilderTest.h"

namespace warren {

TEST_F(BuilderTest, PlacesEntitiesWithObjects) {
    Open();
    const std::string before = Definition().ToJson();
    Place("crate_stone", {2, 3}, "crate");
    EXPECT_EQ(NamesAt({2, 3}), "ground crate_stone");
    ASSERT_TRUE(Entity("crate"));
    EXPECT_EQ(Entity("crate")->WorldCenter(), LevelEnvironment::CenterForCoordinate({2, 3}));

    manager->Undo();
    EXPECT_EQ(Definition().ToJson(), before);
    EXPECT_FALSE(Entity("crate"));
    manager->Redo();
    EXPECT_TRUE(Entity("crate"));
}

TEST_F(BuilderTest, MovesWhatALevelHasOnce) {
    Open();
    Place("rabbit", {1, 1}, "second");
    EXPECT_EQ(NamesAt({7, 6}), "ground");
    EXPECT_EQ(manager->EntityCount("rabbit"), 1);
    manager->Undo();
    EXPECT_EQ(NamesAt({7, 6}), "ground rabbit");
}

} // namespace warren
