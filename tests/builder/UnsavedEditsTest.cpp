#include "builder/UnsavedEdits.h"
#include "backend/Worker.h"
#include "builder/BuilderTest.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "engine/TemporaryFolder.h"

#include <chrono>
#include <thread>

namespace warren {
namespace {

struct UnsavedEditsTest : BuilderTest {
    TemporaryFolder folder;
    std::optional<UnsavedEdits> unsaved;

    UnsavedEditsTest() { DataFolder::Override(folder.Path()); }
    ~UnsavedEditsTest() override {
        unsaved.reset();
        Worker::Instance().Finish(); // as the program does at its end
        DataFolder::Override({});
    }

    // The same saved level each time, as after a crash.
    void Start() {
        unsaved.reset();
        Open();
        context->level->id = "level";
        unsaved.emplace(*manager);
    }

    // The file is written beside the game.
    bool IsFoundInTime(bool isFound) {
        for (int frame = 0; frame < 5000 && unsaved->Find()->has_value() != isFound; ++frame) {
            unsaved->Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Worker::Instance().Deliver();
        }
        return unsaved->Find()->has_value() == isFound;
    }
};

TEST_F(UnsavedEditsTest, OutliveACrash) {
    Start();
    EXPECT_FALSE(*unsaved->Find());
    Place("goat", {1, 1}, "goat");
    ASSERT_TRUE(IsFoundInTime(true));

    Start();
    const std::optional<Level> left = *unsaved->Find();
    ASSERT_TRUE(left);
    ASSERT_TRUE(unsaved->Restore(*left));
    EXPECT_TRUE(Entity("goat"));
    EXPECT_TRUE(manager->HasChanges());
    manager->Undo();
    EXPECT_FALSE(manager->HasChanges());
}

TEST_F(UnsavedEditsTest, GoOnceTheyAreSavedOrForgotten) {
    for (const bool isSaved : {true, false}) {
        Start();
        ASSERT_TRUE(IsFoundInTime(false)); // the file of the round before may still be going
        Place("goat", {1, 1});
        ASSERT_TRUE(IsFoundInTime(true));
        if (isSaved)
            context->savedHash = Definition().GetHashCode();
        else
            unsaved->Forget();
        EXPECT_TRUE(IsFoundInTime(false));
    }
}

// A win has saved them, and then he went elsewhere.
TEST_F(UnsavedEditsTest, AreNotFoundOnceTheLevelHasThem) {
    Start();
    Place("goat", {1, 1});
    ASSERT_TRUE(IsFoundInTime(true));
    const int32_t hash = Definition().GetHashCode();
    Start();
    context->savedHash = hash;
    EXPECT_FALSE(*unsaved->Find());
}

TEST_F(UnsavedEditsTest, AreSetAsideWhenTheyAreDamaged) {
    Start();
    const auto file = folder.Path() / "unsaved_levels" / "level";
    ASSERT_FALSE(Files::Write(file, "no level"));
    EXPECT_FALSE(unsaved->Find());
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
    EXPECT_FALSE(std::filesystem::exists(file));
}

} // namespace
} // namespace warren
