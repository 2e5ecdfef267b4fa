/*
 * Checks which sounds, particles and animations an edit in the builder causes. The fixture opens
 * the template level and collects cues from the environment; a test makes an edit through the
 * manager, lets Wait run the game and compares the names Wait returns. Since Wait also empties the
 * list, a test calls it after its preparations to discard their effects.
 */
#include "builder/BuilderTest.h"
#include "builder/operations/PropertyOperations.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"

#include <algorithm>

namespace warren {
namespace {

// Records the sounds and particles that edits cause.
struct BuilderEntitiesTest : BuilderTest {
    std::vector<std::string> cues;
    Subscription subscription;

    void SetUp() override {
        Open();
        // The callback writes to cues through this, so it must not be called once the fixture is
        // gone. The subscription is declared after cues and is therefore destroyed before it.
        subscription = game.Environment().onCue.Add([this](const Cue& cue) {
            if (cue.kind == Cue::Kind::Sound || cue.kind == Cue::Kind::Particles)
                cues.emplace_back(cue.name);
        });
    }

    // Runs the game until nothing moves any more. Returns the sounds and particles since the last call, sorted by name.
    std::vector<std::string> Wait() {
        // The wait is a fixed 40 ticks with no check that everything rests, so a cue that comes
        // later would turn up in the next call.
        for (int i = 0; i < 40; ++i)
            game.Tick();
        std::vector<std::string> told;
        // The swap leaves cues empty, so the next call returns only what is new.
        std::swap(told, cues);
        std::ranges::sort(told);
        return told;
    }
};

using Names = std::vector<std::string>;

TEST_F(BuilderEntitiesTest, NewObjectsLandWithEffects) {
    // Building the template's own objects must cause no effects, or opening a level would be
    // noisy.
    EXPECT_EQ(Wait(), Names());

    Place("wall_wood", {2, 3}, "wall");
    // Capitals sort before small letters, so the names of particles come first. The light landing
    // belongs to the placing only: when Undo brings the wall back, just the heavy one is heard.
    EXPECT_EQ(Wait(), (Names{"SpawnCloudParticles", "landing_heavy", "landing_light"}));
    Erase("wall");
    EXPECT_EQ(Wait(), (Names{"RemoveCloudParticles", "erase"}));
    manager->Undo();
    EXPECT_EQ(Wait(), (Names{"SpawnCloudParticles", "landing_heavy"}));
    Place("rabbit", {3, 3});
    EXPECT_EQ(std::ranges::count(Wait(), "charm_start"), 0) << "a new rabbit is not charmed";
}

TEST_F(BuilderEntitiesTest, ChangedObjectsAppearWithoutEffects) {
    Place("piston", {2, 3}, "piston");
    Wait();
    manager->Do(std::make_unique<RotateOperation>(*Definition().TileObjectWithId("piston", false), 90.f));
    EXPECT_EQ(Entity("piston")->StartDirection(), Direction::East);
    // The theme is set directly and not by an operation, so the entities have to be rebuilt by
    // hand.
    Definition().theme = Theme::Hell;
    manager->BuildEntities();
    EXPECT_EQ(Wait(), Names());
}

TEST_F(BuilderEntitiesTest, ChangedStartFeaturesAreAnimated) {
    struct Case {
        std::string_view name;
        StartFeature feature;
        std::string_view animation; // empty if there is none
        Names sounds;
        Names soundsOfUndo;
    };
    const Case cases[] = {
        {"goat", StartFeature::Frozen, "", {"ice_start"}, {"ice_end"}},
        {"piston", StartFeature::OffState, "retract", {}, {}},
        {"spikes_wood", StartFeature::OffState, "off", {}, {}},
        {"engine", StartFeature::EngineOffState, "", {"engine_off"}, {"engine_on"}},
        {"element_pit_fire", StartFeature::OffState, "", {"fire_end"}, {"fire_start"}},
        {"element_pit_ice", StartFeature::OffState, "", {"ice_end"}, {"ice_start"}},
    };
    for (const auto& [name, feature, animation, sounds, soundsOfUndo] : cases) {
        Place(name, {2, 3}, "changed");
        Wait();
        const TileObjectPtr object = Definition().TileObjectWithId("changed", false);
        // XOR flips the bits of this one feature and leaves the object's other start features as
        // they are.
        const uint32_t mask = object->StartFeatureMask() ^ static_cast<uint32_t>(feature);
        manager->Do(std::make_unique<SetStartFeatureMaskOperation>(*object, mask));
        // Has to be read before Wait, whose ticks could finish the animation.
        if (!animation.empty())
            EXPECT_EQ(EntityAnimationExtensions::CurrentAnimationName(*Entity("changed"), AnimationTrack::Primary),
                      animation);
        EXPECT_EQ(Wait(), sounds) << name;
        manager->Undo();
        EXPECT_EQ(Wait(), soundsOfUndo) << name;
    }
}

TEST_F(BuilderEntitiesTest, SeveralObjectsPlayEachSoundOnce) {
    // The five operations change the edited level directly and become one change with Commit, so
    // the walls land together. Each wall has its own cloud, but a sound is heard once.
    BuilderManager::Gesture gesture = manager->Begin();
    for (int32_t x = 0; x < 5; ++x)
        PlaceOperation(*Make("wall_wood", {x, 1})).Apply(manager->GetEditedLevel());
    gesture.Commit("walls");
    const Names told = Wait();
    EXPECT_EQ(std::ranges::count(told, "landing_light"), 1);
    EXPECT_EQ(std::ranges::count(told, "landing_heavy"), 1);
    EXPECT_EQ(std::ranges::count(told, "SpawnCloudParticles"), 5);
}

// The simulation doesn't advance in the builder: nothing moves, falls or burns.
TEST_F(BuilderEntitiesTest, NothingMovesWhileEditing) {
    Place("element_pit_fire", {2, 3});
    Place("crate_wood", {2, 3}, "crate");
    manager->Do(std::make_unique<PlaceOperation>(*Make("goat", {5, 5}, "goat"), true)); // places it over water
    Place("saw_wood", {4, 3}, "saw");
    // Five times as long as Wait runs, so that a slow movement would show too.
    for (int i = 0; i < 200; ++i)
        game.Tick();
    for (const std::string_view id : {"crate", "goat", "saw"}) {
        ASSERT_TRUE(Entity(id)) << id;
        // The object's start cell is the reference, so any shift away from it fails.
        EXPECT_EQ(Entity(id)->WorldCenter(),
                  LevelEnvironment::CenterForCoordinate(Entity(id)->tileObject->startCoordinate));
    }
}

} // namespace
} // namespace warren
