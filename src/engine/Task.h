#pragma once

#include "engine/Result.h"

#include <cassert>
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

namespace warren {

// What a wait throws when the answer will never come and has no form for a failure. Whoever waits ends with it, in
// silence.
struct Cancelled : std::exception {
    const char* what() const noexcept override { return "cancelled"; }
};

// For errors that nobody is left to handle.
void LogUncaught(const std::exception_ptr& exception);

struct TaskProgress {
    bool isDone = false;
};

// A function that waits for answers from outside: requests, downloads. It starts at once, needs no owner and runs to
// its end even when nobody waits for it any more; what it touches after a wait it therefore holds by Ref. Everything
// happens on the main thread. An exception reaches whoever awaits the task; without one it is logged.
template<class T> class [[nodiscard]] Task {
public:
    struct State : TaskProgress {
        std::optional<T> result;
        std::exception_ptr exception;
        std::coroutine_handle<> waiting;

        ~State() {
            if (exception)
                LogUncaught(exception);
        }

        void Finish() {
            isDone = true;
            if (waiting)
                std::exchange(waiting, {}).resume();
        }
    };

    struct promise_type {
        std::shared_ptr<State> state = std::make_shared<State>();

        Task get_return_object() { return Task(state); }
        std::suspend_never initial_suspend() { return {}; }
        std::suspend_never final_suspend() noexcept { return {}; }
        void return_value(T value) {
            state->result = std::move(value);
            state->Finish();
        }
        void unhandled_exception() {
            state->exception = std::current_exception();
            state->Finish();
        }
    };

    bool IsDone() const { return _state->isDone; }
    // Of a task that is done and didn't fail.
    const T& Result() const { return *_state->result; }

    bool await_ready() const { return _state->isDone; }
    void await_suspend(std::coroutine_handle<> waiting) {
        assert(!_state->waiting && "a task has one waiter");
        _state->waiting = waiting;
    }
    T await_resume() {
        if (_state->exception)
            std::rethrow_exception(std::exchange(_state->exception, {}));
        return std::move(*_state->result);
    }

    std::shared_ptr<const TaskProgress> Progress() const { return _state; }

private:
    template<class> friend class TaskSource;

    explicit Task(std::shared_ptr<State> state) : _state(std::move(state)) {}

    std::shared_ptr<State> _state;
};

// The other end of a task whose answer comes from code that is no coroutine. Copies speak for the same task. When the
// last of them goes without an answer, the answer is "cancelled": a failure where T can be one, else a `Cancelled`.
template<class T> class TaskSource {
public:
    Task<T> GetTask() const { return Task<T>(_promise->state); }

    // Only the first answer counts.
    void Complete(T result) { _promise->Answer(std::move(result)); }

private:
    struct Promise {
        std::shared_ptr<typename Task<T>::State> state = std::make_shared<typename Task<T>::State>();

        Promise() = default;
        Promise(const Promise&) = delete;
        Promise& operator=(const Promise&) = delete;
        ~Promise() {
            if (state->isDone)
                return;
            if constexpr (std::is_constructible_v<T, Failure>) {
                Answer(Failure{Cancelled().what()});
            } else {
                state->exception = std::make_exception_ptr(Cancelled());
                state->Finish();
            }
        }

        void Answer(T result) {
            // Whoever waits may drop the source.
            const auto answered = state;
            if (answered->isDone)
                return;
            answered->result = std::move(result);
            answered->Finish();
        }
    };

    std::shared_ptr<Promise> _promise = std::make_shared<Promise>();
};

} // namespace warren
