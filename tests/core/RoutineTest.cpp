/*
 * Checks when routines call back, by letting each callback append a letter to a shared log and
 * comparing the log after every frame. Routines start on a component of the scene, run their first
 * part at once and continue as the main loop advances. Waits, scaling and movement are covered, as
 * is what ends a routine early. The order of letters within a frame shows the order of its phases:
 * fixed step, update, end of frame.
 */
#include "core/BehaviourExtensions.h"
#include "core/FloatEaserExtensions.h"
#include "core/VectorEaserExtensions.h"
#include "engine/Console.h"
#include "engine/MainLoop.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

// The name of this class is part of the warning that RefusesAnInactiveOwner expects.
class Goat : public Component {};

// Each frame lasts exactly one fixed step, which comes before the frame's update.
struct RoutineTest : testing::Test {
    Scene scene;
    MainLoop loop{scene};
    Goat& goat = scene.Create("goat").AddComponent<Goat>();
    std::string log;

    std::function<void()> Write(char what) {
        return [this, what] { log += what; };
    }
    // Empties the log as well, so each result holds only the letters of its own frame, plus those
    // written since the log was last emptied.
    std::string LogOfFrame() {
        loop.RunFrame(MainLoop::FixedDelta);
        return std::exchange(log, {});
    }
};

TEST_F(RoutineTest, CallsBackAfterItsWait) {
    int steps = 0;
    BehaviourExtensions::InUpdates(goat, 0, Write('0'));
    BehaviourExtensions::InFixedUpdates(goat, 0, Write('1'));
    BehaviourExtensions::WaitUntilFixed(goat, [] { return true; }, Write('2'));
    EXPECT_EQ(std::exchange(log, {}), "012") << "callbacks without a wait must run immediately";

    BehaviourExtensions::OnEndOfFrame(goat, Write('e'));
    BehaviourExtensions::InSeconds(goat, 0, Write('s'));
    BehaviourExtensions::OnUpdate(goat, Write('u'));
    BehaviourExtensions::InUpdates(goat, 2, Write('U'));
    BehaviourExtensions::OnFixedUpdate(goat, Write('f'));
    BehaviourExtensions::InFixedUpdates(goat, 3, Write('F'));
    // The condition is checked once at the start and once per fixed step, so it sees 0, 1 and 2
    // and is true in the second frame.
    BehaviourExtensions::WaitUntilFixed(goat, [&steps] { return steps++ == 2; }, Write('w'));
    // 3.5 frames are not over after the third frame, so the callback comes in the fourth.
    BehaviourExtensions::InSeconds(goat, 3.5f * MainLoop::FixedDelta, Write('S'));
    // An empty callback must be accepted.
    BehaviourExtensions::OnUpdate(goat, {});
    EXPECT_EQ(LogOfFrame(), "fsue");
    EXPECT_EQ(LogOfFrame(), "wU");
    EXPECT_EQ(LogOfFrame(), "F");
    EXPECT_EQ(LogOfFrame(), "S");
}

TEST_F(RoutineTest, RefusesAnInactiveOwner) {
    std::vector<std::string> console;
    const Subscription subscription =
        Console::OnLine().Add([&](Console::Severity, std::string_view line) { console.emplace_back(line); });
    goat.SetEnabled(false);
    EXPECT_FALSE(BehaviourExtensions::InUpdates(goat, 0, Write('x')).IsRunning());
    EXPECT_EQ(console, std::vector<std::string>{"warn: [Goat] Not active and enabled, cannot run Coroutine"});
    goat.SetEnabled(true);
    // The refused routine is dropped, not postponed until the owner is enabled again.
    EXPECT_EQ(LogOfFrame(), "");
}

