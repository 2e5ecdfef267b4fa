/*
 * Checks the life cycle of scene objects and of the routines they run. Tests build a scene,
 * advance it by hand with RunFrame(), whose argument is the frame's duration in seconds, and
 * compare the log that hooks and routines have written. The log thus proves both what ran and in
 * which order. Destroying objects or replacing the scene is requested at one moment and completed
 * within a frame, so most tests run a frame before they look at the result.
 */
#include "engine/Console.h"
#include "engine/MainLoop.h"
#include "engine/Task.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <stdexcept>

namespace warren {
namespace {

using Log = std::vector<std::string>;

// Logs its hooks under the name of its object and lets a test inject code into two of them. With a
// null log it is silent, which tests of routines use to keep the log for the routine's own lines.
class Actor : public Component {
public:
    std::function<void(Actor&)> onUpdate;
    std::function<void(Actor&)> onDisable;
    Log* log = nullptr;

    void OnStart() override { Write("start"); }
    void Update() override {
        Write("update");
        if (onUpdate)
            onUpdate(*this);
    }
    void OnDisable() override {
        Write("disable");
        if (onDisable)
            onDisable(*this);
    }
    void OnDestroy() override { Write("destroy"); }

private:
    void Write(const std::string& what) const {
        if (log)
            log->push_back(Owner().name + " " + what);
    }
};

struct SceneTest : testing::Test {
    // Declared before the scene and therefore destroyed after it, so hooks and routine locals can
    // still write to it during the cleanup.
    Log log;
    Scene scene;
    MainLoop loop{scene};

