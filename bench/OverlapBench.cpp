// Compares OverlapWorld with Box2D, which the game doesn't use. The level has 300 colliders; 60 of them are circles
// that move back and forth over the others, by an eighth of a tile per step.
#include "AllocationCount.h"

#include "engine/OverlapWorld.h"

#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

namespace warren {
namespace {

constexpr int Columns = 15;
// 15 * 14 = 210 boxes, which make 300 colliders with the obstacles and movers.
constexpr int Tiles = Columns * 14;
constexpr int Obstacles = 30;
constexpr int Movers = 60;

Vector2 CellCenter(int index) {
    const int row = index / Columns;
    return {index % Columns + 0.5f, row + 0.5f};
}

// Even movers move along x, odd ones along y. Each moves up to 3 tiles away and back.
Vector2 MoverPosition(int mover, int step) {
    // A cycle takes 48 steps, and the movers are spread over it so that they don't all turn at
    // once. In phase 24 a mover is 24 * 0.125 = 3 tiles away, in phase 30 it is on its way back at
    // 18 * 0.125 = 2.25.
    const int phase = (step + mover * 5) % 48;
    const float way = static_cast<float>(phase < 24 ? phase : 48 - phase) * 0.125f;
    // As 210 is 7 * 30, movers 30 to 59 start from the same cells as movers 0 to 29, but in
    // another phase.
    return CellCenter(mover * 7 % Tiles) + (mover % 2 ? Vector2{0, way} : Vector2{way, 0});
}

// Gives both engines the same shapes in the same order. The circles come last, which OverlapStep
// relies on to find them.
template<class AddBox, class AddCircle> void BuildLevel(AddBox addBox, AddCircle addCircle) {
    for (int i = 0; i < Tiles; ++i)
        addBox(CellCenter(i), Vector2{1, 1});
    for (int i = 0; i < Obstacles; ++i)
        addBox(CellCenter(i * 11 % Tiles), Vector2{0.8f, 0.8f});
    for (int i = 0; i < Movers; ++i)
        addCircle(MoverPosition(i, 0), 0.35f);
}

void OverlapStep(benchmark::State& state) {
    OverlapWorld world;
    std::vector<ColliderId> ids;
    const auto add = [&](const Shape& shape, Vector2 position) {
        // The rank is the number of colliders added before, so each one is unique.
        ids.push_back(world.Add({.shape = shape, .position = position, .rank = static_cast<uint32_t>(ids.size())}));
    };
    BuildLevel([&](Vector2 position, Vector2 size) { add(Shape::Box({}, size), position); },
               [&](Vector2 position, float radius) { add(Shape::Circle({}, radius), position); });
    // Points into `ids`, which must not grow from here on.
    const std::span movers = std::span(ids).last(Movers);

    int step = 0;
    size_t begun = 0, ended = 0;
    const auto tick = [&] {
        ++step;
        for (int i = 0; i < Movers; ++i)
            world.SetPosition(movers[static_cast<size_t>(i)], MoverPosition(i, step));
        world.Step();
        for (const Contact& contact : world.Contacts())
            begun += contact.isNew;
        ended += world.EndedContacts().size();
    };
    // One full cycle, so that each position has occurred once and memory needed for the first time
    // isn't counted below.
    for (int i = 0; i < 48; ++i)
        tick();

    begun = ended = 0;
    const size_t allocations = AllocationCount();
    for (auto _ : state)
        tick();
    // This is the total of all iterations, while the next two counters are averages per step.
    state.counters["allocations"] = static_cast<double>(AllocationCount() - allocations);
    state.counters["begun"] = benchmark::Counter(static_cast<double>(begun), benchmark::Counter::kAvgIterations);
    state.counters["ended"] = benchmark::Counter(static_cast<double>(ended), benchmark::Counter::kAvgIterations);
    state.counters["contacts"] = static_cast<double>(world.Contacts().size());
}
BENCHMARK(OverlapStep)->Unit(benchmark::kMicrosecond);

void OverlapStepBox2D(benchmark::State& state) {
    struct Listener final : b2ContactListener {
        size_t begun = 0, ended = 0;
        void BeginContact(b2Contact*) override { ++begun; }
        void EndContact(b2Contact*) override { ++ended; }
    } listener;

    b2World world({0, 0});
    world.SetContactListener(&listener);
    std::vector<b2Body*> movers;
    const auto add = [&](b2BodyType type, Vector2 position, const b2Shape& shape) {
        b2BodyDef body;
        body.type = type;
        body.position.Set(position.x, position.y);
        // Box2D doesn't update contacts of sleeping bodies, and SetTransform doesn't wake them.
        body.allowSleep = false;
        b2FixtureDef fixture;
        fixture.shape = &shape;
        // Sensors report contacts but don't push each other away, so the circles stay where they
        // are put.
        fixture.isSensor = true;
        fixture.density = 1;
        b2Body* added = world.CreateBody(&body);
        added->CreateFixture(&fixture);
        return added;
    };
    BuildLevel(
        [&](Vector2 position, Vector2 size) {
            b2PolygonShape box;
            // Box2D expects half the width and height. The box may be a local variable, since
            // CreateFixture clones the shape.
            box.SetAsBox(size.x / 2, size.y / 2);
            // Static bodies have no contacts among themselves, so only pairs with a mover are
            // counted.
            add(b2_staticBody, position, box);
        },
        [&](Vector2 position, float radius) {
            b2CircleShape circle;
            circle.m_radius = radius;
            movers.push_back(add(b2_dynamicBody, position, circle));
        });

    int step = 0;
    const auto tick = [&] {
        ++step;
        for (int i = 0; i < Movers; ++i) {
            const Vector2 position = MoverPosition(i, step);
            movers[static_cast<size_t>(i)]->SetTransform({position.x, position.y}, 0);
        }
        world.Step(0.032f, 1, 1);
    };
    for (int i = 0; i < 48; ++i)
        tick();

    listener.begun = listener.ended = 0;
    for (auto _ : state)
        tick();
    state.counters["begun"] =
        benchmark::Counter(static_cast<double>(listener.begun), benchmark::Counter::kAvgIterations);
    state.counters["ended"] =
        benchmark::Counter(static_cast<double>(listener.ended), benchmark::Counter::kAvgIterations);
    // Box2D's list also contains pairs of which only the bounding boxes overlap, so these have to
    // be left out.
    size_t touching = 0;
    for (const b2Contact* contact = world.GetContactList(); contact; contact = contact->GetNext())
        touching += contact->IsTouching();
    state.counters["contacts"] = static_cast<double>(touching);
}
BENCHMARK(OverlapStepBox2D)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace warren