TEST_F(RoutineTest, WaitsForAll) {
    std::vector<Routine> routines;
    routines.push_back(Wait::ForUpdates(2, Write('2')));
    routines.push_back(Wait::ForUpdates(0, Write('0')));
    routines.push_back(Wait::ForUpdates(1, Write('1')));
    Routine all = BehaviourExtensions::WaitAllCoroutine(&goat, Write('.'), std::move(routines));
    EXPECT_EQ(log, "") << "nothing may run before the routine is started";
    goat.StartRoutine(std::move(all));
    // The routines run side by side: the one without a wait finishes during the start, although it
    // is second in the list.
    EXPECT_EQ(std::exchange(log, {}), "0");
    EXPECT_EQ(LogOfFrame(), "1");
    EXPECT_EQ(LogOfFrame() + LogOfFrame(), "2.");
}

TEST_F(RoutineTest, ScalesFrameByFrame) {
    SceneObject& object = goat.Owner();
    // Lasts two frames, so the scale is 0.5 after the first and 1 after the second.
    const FloatEaser easer(0, 1, 2 * MainLoop::FixedDelta, EaseFunction::Linear);
    FloatEaserExtensions::AnimateScale(goat, object, easer, [this](float) { log += 'u'; }, Write('.'));
    EXPECT_EQ(object.scale, (Vector3{1, 1, 1})) << "the first value must be applied in the next frame";
    EXPECT_EQ(LogOfFrame(), "u");
    EXPECT_EQ(object.scale, (Vector3{0.5f, 0.5f, 0.5f}));
    EXPECT_EQ(LogOfFrame(), "u.");
    EXPECT_EQ(object.scale, (Vector3{1, 1, 1}));

    // Without a duration, the end value and the final callback come at once, and the callback for
    // each update is skipped.
    const FloatEaser jump(0, 3, 0, EaseFunction::Linear);
    FloatEaserExtensions::AnimateScale(goat, object, jump, [this](float) { log += 'u'; }, Write('.'));
    EXPECT_EQ(log, ".");
    EXPECT_EQ(object.scale, (Vector3{3, 3, 3}));
}

TEST_F(RoutineTest, MovesStepByStep) {
    SceneObject& object = goat.Owner();
    // The duration counts fixed steps here, not seconds: two steps for a distance of 2 move the
    // object by 1 each. The final callback comes one step after the last position.
    const VectorEaser easer({}, {2, 0, 0}, 2, EaseFunction::Linear);
    VectorEaserExtensions::AnimatePosition(goat, easer, VectorEaserExtensions::Pace::FixedSteps, Write('.'));
    EXPECT_EQ(object.Position().x, 1) << "the first position must be applied immediately";
    EXPECT_EQ(LogOfFrame(), "");
    EXPECT_EQ(object.Position().x, 2);
    EXPECT_EQ(LogOfFrame(), ".");
}

TEST_F(RoutineTest, DestroyingTheObjectEndsItsAnimations) {
    SceneObject& kid = scene.Create("kid");
    const VectorEaser to({}, {2, 0, 0}, 2, EaseFunction::Linear);
    const VectorEaser fro({2, 0, 0}, {}, 2, EaseFunction::Linear);
    const RoutineHandle loopHandle = goat.StartRoutine(VectorEaserExtensions::AnimateLoopRoutine(
        to, fro, &kid, [this](Vector3 position) { log += std::to_string(static_cast<int>(position.x)); }));
    for (int i = 0; i < 5; ++i)
        loop.RunFrame(MainLoop::FixedDelta);
    // The start gives 1 and the five frames give 2, 1, 0, 1, 2. The ends 2 and 0 are not repeated
    // when the direction changes.
    EXPECT_EQ(std::exchange(log, {}), "121012");

    const RoutineHandle handles[] = {
        loopHandle,
        VectorEaserExtensions::AnimateLocalPosition(goat, kid, to, Write('v')),
        FloatEaserExtensions::AnimateScale(goat, kid, FloatEaser(0, 1, 1, EaseFunction::Linear), {}, Write('f')),
    };
    // The goat that runs these routines stays alive. Losing the animated object is enough to end
    // all three, and their final callbacks are not called.
    scene.Destroy(kid);
    EXPECT_EQ(LogOfFrame(), "");
    for (const RoutineHandle& handle : handles)
        EXPECT_FALSE(handle.IsRunning());
}

} // namespace
} // namespace warren
