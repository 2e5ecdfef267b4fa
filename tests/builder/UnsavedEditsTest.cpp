#include "builder/UnsavedEdits.h"
#include "backend/Worker.h"
#include "backend/records/User.h"
#include "builder/BuilderTest.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "engine/TemporaryFolder.h"

namespace warren {
namespace {

struct UnsavedEditsTest : BuilderTest {
    TemporaryFolder folder;

    UnsavedEditsTest() {
        DataFolder::Override(folder.Path());
        User::Current().id = "ada";
    }
    ~UnsavedEditsTest() override {
        Leave();
        User::Current() = {};
        DataFolder::Override({});
    }

    // Opens the same saved level each time, as after a crash.
    void Start() {
        Leave();
        Random random(1);
        auto level = std::make_shared<Level>(LevelFactory::TemplateLevel(random));
        level->id = "level";
        Open(std::move(level));
    }
    void Leave() {
        manager.reset();
        context.reset();
        Worker::Instance().Finish(); // wait until the background thread has written the file
    }

    std::optional<UnsavedEdits::Kept> Find() { return *context->unsavedEdits.Find(); }
    bool IsKept() {
        context->unsavedEdits.Keep();
        Worker::Instance().Finish();
        return std::filesystem::exists(*User::FileOf("edits/level"));
    }
};

TEST_F(UnsavedEditsTest, EditsSurviveACrash) {
    Start();
    EXPECT_FALSE(Find());
    Place("goat", {1, 1}, "goat");
    const int32_t fetched = context->level->definitionHash;
    ASSERT_TRUE(IsKept());

    Start();
    const auto left = Find();
    ASSERT_TRUE(left);
    EXPECT_EQ(left->storedHashes, std::vector{fetched})
        << "this hash shows whether another device has changed the level";
    manager->ReplaceContent(**left->LoadLevelDefinition());
    EXPECT_TRUE(Entity("goat"));
    EXPECT_TRUE(manager->HasChanges());
    manager->Undo();
    EXPECT_FALSE(manager->HasChanges());
}

TEST_F(UnsavedEditsTest, EditsAreDeletedAfterSavingOrDiscarding) {
    for (const auto end : {+[](BuilderContext& visit) { visit.OnSaved(visit.definition->GetHashCode()); },
                           +[](BuilderContext& visit) { visit.unsavedEdits.Forget(); },
                           +[](BuilderContext& visit) { visit.unsavedEdits.isGivenUp = true; }}) {
        Start();
        EXPECT_FALSE(Find());
        Place("goat", {1, 1});
        ASSERT_TRUE(IsKept());
        end(*context);
        Start();
        EXPECT_FALSE(Find());
    }
}

// The player wanted to discard the edits, but stayed and went on building.
TEST_F(UnsavedEditsTest, FurtherEditsAreKeptAfterACancelledExit) {
    Start();
    Place("goat", {1, 1});
    context->unsavedEdits.isGivenUp = true;
    Place("goat", {2, 1});
    ASSERT_TRUE(IsKept());
    Start();
    EXPECT_TRUE(Find());
}

// The stored edits must stay if a visit ends before the player was asked about them.
TEST_F(UnsavedEditsTest, EditsAreKeptUntilTheyWereOffered) {
    Start();
    Place("goat", {1, 1});
    ASSERT_TRUE(IsKept());
    Start();
    context->OnSaved(Definition().GetHashCode());
    EXPECT_TRUE(IsKept());
    EXPECT_TRUE(Find());
}

// A restored win must not count as an edit, nor be restored again after the level was published.
TEST_F(UnsavedEditsTest, AWinIsRestoredWithoutAsking) {
    Start();
    EXPECT_FALSE(Find());
    Level& level = *context->level;
    level.StoreLevelDefinition(Definition());
    level.validation = {.groundIds = {}, .definitionHash = level.definitionHash, .replay = {}};
    context->isPublishingDue = true; // the game ended before the player decided whether to publish the level
    context->unsavedEdits.OnChange();
    ASSERT_TRUE(IsKept());

    Start();
    EXPECT_FALSE(Find());
    EXPECT_TRUE(context->IsWon() && context->isPublishingDue);
    EXPECT_FALSE(context->HasChanges());
    context->isPublishingDue = false;
    context->OnSaved(Definition().GetHashCode());
    EXPECT_FALSE(IsKept());
}

TEST_F(UnsavedEditsTest, ADamagedFileIsRenamed) {
    Start();
    const auto file = *User::FileOf("edits/level");
    ASSERT_FALSE(Files::Write(file, "no level"));
    EXPECT_FALSE(context->unsavedEdits.Find());
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
    EXPECT_FALSE(std::filesystem::exists(file));
}

} // namespace
} // namespace warren
