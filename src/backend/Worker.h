#pragma once

#include "engine/Task.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace warren {

// A thread for work that would delay a frame, such as encrypting the cache or parsing large responses. Jobs run in the
// order in which they were added, and all are finished before the program ends.
class Worker {
public:
    // Size in bytes from which parsing or compressing a text takes long enough to use the worker.
    static constexpr size_t Large = 32 << 10;

    Worker();
    ~Worker() { Await(); }
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;

    static Worker& Instance();

    // The job must not throw, log, or access main-thread data.
    template<class T> Task<T> Run(std::function<T()> job) {
        const auto source = std::make_shared<TaskSource<T>>();
        const auto result = std::make_shared<std::optional<T>>();
        Add({.run = [job = std::move(job), result] { *result = job(); },
             .tell = [source, result] { source->Complete(std::move(**result)); }});
        return source->GetTask();
    }

    // Completes the tasks of finished jobs. Call it once a frame on the main thread.
    void Deliver();

    // Waits until all jobs are done. Their tasks are completed by the next Deliver().
    void Await();

    // Waits until all jobs are done and their tasks are completed. The program calls it before `main` returns, because
    // objects that the jobs use may be destroyed after that.
    void Finish();

private:
    struct Job {
        std::function<void()> run;
        std::function<void()> tell;
    };

    void Add(Job job);
    void Work();

    std::mutex _mutex;
    std::condition_variable _hasWork;
    std::deque<Job> _waiting;
    std::vector<Job> _done;
    bool _isEnding = false;
    std::thread _thread;
};

} // namespace warren
