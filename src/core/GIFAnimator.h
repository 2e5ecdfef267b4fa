#pragma once

#include "core/FrameSequence.h"
#include "engine/RecordFwd.h"
#include "engine/Rect.h"

#include <functional>
#include <optional>
#include <string_view>

namespace warren {

class SpriteCache;
struct Sprite;
struct SpriteAtlas;

// Stored next to the sprites of a sequence, in "Sprites/GIFSpriteSheets/NAME.gif.json".
struct GIFData {
    float timePerFrame = 0; // in seconds
};

// Plays a sequence of sprites: those of the folder "Sprites/GIFSpriteSheets/NAME", sorted by name.
class GIFAnimator {
public:
    std::optional<FrameSequence> state;

    explicit GIFAnimator(const SpriteCache& sprites) : _sprites(sprites) {}

    // If there is no such sequence, logs an error, changes nothing and returns false.
    bool LoadGIF(std::string_view gifName);

    // Plays from the beginning. Does nothing if no sequence is loaded.
    void Play(bool loop, std::function<void()> onComplete = {});

    // For a time beyond the end, shows the last sprite.
    void SetAnimationTime(float animationTime);
    void SetTimeScale(float timeScale);

    // Call this once per drawn frame. It never skips a sprite.
    void Update(float seconds);

    // Null before Play().
    const Sprite* CurrentSprite() const;

    // The area that contains all sprites of the sequence, which have different sizes because each was trimmed.
    Rect Bounds() const { return _bounds; }

private:
    const SpriteCache& _sprites;
    const SpriteAtlas* _frames = nullptr;
    Rect _bounds;
    float _timePerFrame = 0;
};

template<> Record<GIFData> Describe();

} // namespace warren
