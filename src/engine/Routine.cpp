/*
 * Drives coroutines from the main loop. Start() runs a routine to its first wait, where its
 * promise records in the RunningRoutine what it waits for. Each later pass collects the routines
 * that are due and resumes them. BeginFrame() has to precede a frame's passes, since waits compare
 * against its counter and times. Stopping only sets a flag; DropStopped() releases the routine
 * later.
 */
#include "engine/Routine.h"

#include "engine/Component.h"

namespace warren {

RoutineHandle RoutineScheduler::Start(Component& owner, Routine routine) {
    const auto running = std::make_shared<RunningRoutine>(RunningRoutine{std::move(routine), &owner});
    const Routine::Handle handle = running->routine.Get();
    handle.promise().scheduler = this;
    handle.promise().running = running.get();
    running->innermost = handle;

    _routines.push_back(running);
    Run(*running);
    return RoutineHandle(running);
}

// Marks without erasing, so a routine may call this while it or a pass is running. A routine that
// is executing continues to its next wait.
void RoutineScheduler::StopAll(const Component& owner) {
    for (const auto& running : _routines) {
        if (running->owner == &owner)
            running->isStopped = true;
    }
}

void RoutineScheduler::BeginFrame(double time, double realTime) {
    ++_frame;
    _time = time;
    _realTime = realTime;
}

void RoutineScheduler::WaitFor(RunningRoutine& running, Frames frames) const {
    running.wait = RunningRoutine::Wait::Frame;
    running.earliestFrame = _frame + frames.count;
    running.earliestTime = _time;
    running.earliestRealTime = _realTime;
}

void RoutineScheduler::WaitFor(RunningRoutine& running, FixedSteps steps) const {
    running.wait = RunningRoutine::Wait::FixedStep;
    running.earliestStep = _step + steps.count;
}

void RoutineScheduler::WaitFor(RunningRoutine& running, Seconds time) const {
    // Sets all three frame conditions first, then raises one. Even a wait of 0 seconds therefore
    // lasts until the next frame.
    WaitFor(running, NextFrame{});
    running.earliestTime = _time + time.seconds;
}

void RoutineScheduler::WaitFor(RunningRoutine& running, RealSeconds time) const {
    WaitFor(running, NextFrame{});
    running.earliestRealTime = _realTime + time.seconds;
}

bool RoutineScheduler::IsDue(const RunningRoutine& running, RunningRoutine::Wait pass) const {
    using enum RunningRoutine::Wait;
    // While a routine executes, `wait` still holds its previous condition, and resuming a
    // coroutine that isn't suspended is undefined.
    if (running.isRunning)
        return false;
    // Waits for a routine or a task ignore `pass`, so whichever pass comes first after the end
    // continues them.
    if (running.wait == Routine)
        return !RoutineHandle(running.awaited).IsRunning();
    if (running.wait == Task)
        return running.awaitedTask->isDone;
    if (running.wait != pass)
        return false;
    if (pass == FixedStep)
        return _step >= running.earliestStep;
    return pass != Frame ||
           (_frame >= running.earliestFrame && _time >= running.earliestTime && _realTime >= running.earliestRealTime);
}

void RoutineScheduler::Resume(RunningRoutine::Wait pass) {
    DropStopped();

    // Collecting before running keeps the loop valid when a routine starts another, which changes
    // `_routines`. Taking `_due` reuses its memory and leaves a nested call its own empty list.
    std::vector<std::shared_ptr<RunningRoutine>> due = std::exchange(_due, {});
    for (const auto& running : _routines) {
        if (IsDue(*running, pass))
            due.push_back(running);
    }
    for (const auto& running : due) {
        // A routine resumed earlier in this pass may have stopped this one or destroyed its owner.
        if (!running->isStopped && running->owner)
            Run(*running);
    }
    due.clear();
    _due = std::move(due);
}

void RoutineScheduler::DropStopped() {
    // Keeps the removed routines until the end of the function, because destroying their local variables may start
    // another routine, which changes `_routines`.
    std::vector<std::shared_ptr<RunningRoutine>> dropped;
    for (const auto& running : _routines) {
        running->isStopped = running->isStopped || !running->owner;
        if (running->isStopped)
            dropped.push_back(running);
    }
    if (!dropped.empty())
        std::erase_if(_routines, [](const auto& running) { return running->isStopped; });
}

void RoutineScheduler::Run(RunningRoutine& running) {
    running.isRunning = true;
    // When a nested routine ends, its outer one continues within this same call. So the outermost
    // handle, not `innermost`, tells whether everything is done.
    running.innermost.resume();
    running.isRunning = false;

    const Routine::Handle handle = running.routine.Get();
    if (!handle.done())
        return;
    running.isStopped = true;
    if (handle.promise().exception)
        LogUncaught(handle.promise().exception);
}

} // namespace warren
