// A small scene that prints its events in the order in which they happen.

#include "engine/Event.h"
#include "engine/MainLoop.h"
#include "engine/Task.h"

#include <cstdio>

using namespace warren;

namespace {

void Say(const SceneObject& object, const char* what) {
    std::printf("%s: %s\n", object.name.c_str(), what);
}

// Each callback prints a line with the owner's name, so the output shows how the engine
// interleaves the callbacks of several objects.
class Diary : public Component {
public:
    void OnCreate() override { Say(Owner(), "create"); }
    void OnEnable() override { Say(Owner(), "enable"); }
    void OnStart() override { Say(Owner(), "start"); }
    void FixedUpdate() override { Say(Owner(), "fixed step"); }
    void Update() override { Say(Owner(), "update"); }
    void LateUpdate() override { Say(Owner(), "late update"); }
    void OnDisable() override { Say(Owner(), "disable"); }
    void OnDestroy() override { Say(Owner(), "destroy"); }
};

// Replaces only `Update`; the inherited callbacks still print, so the end of the object shows up
// as well.
class DestroysItself : public Diary {
public:
    void Update() override {
        // The first update makes the age 1 and only prints. The second makes it 2 and destroys the
        // owner.
        if (++_age < 2) {
            Say(Owner(), "update");
            return;
        }
        Say(Owner(), "update, and destroys itself");
        GetScene().Destroy(Owner());
    }

private:
    int _age = 0;
};

class WaitsForever : public Component {
public:
    void OnStart() override { StartRoutine(CountFrames(this)); }

private:
    // The loop in `CountFrames` has no exit, so this destructor runs only when the routine itself
    // is destroyed. Its line in the output marks that moment.
    struct Farewell {
        ~Farewell() { std::printf("routine: ends with its owner\n"); }
    };

    // The routine holds a plain pointer to its component and reads it after each wait, so it must
    // not be resumed once the component is gone.
    static Routine CountFrames(WaitsForever* self) {
        const Farewell farewell;
        for (int frame = 0;; ++frame) {
            std::printf("routine: %s waits, frame %d\n", self->Owner().name.c_str(), frame);
            co_await NextFrame{};
        }
    }
};

// Both parameters are taken by value, so they live in the coroutine while it waits, after the
// caller's expression has ended.
Task<int> Fetch(Task<int> request, Ref<SceneObject> requester) {
    const int answer = co_await request;
    // Checked after the wait and not before, because the requester may have been destroyed in the
    // meantime.
    if (requester)
        Say(*requester, "answer");
    else
        std::printf("an answer came, and nobody waits for it\n");
    co_return answer;
}

} // namespace

int main() {
    Scene scene;
    MainLoop loop(scene);
    loop.draw = [] { std::printf("draw\n"); };

    auto family = std::make_unique<SceneObject>("parent");
    family->AddComponent<Diary>();
    family->AddChild(std::make_unique<SceneObject>("child")).AddComponent<Diary>();
    SceneObject& parent = scene.Add(std::move(family));
    // Separates the callbacks that run inside `Add` from those that wait for the first frame.
    std::printf("caller: configures\n");

    std::printf("\n-- frame 1\n");
    // Passes the time of one fixed step. The later frames pass 0, so they add no time towards
    // another.
    loop.RunFrame(MainLoop::FixedDelta);

    SceneObject& mayfly = scene.Create("mayfly");
    mayfly.AddComponent<WaitsForever>();
    mayfly.AddComponent<DestroysItself>();
    parent.SetActive(false);

    TaskSource<int> request;
    // The request stays open during frames 2 and 3, in which the mayfly reaches its second update
    // and destroys itself. The answer therefore comes when the requester is gone.
    const Task<int> fetched = Fetch(request.GetTask(), &mayfly);

    Event<> rang;
    Subscription once;
    // The listener ends its own subscription while the event is being raised. `once` is captured
    // by reference, because it gets its value only after `Add` has returned, and it must outlive
    // the listener's calls.
    once = rang.Add([&once] {
        std::printf("listener: heard it, and leaves\n");
        once.End();
    });

    std::printf("\n-- frame 2\n");
    loop.RunFrame(0);

    std::printf("\n-- frame 3\n");
    loop.RunFrame(0);

    std::printf("\n-- afterwards\n");
    request.Complete(1);
    // Raised twice to show that a listener that has left isn't called again.
    rang.Raise();
    rang.Raise();
}
