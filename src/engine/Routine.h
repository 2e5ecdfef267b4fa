#pragma once

#include "engine/Object.h"

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <vector>

namespace warren {

class Component;

// A function that waits for frames or fixed steps between its lines. It belongs to a component: it steps with the
// main loop and ends, wherever it stands, when the component's object is switched off or destroyed. What it needs is
// passed as parameters, never captured by a lambda, whose captures would be gone after the first wait.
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
    enum class Wait { Frame, FixedStep, EndOfFrame, Routine };

    Routine routine;
    Ref<Component> owner;
    std::coroutine_handle<> innermost = {}; // the nested routine that waits
    Wait wait = Wait::Frame;
    int64_t earliestPass = 0;
    double earliestTime = 0;
    std::weak_ptr<RunningRoutine> awaited = {};
    bool isRunning = false;
    bool isStopped = false;
};

// Names a started routine. Dropping it changes nothing: the routine runs on.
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

// What a routine can wait for, besides another routine (which then runs inside it) and a handle (a routine started
// elsewhere).
struct NextFrame {};
struct NextFixedStep {};
struct EndOfFrame {};
struct Seconds {
    float seconds; // of game time; at least until the next frame
};

// Steps the routines of one scene. A pass resumes, in the order they were started, those that were waiting for it
// when it began.
class RoutineScheduler {
public:
    // Runs the routine up to its first wait.
    RoutineHandle Start(Component& owner, Routine routine);
    void StopAll(const Component& owner);

    void BeginFrame(double time);
    void ResumeAfterUpdate() { Resume(RunningRoutine::Wait::Frame); }
    void ResumeAfterFixedStep() { Resume(RunningRoutine::Wait::FixedStep); }
    void ResumeAtEndOfFrame() { Resume(RunningRoutine::Wait::EndOfFrame); }

    void WaitFor(RunningRoutine& running, RunningRoutine::Wait wait, float seconds = 0) const;

private:
    void Resume(RunningRoutine::Wait pass);
    void Run(RunningRoutine& running);
    void DropStopped();
    bool IsDue(const RunningRoutine& running, RunningRoutine::Wait pass) const;

    std::vector<std::shared_ptr<RunningRoutine>> _routines;
    std::vector<std::shared_ptr<RunningRoutine>> _due;
    int64_t _frame = 0;
    double _time = 0;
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
        bool await_ready() { return false; }
        void await_suspend(std::coroutine_handle<>) {}
        void await_resume() {}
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

    Pause await_transform(NextFrame) { return PauseUntil(RunningRoutine::Wait::Frame); }
    Pause await_transform(NextFixedStep) { return PauseUntil(RunningRoutine::Wait::FixedStep); }
    Pause await_transform(EndOfFrame) { return PauseUntil(RunningRoutine::Wait::EndOfFrame); }
    Pause await_transform(Seconds time) { return PauseUntil(RunningRoutine::Wait::Frame, time.seconds); }
    Pause await_transform(const RoutineHandle& other) {
        running->awaited = other.Get();
        return PauseUntil(RunningRoutine::Wait::Routine);
    }
    Nested await_transform(Routine inner) { return {std::move(inner)}; }

private:
    Pause PauseUntil(RunningRoutine::Wait wait, float seconds = 0) {
        running->innermost = Handle::from_promise(*this);
        scheduler->WaitFor(*running, wait, seconds);
        return {};
    }
};

} // namespace warren
