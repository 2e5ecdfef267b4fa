/*
 * Plays the pictures of a sprite atlas in order, at the pace given by a JSON file of the same
 * name. LoadGIF() must succeed before Play() has any effect. Play() creates the state, Update()
 * moves it on by at most one frame per call, and CurrentSprite() turns its index into a picture,
 * or null without a state.
 */
#include "presentation/sprites/GIFAnimator.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "engine/RecordJson.h"
#include "engine/Resources.h"
#include "engine/graphics/SpriteCache.h"

#include <algorithm>
#include <utility>

namespace warren {

template<> Record<GIFData> Describe() {
    return {{"timePerFrame", &GIFData::timePerFrame, Field::Required}};
}

bool GIFAnimator::LoadGIF(std::string_view gifName) {
    const std::string path = "Sprites/GIFSpriteSheets/" + std::string(gifName);
    const SpriteAtlas* frames = _sprites.GetSpriteAtlas(path);
    if (!frames || frames->sprites.empty()) {
        LogError(*this, "there are no pictures in " + path);
        return false;
    }
    std::string json;
    if (const std::error_code error = Resources::Read(path + ".gif.json", json)) {
        LogError(*this, path + ".gif.json: " + error.message());
        return false;
    }
    const Result<GIFData> data = FromJson<GIFData>(json);
    if (!data) {
        LogError(*this, path + ".gif.json: " + data.Error());
        return false;
    }
    // Nothing is assigned until both the pictures and the JSON have been read, so a failed load
    // leaves the former sequence playing. The state goes because its index may lie beyond the end
    // of the new pictures.
    _frames = frames;
    _timePerFrame = data->timePerFrame;
    state.reset();
    return true;
}

int GIFAnimator::FrameCount() const {
    return static_cast<int>(_frames->sprites.size());
}

void GIFAnimator::Play(bool loop, std::function<void()> onComplete) {
    if (_frames)
        state = AnimationState{.loop = loop, .onComplete = std::move(onComplete)};
}

void GIFAnimator::SetAnimationTime(float animationTime) {
    if (!state)
        return;
    state->lastFrameTime = animationTime;
    // Held against the end before it becomes a whole number: a file may say 0 seconds a frame.
    const float last = static_cast<float>(FrameCount() - 1);
    // With 4 frames of 0.1 seconds, a time of 0.25 gives 2.5 and so frame 2, while a time of 9
    // gives 90, which is held at frame 3.
    const float frame = animationTime > 0 ? std::min(animationTime / _timePerFrame, last) : 0;
    state->currentFrameIndex = static_cast<int>(std::max(frame, 0.f));
}

void GIFAnimator::SetTimeScale(float timeScale) {
    if (state)
        state->timeScale = timeScale;
}

void GIFAnimator::Update(float seconds) {
    if (!state || FrameCount() < 2 || state->isComplete)
        return;
    // The time counts from the start of the sequence, not of the frame: at 0.1 seconds per frame,
    // frame 2 ends at 0.3.
    if (state->lastFrameTime >= _timePerFrame * static_cast<float>(state->currentFrameIndex + 1)) {
        if (state->currentFrameIndex + 1 < FrameCount()) {
            ++state->currentFrameIndex;
        } else if (state->loop) {
            state->currentFrameIndex = 0;
            state->lastFrameTime = 0;
        } else {
            // Set before the callback runs, since afterwards `state` may belong to another
            // sequence. The callback is moved out first, so that replacing the state doesn't
            // destroy it while it runs.
            state->isComplete = true;
            // May play another sequence, which takes the place of this one.
            if (const auto onComplete = std::exchange(state->onComplete, {}))
                onComplete();
        }
    }
    // Checked again because the callback may have cleared the state, for example through
    // LoadGIF().
    if (state)
        state->lastFrameTime += seconds * state->timeScale;
}

const Sprite* GIFAnimator::CurrentSprite() const {
    return state ? &_frames->sprites[static_cast<size_t>(state->currentFrameIndex)] : nullptr;
}

} // namespace warren