    Actor& Add(const std::string& name, SceneObject* parent = nullptr) {
        Actor& actor = scene.Create(name, parent).AddComponent<Actor>();
        actor.log = &log;
        return actor;
    }
};

TEST_F(SceneTest, DestroyEndsReferencesAtOnceAndRunsHooksLater) {
    Actor& parent = Add("parent");
    Actor& child = Add("child", &parent.Owner());
    const Ref<Actor> toChild = &child;
    // Destroying the child twice must not run its hooks twice. The child gets no update, as it is
    // destroyed before its turn, and its hooks run before those of its parent.
    parent.onUpdate = [&](Actor&) {
        scene.Destroy(child.Owner());
        scene.Destroy(parent.Owner());
        scene.Destroy(child.Owner());
        EXPECT_FALSE(toChild);
        EXPECT_TRUE(scene.FindAll<Actor>(true).empty());
    };
    loop.RunFrame(0);
    EXPECT_EQ(log, (Log{"parent start", "child start", "parent update", "child disable", "child destroy",
                        "parent disable", "parent destroy"}));
    EXPECT_TRUE(scene.Roots().empty());
}

// If a hook adds components to an object that is being destroyed, the scene must not call them after they were freed.
TEST_F(SceneTest, ComponentsAddedToADestroyedObjectAreDestroyed) {
    Actor& dying = Add("dying");
    std::vector<Ref<Actor>> late;
    dying.onDisable = [&](Actor& self) {
        // Both additions happen during the cleanup: one is a new child, the other a component on
        // the dying object itself.
        late = {&Add("late child", &self.Owner()), &self.Owner().AddComponent<Actor>()};
    };
    loop.RunFrame(0);
    scene.Destroy(dying.Owner());
    loop.RunFrame(0);
    // A second frame would update the late components if the scene still knew them.
    loop.RunFrame(0);
    // Two empty references, so both late actors must be gone.
    EXPECT_EQ(late, std::vector<Ref<Actor>>(2));
    EXPECT_EQ(std::ranges::count(log, "late child update"), 0);
    EXPECT_TRUE(scene.FindAll<Actor>(true).empty());
}

TEST_F(SceneTest, ReferencesDoNotFindNewObjectsInTheSameSlot) {
    const Ref<Actor> old = &Add("old");
    scene.Destroy(old->Owner());
    loop.RunFrame(0);
    // The new object may take the place of the destroyed one. The old reference must stay empty
    // nevertheless.
    Add("new");
    EXPECT_FALSE(old);
}

TEST_F(SceneTest, ObjectsAddedDuringAnUpdateWaitForTheNextOne) {
    Add("first").onUpdate = [this](Actor& first) {
        first.onUpdate = {};
        Add("second");
    };
    loop.RunFrame(0);
    // The second actor is started in the frame in which it was added, but gets its first update in
    // the next one.
    EXPECT_EQ(log, (Log{"first start", "first update", "second start"}));
    log.clear();
    loop.RunFrame(0);
    EXPECT_EQ(log, (Log{"first update", "second update"}));
}

TEST_F(SceneTest, PersistentObjectsSurviveAChangeOfScene) {
    scene.SetPersistent(Add("app").Owner());
    Add("level");
    // The function that fills the new scene is called during the frame, after the old objects have
    // been destroyed.
    scene.ReplaceWith([](Scene& next) { next.Create("menu"); });
    loop.RunFrame(0);
    ASSERT_EQ(scene.Roots().size(), 2u);
    EXPECT_EQ(scene.Roots()[0]->name, "app");
    EXPECT_EQ(scene.Roots()[1]->name, "menu");
}

TEST_F(SceneTest, AReplacedSceneIsCleanedUpOnce) {
    Actor& level = Add("level");
    Actor& entity = Add("entity", &level.Owner());
    level.onUpdate = [&](Actor&) {
        // The entity is destroyed by itself and also belongs to the scene being replaced, yet its
        // hooks must run once. The second frame below shows that nothing is repeated.
        scene.Destroy(entity.Owner());
        scene.ReplaceWith([this](Scene&) { log.push_back("menu"); });
    };
    log.clear();
    loop.RunFrame(0);
    loop.RunFrame(0);
    EXPECT_EQ(log, (Log{"level start", "entity start", "level update", "entity disable", "entity destroy",
                        "level disable", "level destroy", "menu"}));
}

// The destructor of the local reads the owner through a plain pointer, so the routine's frame has
// to be destroyed while the owner still exists.
Routine Guard(Ref<Actor> owner, Log* log) {
    struct Guarded {
        const Actor* owner;
        Log* log;
        ~Guarded() { log->push_back(owner->Owner().name + " let go"); }
    };
    const Guarded guarded{owner.Get(), log};
    // Longer than the test runs, so the routine ends by being destroyed and not by finishing.
    co_await Seconds{60};
}

TEST_F(SceneTest, LocalsOfARoutineAreDestroyedBeforeItsOwner) {
    Actor& owner = Add("owner");
    owner.log = nullptr;
    owner.StartRoutine(Guard(&owner, &log));
    loop.RunFrame(0);
    scene.ReplaceWith([](Scene&) {});
    loop.RunFrame(0);
    EXPECT_EQ(log, Log{"owner let go"});
}

Routine Count(int* count) {
    for (;;) {
        co_await NextFixedStep{};
        ++*count;
    }
}

Routine Outer(Log* log) {
    struct Leaves {
        Log* log;
        ~Leaves() { log->push_back("left"); }
    };
    const Leaves leaves{log};
    // Takes the log as a parameter instead of capturing it. Parameters are copied into the
    // coroutine's frame, whereas captures stay in the lambda object.
    const auto inner = [](Log* writes) -> Routine {
        writes->push_back("inner");
        co_await NextFrame{};
        writes->push_back("inner ends");
    };
    co_await inner(log);
    co_await Seconds{1};
    log->push_back("after a second");
    co_await NextFrame{};
    log->push_back("never");
}

TEST_F(SceneTest, NestedRoutinesEndWithTheirOwner) {
    Actor& owner = Add("owner");
    owner.log = nullptr;
    const RoutineHandle routine = owner.StartRoutine(Outer(&log));
    // The routine has already run up to its first wait when it was started. This frame ends the
    // inner routine and also resumes the outer one, which then starts to wait for a second.
    loop.RunFrame(0.5f);
    EXPECT_EQ(log, (Log{"inner", "inner ends"}));
    loop.RunFrame(0.5f);
    loop.RunFrame(0.5f);
    EXPECT_EQ(log.back(), "after a second");
    // The routine is now waiting for the next frame. It must be destroyed before it is resumed, so
    // its last line is the one from the destructor of its local.
    scene.Destroy(owner.Owner());
    loop.RunFrame(0.5f);
    EXPECT_EQ(log.back(), "left");
    EXPECT_FALSE(routine.IsRunning());
}

TEST_F(SceneTest, DeactivatingAnObjectStopsItsRoutinesForGood) {
    Actor& owner = Add("owner");
    int count = 0;
    owner.log = nullptr;
    owner.StartRoutine(Count(&count));
    // Two and a half steps of time give two whole steps.
    loop.RunFrame(MainLoop::FixedDelta * 2.5f);
    EXPECT_EQ(count, 2);
    owner.Owner().SetActive(false);
    // Activating the object again must not revive the routine, so the count stays at 2.
    owner.Owner().SetActive(true);
    loop.RunFrame(MainLoop::FixedDelta * 2.5f);
    EXPECT_EQ(count, 2);
}

template<class T> Routine Await(Log* log, Task<T> task) {
    log->push_back("asks");
    [[maybe_unused]] const T response = co_await std::move(task);
    // The choice is made at compile time, because an int has no Error() and the other branch
    // wouldn't compile for it.
    if constexpr (std::is_same_v<T, int>)
        log->push_back(std::to_string(response));
    else
        log->push_back(response ? "fine" : response.Error());
}

TEST_F(SceneTest, RoutinesCanAwaitTasks) {
    Actor& owner = Add("owner");
    owner.log = nullptr;
    TaskSource<int> first;
    TaskSource<int> second;
    owner.StartRoutine(Await(&log, first.GetTask()));
    owner.StartRoutine(Await(&log, second.GetTask()));
    loop.RunFrame(0);
    first.Complete(7);
    // A task keeps its first result, so the 8 is ignored.
    first.Complete(8);
    loop.RunFrame(0);
    EXPECT_EQ(log, (Log{"asks", "asks", "7"}));
    scene.Destroy(owner.Owner());
    // The routine waiting for this task is gone with its owner, so the 9 must reach nobody.
    second.Complete(9);
    loop.RunFrame(0);
    EXPECT_EQ(log.back(), "7");
}

TEST_F(SceneTest, DestroyingATaskSourceCancelsTheTask) {
    Actor& owner = Add("owner");
    owner.log = nullptr;
    // Optional, so that the test can destroy the source while the routine is still waiting for its
    // task.
    std::optional<TaskSource<Result<int>>> request(std::in_place);
    std::optional<TaskSource<int>> question(std::in_place);
    owner.StartRoutine(Await(&log, request->GetTask()));
    const RoutineHandle asking = owner.StartRoutine(Await(&log, question->GetTask()));
    request.reset();
    question.reset();
    loop.RunFrame(0);
    EXPECT_EQ(log, (Log{"asks", "asks", "cancelled"}));
    EXPECT_FALSE(asking.IsRunning()) << "a cancelled task that can't return a failure must end the routine";
}

Task<int> Fail() {
    throw std::runtime_error("out of carrots");
    // Never reached, but it makes the function a coroutine. Without it the exception would be
    // thrown straight at the caller instead of being handled by the task.
    co_return 0;
}

TEST_F(SceneTest, UnhandledErrorsAreLoggedOnce) {
    const Subscription console =
        Console::OnLine().Add([this](Console::Severity, std::string_view line) { log.emplace_back(line); });
    const std::string line = "Uncaught error: out of carrots";
    (void)Fail();
    // Also empties the log for the second half, in which a routine awaits the failing task.
    EXPECT_EQ(std::exchange(log, {}), Log{line});

    Actor& owner = Add("owner");
    owner.log = nullptr;
    owner.StartRoutine(Await(&log, Fail()));
    EXPECT_EQ(log, (Log{"asks", line})) << "the error must be logged for the routine, but not again for the task";
}

Routine WaitAs(Log* log, RealSeconds real, Seconds game, FixedSteps steps) {
    co_await real;
    log->push_back("real");
    co_await game;
    log->push_back("game");
    co_await steps;
    log->push_back("steps");
}

TEST_F(SceneTest, RealTimeContinuesInAPause) {
    Actor& owner = Add("owner");
    owner.log = nullptr;
    owner.StartRoutine(WaitAs(&log, 1, 0.5f, 3));
    // Game time stands still now. The real wait of 1 second ends in the first frame, but the
    // second frame brings the game wait no further.
    scene.clock.timeScale = 0;
    loop.RunFrame(1);
    loop.RunFrame(1);
    EXPECT_EQ(log, Log{"real"});
    scene.clock.timeScale = 1;
    loop.RunFrame(0.5f);
    EXPECT_EQ(log.back(), "game");
    // The last wait needs three steps, so two are not enough and the one after them ends it.
    loop.RunFrame(MainLoop::FixedDelta * 2);
    EXPECT_EQ(log.back(), "game");
    loop.RunFrame(MainLoop::FixedDelta);
    EXPECT_EQ(log.back(), "steps");
}

TEST_F(SceneTest, DropsStepsAfterALongFrame) {
    Actor& owner = Add("owner");
    int count = 0;
    owner.log = nullptr;
    owner.StartRoutine(Count(&count));
    // A minute holds far more steps than a frame may run. The surplus is dropped, so the count is
    // exactly the maximum.
    loop.RunFrame(60);
    EXPECT_EQ(count, MainLoop::MostStepsInFrame);
    loop.RunFrame(1e6f);
    EXPECT_LE(scene.clock.unscaledDelta, 10) << "a longer delta would block code that advances in small steps";
}

} // namespace
} // namespace warren
