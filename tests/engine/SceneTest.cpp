#include "engine/MainLoop.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

using Log = std::vector<std::string>;

class Actor : public Component {
public:
    std::function<void(Actor&)> onUpdate;
    Log* log = nullptr;

    void OnStart() override { Write("start"); }
    void Update() override {
        Write("update");
        if (onUpdate)
            onUpdate(*this);
    }
    void OnDisable() override { Write("disable"); }
    void OnDestroy() override { Write("destroy"); }

private:
    void Write(const std::string& what) const {
        if (log)
            log->push_back(Owner().name + " " + what);
    }
};

struct SceneTest : testing::Test {
    Log log;
    Scene scene;
    MainLoop loop{scene};

    Actor& Add(const std::string& name, SceneObject* parent = nullptr) {
        Actor& actor = scene.Create(name, parent).AddComponent<Actor>();
        actor.log = &log;
        return actor;
    }
};

TEST_F(SceneTest, DestroyedObjectsAreGoneForOthersAtOnceAndAreToldOnceAtTheEnd) {
    Actor& parent = Add("parent");
    Actor& child = Add("child", &parent.Owner());
    const Ref<Actor> toChild = &child;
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

TEST_F(SceneTest, ReferencesDoNotSeeTheNextObjectInTheSlot) {
    const Ref<Actor> old = &Add("old");
    scene.Destroy(old->Owner());
    loop.RunFrame(0);
    Add("new");
    EXPECT_FALSE(old);
}

TEST_F(SceneTest, ObjectsAddedDuringAnUpdateJoinTheNextOne) {
    Add("first").onUpdate = [this](Actor& first) {
        first.onUpdate = {};
        Add("second");
    };
    loop.RunFrame(0);
    EXPECT_EQ(log, (Log{"first start", "first update", "second start"}));
    log.clear();
    loop.RunFrame(0);
    EXPECT_EQ(log, (Log{"first update", "second update"}));
}

TEST_F(SceneTest, PersistentObjectsSurviveAChangeOfScene) {
    scene.SetPersistent(Add("app").Owner());
    Add("level");
    scene.ReplaceWith([](Scene& next) { next.Create("menu"); });
    loop.RunFrame(0);
    ASSERT_EQ(scene.Roots().size(), 2u);
    EXPECT_EQ(scene.Roots()[0]->name, "app");
    EXPECT_EQ(scene.Roots()[1]->name, "menu");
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

TEST_F(SceneTest, RoutinesWaitInsideEachOtherAndDieWithTheirOwner) {
    Actor& owner = Add("owner");
    owner.log = nullptr;
    const RoutineHandle routine = owner.StartRoutine(Outer(&log));
    loop.RunFrame(0.5f);
    EXPECT_EQ(log, (Log{"inner", "inner ends"}));
    loop.RunFrame(0.5f);
    loop.RunFrame(0.5f);
    EXPECT_EQ(log.back(), "after a second");
    scene.Destroy(owner.Owner());
    loop.RunFrame(0.5f);
    EXPECT_EQ(log.back(), "left");
    EXPECT_FALSE(routine.IsRunning());
}

TEST_F(SceneTest, RoutinesStopWithTheirObjectAndDoNotGoOnWhenItReturns) {
    Actor& owner = Add("owner");
    int count = 0;
    owner.log = nullptr;
    owner.StartRoutine(Count(&count));
    loop.RunFrame(MainLoop::FixedDelta * 2.5f);
    EXPECT_EQ(count, 2);
    owner.Owner().SetActive(false);
    owner.Owner().SetActive(true);
    loop.RunFrame(MainLoop::FixedDelta * 2.5f);
    EXPECT_EQ(count, 2);
}

TEST_F(SceneTest, ALongPauseIsNotCaughtUp) {
    Actor& owner = Add("owner");
    int count = 0;
    owner.log = nullptr;
    owner.StartRoutine(Count(&count));
    loop.RunFrame(60);
    EXPECT_EQ(count, MainLoop::MostStepsInFrame);
}

} // namespace
} // namespace warren
