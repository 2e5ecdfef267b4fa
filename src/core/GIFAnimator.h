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

// What is written beside the pictures of a sequence, in "Sprites/GIFSpriteSheets/NAME.gif.json".
struct GIFData {
    float timePerFrame = 0; // in seconds
};

// Plays a sequence of whole pictures: those of the folder "Sprites/GIFSpriteSheets/NAME", in the order of their names.
class GIFAnimator {
public:
    std::optional<FrameSequence> state;

    explicit GIFAnimator(const SpriteCache& sprites) : _sprites(sprites) {}

    // False, with nothing changed, when there is no such sequence, which is reported.
    bool LoadGIF(std::string_view gifName);

    // From the beginning. Nothing before a sequence is loaded.
    void Play(bool loop, std::function<void()> onComplete = {});

    // A time beyond the end shows the last picture.
    void SetAnimationTime(float animationTime);
    void SetTimeScale(float timeScale);

    // Every drawn frame; never passes over a picture.
    void Update(float seconds);

    // Null before it plays.
    const Sprite* CurrentSprite() const;

    // The room that all its pictures need together: each has lost its own empty rim.
    Rect Bounds() const { return _bounds; }

private:
    const SpriteCache& _sprites;
    const SpriteAtlas* _frames = nullptr;
    Rect _bounds;
    float _timePerFrame = 0;
};

template<> Record<GIFData> Describe();

} // namespace warren
