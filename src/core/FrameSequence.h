#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <utility>

namespace warren {

// Which of several pictures is shown, and since when.
struct FrameSequence {
    int currentFrameIndex = 0;
    int framesCount = 0;
    float timePerFrame = 0;  // in seconds
    float lastFrameTime = 0; // in seconds, since it or its last loop began
    bool loop = false;
    float timeScale = 1;
    bool isComplete = false;
    std::function<void()> onComplete;

    // A time beyond the end leads to the last frame.
    void SetTime(float time) {
        lastFrameTime = time;
        // Held against the end before it becomes a whole number: a file may say 0 seconds a frame.
        const float frame = time > 0 ? std::min(time / timePerFrame, static_cast<float>(framesCount - 1)) : 0;
        currentFrameIndex = static_cast<int>(std::max(frame, 0.f));
    }
};

// Every drawn frame; never passes over a picture. True when another one is due. What is told of the end may put another
// sequence in the place of this one, or none.
template<class Sequence> bool Advance(std::optional<Sequence>& sequence, float seconds) {
    if (!sequence || sequence->framesCount < 2 || sequence->isComplete)
        return false;
    const bool isDue =
        sequence->lastFrameTime >= sequence->timePerFrame * static_cast<float>(sequence->currentFrameIndex + 1);
    if (isDue) {
        if (sequence->currentFrameIndex + 1 < sequence->framesCount) {
            ++sequence->currentFrameIndex;
        } else if (sequence->loop) {
            sequence->currentFrameIndex = 0;
            sequence->lastFrameTime = 0;
        } else {
            sequence->isComplete = true;
            if (const auto onComplete = std::exchange(sequence->onComplete, {}))
                onComplete();
        }
    }
    if (sequence)
        sequence->lastFrameTime += seconds * sequence->timeScale;
    return isDue && sequence;
}

} // namespace warren
