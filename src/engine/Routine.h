#pragma once

#include "engine/Duration.h"
#include "engine/Object.h"
#include "engine/Task.h"

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <vector>

namespace warren {

class Component;

// A coroutine that can wait for frames, fixed steps, time or a task. It belongs to a component: the main loop resumes
// it, and it ends when the component's object becomes inactive or is destroyed. Pass everything it needs as parameters.
// Never use lambda captures: they would be destroyed at the first wait.
class Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    explicit Routine(Handle handle) : _handle(handle) {}
    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~Routine() {
        if (_handle)
            _handle.destroy();
    }

    Handle Get() const { return _handle; }

private:
    Handle _handle;
};

struct RunningRoutine {
    enum class Wait { Frame, FixedStep, EndOfFrame, Routine, Task };

    Routine routine;
    Ref<Component> owner;
    std::coroutine_handle<> innermost = {}; // the nested routine that is waiting
    Wait wait = Wait::Frame;
    int64_t earliestFrame = 0;
    int64_t earliestStep = 0;
    double earliestTime = 0;
    double earliestRealTime = 0;
    std::weak_ptr<RunningRoutine> awaited = {};
    std::shared_ptr<const TaskProgress> awaitedTask = {};
    bool isRunning = false;
    bool isStopped = false;
};

// Refers to a started routine. The routine continues if the handle is destroyed.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RunningRoutine> running) : _running(std::move(running)) {}

    bool IsRunning() const {
        const auto running = _running.lock();
        return running && !running->isStopped;
    }
    void Stop() {
        if (const auto running = _running.lock())
            running->isStopped = true;
    }

    const std::weak_ptr<RunningRoutine>& Get() const { return _running; }

private:
    std::weak_ptr<RunningRoutine> _running;
};

// A routine can `co_await` these three types, the durations of `Duration.h` (seconds last at least until the next
// frame), a Task, a Routine (which then runs inside this one), and the RoutineHandle of a routine started elsewhere.
struct EndOfFrame {};
struct NextFrame : Frames {
    constexpr NextFrame() : Frames(1) {}
};
struct NextFixedStep : FixedSteps {
    constexpr NextFixedStep() : FixedSteps(1) {}
};

// Runs the routines of one scene. Each Resume function continues the routines that were waiting when it was called, in
// the order in which the routines were started.
class RoutineScheduler {
public:
    // Runs the routine up to its first wait.
    RoutineHandle Start(Component& owner, Routine routine);
    void StopAll(const Component& owner);
    // Deletes routines that were stopped or have lost their owner. This also happens automatically, but perhaps only in
    // the next frame.
    void DropStopped();

    void BeginFrame(double time, double realTime);
    void ResumeAfterUpdate() { Resume(RunningRoutine::Wait::Frame); }
    void ResumeAfterFixedStep() {
        ++_step;
        Resume(RunningRoutine::Wait::FixedStep);
    }
    void ResumeAtEndOfFrame() { Resume(RunningRoutine::Wait::EndOfFrame); }

    void WaitFor(RunningRoutine& running, Frames frames) const;
    void WaitFor(RunningRoutine& running, FixedSteps steps) const;
    void WaitFor(RunningRoutine& running, Seconds time) const;
    void WaitFor(RunningRoutine& running, RealSeconds time) const;

private:
    void Resume(RunningRoutine::Wait pass);
    void Run(RunningRoutine& running);
    bool IsDue(const RunningRoutine& running, RunningRoutine::Wait pass) const;

    std::vector<std::shared_ptr<RunningRoutine>> _routines;
    std::vector<std::shared_ptr<RunningRoutine>> _due;
    int64_t _frame = 0;
    int64_t _step = 0;
    double _time = 0;
    double _realTime = 0;
};

struct Routine::promise_type {
    RoutineScheduler* scheduler = nullptr;
    RunningRoutine* running = nullptr;
    std::coroutine_handle<> outer;
    std::exception_ptr exception;

    struct Finish {
        bool await_ready() noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle finished) noexcept {
            const auto caller = finished.promise().outer;
            return caller ? caller : std::noop_coroutine();
        }
        void await_resume() noexcept {}
    };

    struct Pause {
        bool isOver = false;
        bool await_ready() { return isOver; }
        void await_suspend(std::coroutine_handle<>) {}
        void await_resume() {}
    };

    // Waits for a task. The scheduler checks whether the task is done. The task itself doesn't resume the routine,
    // because the routine may be destroyed before the task ends.
    template<class T> struct TaskResult {
        Task<T> task;
        bool await_ready() { return task.IsDone(); }
        void await_suspend(Handle caller) {
            promise_type& promise = caller.promise();
            promise.running->awaitedTask = task.Progress();
            promise.PauseUntil(RunningRoutine::Wait::Task);
        }
        T await_resume() { return task.await_resume(); }
    };

    struct Nested {
        Routine routine;
        bool await_ready() { return false; }
        Handle await_suspend(Handle caller) {
            promise_type& inner = routine.Get().promise();
            inner.scheduler = caller.promise().scheduler;
            inner.running = caller.promise().running;
            inner.outer = caller;
            return routine.Get();
        }
        void await_resume() {
            if (routine.Get().promise().exception)
                std::rethrow_exception(routine.Get().promise().exception);
        }
    };

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() { return {}; }
    Finish final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { exception = std::current_exception(); }

    Pause await_transform(Frames frames) { return PauseFor(frames, frames.count <= 0); }
    Pause await_transform(FixedSteps steps) { return PauseFor(steps, steps.count <= 0); }
    Pause await_transform(Seconds time) { return PauseFor(time); }
    Pause await_transform(RealSeconds time) { return PauseFor(time); }
    Pause await_transform(EndOfFrame) { return PauseUntil(RunningRoutine::Wait::EndOfFrame); }
    Pause await_transform(const RoutineHandle& other) {
        running->awaited = other.Get();
        return PauseUntil(RunningRoutine::Wait::Routine);
    }
    template<class T> TaskResult<T> await_transform(Task<T> task) { return {std::move(task)}; }
    Nested await_transform(Routine inner) { return {std::move(inner)}; }

private:
    Pause PauseUntil(RunningRoutine::Wait wait) {
        running->innermost = Handle::from_promise(*this);
        running->wait = wait;
        return {};
    }
    template<class Duration> Pause PauseFor(Duration duration, bool isOver = false) {
        running->innermost = Handle::from_promise(*this);
        scheduler->WaitFor(*running, duration);
        return {isOver};
    }
};

} // namespace warren
