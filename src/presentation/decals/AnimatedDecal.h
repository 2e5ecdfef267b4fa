#pragma once

#include "engine/graphics/DrawList.h"
#include "engine/rig/Rig.h"

#include <optional>
#include <span>
#include <string_view>

namespace warren {

// A small figure in the liquid or on the ground that isn't an entity. Plays the animations "spawn", "idle" and "death"
// if its rig has them, and then ends.
class AnimatedDecal {
public:
    Vector2 position;
    Vector2 drift; // tiles per second
    DrawOrder order;
    Color color = White;
    bool isMirrored = false;
    bool idlesForever = false;

    // Starts the animations. Can be called again, also with another rig. With a `startProgress` of 0.5 or more, begins
    // in the middle of "idle".
    void PlayAnimationSequence(const RigData& rig, std::string_view skin, float startProgress = 0);
    bool HasEnded() const { return !_animation; }

    // Ends "idle" early, and plays "death".
    void PlayDeathAnimation();
    bool IsDying() const { return _part == Dying; }

    void Advance(float seconds);
    void Draw(DrawList& list);

private:
    enum Part : size_t { Spawning, Idling, Dying, PartCount };

    void PlayFrom(size_t part);

    std::optional<Rig> _rig;
    size_t _part = 0; // index of the current animation
    const RigAnimation* _animation = nullptr;
    float _time = 0;
};

} // namespace warren
