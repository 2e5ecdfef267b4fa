/*
 * Loads a sprite atlas with its frame time and plays it through a FrameSequence. Loading stores
 * the atlas, bounds and frame time; Play() builds a new state from them, Update() advances that
 * state, and CurrentSprite() uses its index to pick a sprite from the atlas.
 */
#include "core/GIFAnimator.h"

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

namespace {

// Needs at least one sprite, which LoadGIF() checks first.
Rect BoundsOfAll(const SpriteAtlas& frames) {
    Rect all = frames.sprites.front().bounds;
    for (const Sprite& frame : frames.sprites) {
        // The far edges are taken before x and y move, because the new size is measured from them.
        // Example: x 2 with width 4, joined with x -1 and width 5, keeps the right edge 6 and gets
        // width 7.
        const float xMax = std::max(all.XMax(), frame.bounds.XMax());
        const float yMax = std::max(all.YMax(), frame.bounds.YMax());
        all.x = std::min(all.x, frame.bounds.x);
        all.y = std::min(all.y, frame.bounds.y);
        all.width = xMax - all.x;
        all.height = yMax - all.y;
    }
    return all;
}

} // namespace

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
    // Nothing is assigned until the atlas and the JSON are both read, so a failed load leaves the
    // earlier sequence playing.
    _frames = frames;
    _bounds = BoundsOfAll(*frames);
    _timePerFrame = data->timePerFrame;
    // An index from the old sequence could lie beyond the end of the new one.
    state.reset();
    return true;
}

void GIFAnimator::Play(bool loop, std::function<void()> onComplete) {
    if (!_frames)
        return;
    state.emplace();
    state->framesCount = static_cast<int>(_frames->sprites.size());
    state->timePerFrame = _timePerFrame;
    state->loop = loop;
    state->onComplete = std::move(onComplete);
}

void GIFAnimator::SetAnimationTime(float animationTime) {
    if (state)
        state->SetTime(animationTime);
}

// Call this after Play(), which starts a new state with time scale 1.
void GIFAnimator::SetTimeScale(float timeScale) {
    if (state)
        state->timeScale = timeScale;
}

void GIFAnimator::Update(float seconds) {
    Advance(state, seconds);
}

const Sprite* GIFAnimator::CurrentSprite() const {
    return state ? &_frames->sprites[static_cast<size_t>(state->currentFrameIndex)] : nullptr;
}

} // namespace warren
