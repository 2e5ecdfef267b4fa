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

// One thread for what would hold up a frame: sealing and saving the cache, reading large answers. Jobs run one after
// another in the order they came, and all that were given are done before the program ends.
class Worker {
public:
    // Bytes of text from which on reading or packing takes a noticeable part of a millisecond.
    static constexpr size_t Large = 32 << 10;

    Worker();
    ~Worker() { Await(); }
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;

    static Worker& Instance();

    // The job must not throw, nor touch what belongs to the main thread: so it logs nothing.
    template<class T> Task<T> Run(std::function<T()> job) {
        const auto source = std::make_shared<TaskSource<T>>();
        const auto result = std::make_shared<std::optional<T>>();
        Add({.run = [job = std::move(job), result] { *result = job(); },
             .tell = [source, result] { source->Complete(std::move(**result)); }});
        return source->GetTask();
    }

    // On the main thread, once a frame: tells those whose job is done.
    void Deliver();

    // Returns when all jobs are done. Those who wait for them are told later.
    void Await();

    // Returns when all jobs are done and told. The program does it before `main` returns: what a job uses may be
    // destroyed after that.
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
