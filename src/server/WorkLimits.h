#pragma once

#include "server/FairSemaphore.h"

#include <algorithm>
#include <thread>

namespace warren {

// How many requests at a time may do work that takes much time or memory.
struct WorkLimits {
    FairSemaphore passwords{std::max(1U, std::thread::hardware_concurrency() / 2)}; // hashing one takes 40 ms and 16 MB
    FairSemaphore uploads{4};                                                       // receiving a body above 512 kB
    FairSemaphore longTexts{2}; // parsing and storing more than 128 kB, which takes six times as much memory
    FairSemaphore levels{1};    // parsing a level's content

    // Refuses all requests that wait for one of these limits, now or later.
    void Stop() {
        for (FairSemaphore* each : {&passwords, &longTexts, &levels})
            each->Stop();
    }
};

} // namespace warren
