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

// Thrown by `co_await` if a task will never have a result, and the result's type can't hold a Failure. It ends the
// waiting coroutine without an error message.
struct Cancelled : std::exception {
    const char* what() const noexcept override { return "cancelled"; }
};

// Logs an exception that no caller can catch any more.
void LogUncaught(const std::exception_ptr& exception);

struct TaskProgress {
    bool isDone = false;
};

// A coroutine for asynchronous work such as requests and downloads. It starts immediately and runs to its end, even if
// no caller waits for it. It has no owner, so after a wait it must access scene objects through a Ref. Everything runs
// on the main thread. An exception is passed to the coroutine that awaits the task. If none does, the exception is
// logged.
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
    // The task must have finished without an exception.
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

// Completes a task from code that isn't a coroutine, such as a callback. Copies refer to the same task. If the last
// copy is destroyed before Complete(), the task fails as cancelled: with a Failure if T can hold one, otherwise with
// the exception `Cancelled`.
template<class T> class TaskSource {
public:
    Task<T> GetTask() const { return Task<T>(_promise->state); }

    // Only the first call has an effect.
    void Complete(T result) { _promise->SetResult(std::move(result)); }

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
                SetResult(Failure{Cancelled().what()});
            } else {
                state->exception = std::make_exception_ptr(Cancelled());
                state->Finish();
            }
        }

        void SetResult(T result) {
            // Keeps the state alive, because the waiting coroutine may destroy this source.
            const auto completed = state;
            if (completed->isDone)
                return;
            completed->result = std::move(result);
            completed->Finish();
        }
    };

    std::shared_ptr<Promise> _promise = std::make_shared<Promise>();
};

} // namespace warren
