/*
 * Measures two basic costs of the engine: raising an event with 0, 1 or 8 subscribers, and a fixed
 * step of a scene in which 100 routines wait for it.
 */
#include "engine/Event.h"
#include "engine/MainLoop.h"

#include <benchmark/benchmark.h>

using namespace warren;

static void RaiseEvent(benchmark::State& state) {
    Event<int> event;
    int sum = 0;
    std::vector<Subscription> subscriptions;
    for (int i = 0; i < state.range(0); ++i)
        subscriptions.push_back(event.Add([&sum](int value) { sum += value; }));
    for (auto _ : state)
        event.Raise(1);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(RaiseEvent)->Arg(0)->Arg(1)->Arg(8);

static Routine Count(int* count) {
    for (;;) {
        co_await NextFixedStep{};
        ++*count;
    }
}

static void StepRoutines(benchmark::State& state) {
    Scene scene;
    Component& owner = scene.Create("owner").AddComponent<Component>();
    int count = 0;
    for (int i = 0; i < state.range(0); ++i)
        owner.StartRoutine(Count(&count));
    for (auto _ : state)
        scene.FixedStep();
    // Counts resumed routines, not steps: 10 steps with 100 routines are about 1000 items.
    state.SetItemsProcessed(count);
}
BENCHMARK(StepRoutines)->Arg(100);
