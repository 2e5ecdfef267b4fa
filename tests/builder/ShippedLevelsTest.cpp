// Everything in the levels that ship with the game must be possible in the builder.

#include "builder/EditedLevelFixture.h"

#include "builder/kinds/KindRule.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"
#include "level/Level.h"

#include <algorithm>
#include <string_view>

namespace warren {
namespace {

struct ShippedLevelsTest : EditedLevelFixture, testing::WithParamInterface<const char*> {
    // Compares the object with a new one of the same kind that has only the defaults. Each
    // property may differ from these only if the builder offers an option to change it. Edit must
    // have been called with the object's level before, because the rules read `level`.
    void ExpectBuildable(const TileObject& object) {
        const std::vector<TileObjectOption> options = KindRules::Options(*level, object);
        const auto offers = [&options](TileObjectOption option) { return std::ranges::count(options, option) > 0; };
        const TileObjectPtr usual = New(object.name);
        KindRules::ApplyTileObjectDefaults(*level, *usual);

        EXPECT_TRUE(object.StartDirection() == usual->StartDirection() || offers(TileObjectOption::Rotate));
        EXPECT_TRUE(!object.speed || offers(TileObjectOption::Speed) || usual->speed)
            << "players must be able to choose a speed, unless the object has one by default";
        EXPECT_TRUE(!object.musicNote || offers(TileObjectOption::Music));
        EXPECT_TRUE(!object.positionalMovement || offers(TileObjectOption::PositionalMovement));
        EXPECT_TRUE(!object.rotationalMovement || offers(TileObjectOption::RotationSpeed));
        // Features that are on or off from the start can only differ from the default if players
        // can toggle them.
        EXPECT_TRUE(object.StartFeatureMask() == usual->StartFeatureMask() || offers(TileObjectOption::Toggle));

        if (const ContainedTileObject* contained = object.GetContainedObject()) {
            // Exactly one, so the check fails if the content isn't offered and also if it's
            // offered twice.
            EXPECT_EQ(std::ranges::count(KindRules::Containables(*level, object), contained->name), 1);
            EXPECT_EQ(contained->StartFeatureMask(), 0u);
        }
        // Links are checked from the side of this object. The other end is checked when its own
        // turn comes, if it lists links too.
        for (const std::string& id : object.linkedObjectIds)
            EXPECT_TRUE(KindRules::LinkRule(*level, object)->CanLink(*level, object, *Object(id)));
        EXPECT_FALSE(KindRules::MissesLink(*level, object));
        // The object already stands in this cell, so the rule has to accept a place that the
        // object itself occupies.
        EXPECT_TRUE(KindRules::IsValidPlacement(*level, object, object.startCoordinate));
    }
};

TEST_P(ShippedLevelsTest, CanBeBuilt) {
    const std::vector<std::string> names = Resources::List(GetParam(), ".json");
    // Without this, a wrong folder name would pass, because the loop would have nothing to check.
    EXPECT_FALSE(names.empty());
    for (const std::string& name : names) {
        const auto read = ReadRecord<Level>(*Resources::PathOf(name));
        ASSERT_TRUE(read) << name << ": " << read.Error();
        auto loaded = read->LoadLevelDefinition();
        ASSERT_TRUE(loaded) << name << ": " << loaded.Error();
        // Makes this definition the edited one. The flag below has to be set afterwards and before
        // the checks, because the options are worked out from `level`.
        Edit(std::move(*loaded));
        // Community levels may only contain what players can use. The other levels may contain everything.
        level->isKingdomLevel = std::string_view(GetParam()) != "backend/community";
        for (const auto& [object, container] : definition->TileObjects(false)) {
            SCOPED_TRACE(name + ": " + object->name + " " + object->id);
            ExpectBuildable(*object);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Folders, ShippedLevelsTest, testing::Values("levels", "backend/levels", "backend/community"));

} // namespace
} // namespace warren
