/*
 * Plays particle effects in fixed time steps and checks how many particles live, where they are
 * and when an effect is over. The fixture prepares one emitter with a single sprite, and each test
 * changes its settings before Play(). Expected counts follow from the step, the lifetime and the
 * emission settings. The last tests cover effects read from JSON and memory use on a second run.
 */
#include "engine/graphics/ParticleSystem.h"

#include "AllocationCount.h"
#include "engine/Reproducible.h"
#include "engine/graphics/SpriteCache.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

constexpr float Step = 0.05f;

struct ParticleSystemTest : testing::Test {
    Sprite sprite;
    ParticleTemplate effect;
    Random random{7};
    ParticleSystem system;

    ParticleSystemTest() {
        effect.maximum = 20;
        ParticleEmitter& emitter = effect.emitters.emplace_back();
        emitter.sprites = {&sprite};
        emitter.tints = {White};
        // Lies between 9 steps (0.45) and 10 steps (0.5), so rounding can't change the step in
        // which a particle dies.
        emitter.lifetime = {0.48f, 0.48f};
    }

    void Advance(int steps) {
        for (int i = 0; i < steps; ++i)
            system.Advance(Step);
    }
};

TEST_F(ParticleSystemTest, EmitsABurstAfterItsDelay) {
    effect.emitters[0].burst = 5;
    // Falls between the third step (0.15) and the fourth (0.2). The burst comes in the fourth,
    // lives through nine more and is gone after the tenth.
    effect.emitters[0].delay = 0.19f;
    system.Play(effect, random);
    Advance(3);
    EXPECT_EQ(system.Particles().size(), 0u);
    EXPECT_TRUE(system.IsAlive());
    Advance(1);
    EXPECT_EQ(system.Particles().size(), 5u);
    Advance(9);
    EXPECT_EQ(system.Particles().size(), 5u);
    Advance(1);
    EXPECT_FALSE(system.IsAlive());
}

TEST_F(ParticleSystemTest, EmitsAtARateUpToTheMaximum) {
    effect.emitters[0].rate = 10;
    effect.emitters[0].isLooping = true;
    system.Play(effect, random);
    Advance(100);
    // Ten particles per second living 0.48 seconds make about 4.8 at a time.
    EXPECT_NEAR(system.Particles().size(), 5u, 1);
    system.SetEmissionRateOverTime(1000);
    // A rate of 1000 asks for 50 particles per step, so the maximum of 20 is what limits them.
    Advance(4);
    EXPECT_EQ(system.Particles().size(), 20u);
    system.Stop();
    Advance(1);
    EXPECT_TRUE(system.IsAlive());
    // Stopping ends the emission but lets living particles finish. Eleven steps in all are 0.55
    // seconds, longer than a lifetime.
    Advance(10);
    EXPECT_FALSE(system.IsAlive());
}

TEST_F(ParticleSystemTest, CanBePausedAndSlowedDown) {
    effect.emitters[0].burst = 1;
    effect.emitters[0].isRadial = false;
    effect.emitters[0].speed = {1, 1};
    system.Play(effect, random);
    Advance(1);
    system.isPaused = true;
    Advance(100);
    EXPECT_EQ(system.Particles()[0].position, Vector2{});
    system.isPaused = false;
    system.SetSimulationSpeed(0.5f);
    // Two steps at half speed count as one, and at speed 1 that moves the particle by 0.05. The
    // pause must add nothing.
    Advance(2);
    EXPECT_NEAR(system.Particles()[0].position.x, Step, 1e-6);
}

TEST_F(ParticleSystemTest, OnlyLocalParticlesMoveWithTheEffect) {
    effect.emitters[0].burst = 1;
    effect.emitters.push_back(effect.emitters[0]);
    effect.emitters[1].isLocal = true;
    sprite.bounds = {0, 0, 1, 1};
    system.position = {10, 0};
    system.Play(effect, random);
    Advance(1);
    system.position = {20, 0};
    DrawList list;
    system.Draw(list, {});
    // Two particles have four vertices each, so index 4 starts the local one.
    ASSERT_EQ(list.Vertices().size(), 8u);
    EXPECT_EQ(list.Vertices()[0].position.x, 10);
    EXPECT_EQ(list.Vertices()[4].position.x, 20);
}

TEST_F(ParticleSystemTest, MovingLeavesATrail) {
    effect.emitters[0].trail = 5;
    effect.emitters[0].isLooping = true;
    system.position = {10, 0}; // moving the effect before Play() must leave no trail
    system.Play(effect, random);
    Advance(3);
    EXPECT_EQ(system.Particles().size(), 0u) << "an effect that hasn't moved must leave no trail";
    for (int i = 0; i < 5; ++i) {
        system.position.x += 0.25f;
        Advance(1);
    }
    // Five moves of 0.25 cover 1.25, and 5 particles per unit make 6.25, so 6 appear. The oldest
    // is still younger than its lifetime.
    ASSERT_EQ(system.Particles().size(), 6u);
    EXPECT_EQ(system.Particles().front().position.x, 10.25f);
    system.position.x += 9;
    Advance(1);
    EXPECT_EQ(system.Particles().size(), 6u) << "a jump to a distant place must leave no trail";
}

// Effects can be part of art that is downloaded from a server, so faulty ones must be refused.
TEST_F(ParticleSystemTest, RefusesFaultyEffects) {
    SpriteCache sprites;
    sprite.name = "smoke";
    sprites.Add({"particles", {sprite}});
    ParticleTemplates templates;
    const std::pair<const char*, bool> cases[] = {
        {R"({"maximum":9,"emitters":[{"sprites":["smoke"],"burst":9}]})", true},
        {R"({"maximum":-1,"emitters":[{"sprites":["smoke"],"burst":9}]})", false},
        {R"({"maximum":2000000000,"emitters":[{"sprites":["smoke"],"burst":9}]})", false},
        {R"({"emitters":[{"sprites":["smoke"],"burst":9,"tints":[]}]})", false},
        {R"({"emitters":[{"sprites":["smoke"],"rate":1e30,"duration":1}]})", false},
        {R"({"emitters":[{"sprites":["smoke"],"burst":1e300}]})", false},
    };
    for (const auto& [json, isGood] : cases) {
        // The JSON text also serves as the template's name. Add() returns an error or nothing, so
        // the negation means that it was accepted.
        EXPECT_EQ(!templates.Add(json, json, sprites), isGood) << json;
        if (const ParticleTemplate* taken = templates.Find(json)) {
            system.Play(*taken, random);
            Advance(1);
            EXPECT_EQ(system.Particles().size(), 9u);
        }
    }
}

TEST_F(ParticleSystemTest, AllocatesNothingWhenPlayedAgain) {
    effect.emitters[0].burst = 8;
    effect.emitters[0].rate = 100;
    effect.emitters[0].duration = 1;
    DrawList list;
    const auto play = [&] {
        system.Play(effect, random);
        // Forty steps are 2 seconds, enough for the emission of 1 second and the last particles to
        // end. The first run may allocate, the second must manage with what is there.
        for (int i = 0; i < 40; ++i) {
            system.Advance(Step);
            list.Clear();
            system.Draw(list, {});
        }
    };
    play();
    const size_t before = AllocationCount();
    play();
    EXPECT_EQ(AllocationCount(), before);
}

} // namespace
} // namespace warren
