#pragma once

#include <cassert>
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <utility>

namespace warren {

// A function that waits for answers from outside: requests, downloads. It starts at once, needs no owner and runs to
// its end even when nobody waits for it any more; what it touches after a wait it therefore holds by Ref. Everything
// happens on the main thread. An exception reaches whoever awaits the task; without one it ends the program.
template<class T> class Task {
public:
    struct State {
        std::optional<T> result;
        std::exception_ptr exception;
        std::coroutine_handle<> waiting;
        bool isDone = false;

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
            if (!state->waiting && state.use_count() == 1)
                std::terminate();
            state->exception = std::current_exception();
            state->Finish();
        }
    };

    bool IsDone() const { return _state->isDone; }
    const T& Result() const { return *_state->result; }

    bool await_ready() const { return _state->isDone; }
    void await_suspend(std::coroutine_handle<> waiting) {
        assert(!_state->waiting && "a task has one waiter");
        _state->waiting = waiting;
    }
    T await_resume() {
        if (_state->exception)
            std::rethrow_exception(_state->exception);
        return std::move(*_state->result);
    }

private:
    template<class> friend class TaskSource;

    explicit Task(std::shared_ptr<State> state) : _state(std::move(state)) {}

    std::shared_ptr<State> _state;
};

// The other end of a task whose answer comes from code that is no coroutine.
template<class T> class TaskSource {
public:
    Task<T> GetTask() const { return Task<T>(_state); }

    void Complete(T result) {
        const auto state = _state;
        state->result = std::move(result);
        state->Finish();
    }

private:
    std::shared_ptr<typename Task<T>::State> _state = std::make_shared<typename Task<T>::State>();
};

} // namespace warren
