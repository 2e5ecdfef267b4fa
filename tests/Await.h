#pragma once

#include "engine/MainLoop.h"
#include "engine/Task.h"

#include <chrono>
#include <stdexcept>
#include <thread>

namespace warren {

// Runs frames until the task is done. Throws after 20 seconds.
template<class T> T Await(MainLoop& loop, const Task<T>& task) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!task.IsDone() && std::chrono::steady_clock::now() < end) {
        loop.RunFrame(0.001f);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    if (!task.IsDone())
        throw std::runtime_error("no answer came");
    return task.Result();
}

} // namespace warren
