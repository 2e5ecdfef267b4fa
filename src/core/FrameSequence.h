#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <utility>

namespace warren {

// The state of a frame-by-frame animation.
struct FrameSequence {
    int currentFrameIndex = 0;
    int framesCount = 0;
    float timePerFrame = 0;  // in seconds
    float lastFrameTime = 0; // in seconds, since the start of the sequence or of the current loop
    bool loop = false;
    float timeScale = 1;
    bool isComplete = false;
    std::function<void()> onComplete;

    // Jumps to this time. For a time beyond the end, shows the last frame.
    void SetTime(float time) {
        lastFrameTime = time;
        // Limits the value before converting it to int, because timePerFrame may be 0 in a file.
        const float frame = time > 0 ? std::min(time / timePerFrame, static_cast<float>(framesCount - 1)) : 0;
        currentFrameIndex = static_cast<int>(std::max(frame, 0.f));
    }
};

// Call this once per drawn frame. It never skips a frame of the sequence. Returns whether the sequence's next frame was
// due. The sequence's onComplete may replace or reset the sequence.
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
