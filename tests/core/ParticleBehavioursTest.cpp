/*
 * Runs a real scene frame by frame to check two components that depend on a particle system beside
 * them. The fixture starts a burst of three particles with a fixed lifetime, so the number of
 * frames alone decides when they fly, arrive and vanish. Each test adds its component to the same
 * object and counts the callbacks.
 */
#include "core/ParticleSystemAutoDestroy.h"
#include "core/ParticlesPositioner.h"
#include "engine/MainLoop.h"
#include "engine/Reproducible.h"
#include "engine/graphics/ParticleSystem.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

struct ParticleBehavioursTest : testing::Test {
    Sprite sprite;
    ParticleTemplate effect;
    Random random{7};
    Scene scene;
    MainLoop loop{scene};
    SceneObject* object = &scene.Create("effect");
    ParticleSystem& system = object->AddComponent<ParticleSystem>();

    ParticleBehavioursTest() {
        ParticleEmitter& emitter = effect.emitters.emplace_back();
        emitter.sprites = {&sprite};
        emitter.tints = {White};
        emitter.burst = 3;
        emitter.speed = {1, 2};
        // Equal limits make each particle live for the same time. 0.95 falls between two frames of
        // 0.1 seconds, so that rounding errors cannot move the end to another frame.
        emitter.lifetime = {0.95f, 0.95f};
        system.Play(effect, random);
    }

    void RunFrames(int count) {
        for (int i = 0; i < count; ++i)
            loop.RunFrame(0.1f);
    }
};

TEST_F(ParticleBehavioursTest, DestroysTheObjectAfterItsEffect) {
    // Turns false once the object is destroyed, whereas the plain pointer would dangle.
    const Ref<SceneObject> reference = object;
    int toldCount = 0;
    object->AddComponent<ParticleSystemAutoDestroy>().onDestroy.AddForever([&](ParticleSystem* ended) {
        EXPECT_EQ(ended, &system);
        ++toldCount;
    });
    // 0.9 seconds are less than the lifetime, so the object has to be there still.
    RunFrames(9);
    EXPECT_TRUE(reference);
    RunFrames(3);
    EXPECT_FALSE(reference);
    EXPECT_EQ(toldCount, 1);
}

TEST_F(ParticleBehavioursTest, ParticlesFlyToTheEndPosition) {
    auto& positioner = object->AddComponent<ParticlesPositioner>();
    positioner.waitForRemainingLifetime = 0.5f;
    positioner.endPosition = {10, 0};
    int reachedCount = 0;
    int completeCount = 0;
    positioner.onParticleReachedEndPosition.AddForever([&] { ++reachedCount; });
    positioner.onComplete.AddForever([&] { ++completeCount; });

    RunFrames(5);
    const Vector2 before = system.Particles()[0].position;
    EXPECT_NE(before, Vector2{});
    RunFrames(1); // the first tenth of the flight, in which the particles barely move
    EXPECT_LT(std::abs(system.Particles()[0].position.x - before.x), 0.5f);
    RunFrames(4);
    // Called once for each of the three particles, while they can still be read from the system.
    // The completion follows a frame later, and once for all of them.
    EXPECT_EQ(reachedCount, 3);
    EXPECT_GT(system.Particles()[0].position.x, 9);
    EXPECT_EQ(completeCount, 0);
    RunFrames(1);
    EXPECT_EQ(completeCount, 1);
}

} // namespace
} // namespace warren
