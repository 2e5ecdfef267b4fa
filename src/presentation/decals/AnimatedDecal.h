#pragma once

#include "engine/graphics/DrawList.h"
#include "engine/rig/Rig.h"

#include <optional>
#include <span>
#include <string_view>

namespace warren {

// A small figure in the liquid or on the ground that belongs to no entity. It appears, idles and disappears, as far as
// it has animations for that, and has ended then.
class AnimatedDecal {
public:
    Vector2 position;
    Vector2 drift; // tiles a second
    DrawOrder order;
    Color color = White;
    bool isMirrored = false;
    bool idlesForever = false;

    // Played before, it can play again, another figure even. From a progress of one half on it is there already, in
    // the midst of its idling.
    void PlayAnimationSequence(const RigData& rig, std::string_view skin, float startProgress = 0);
    bool HasEnded() const { return !_animation; }

    // Leaves before its time.
    void PlayDeathAnimation();
    bool IsDying() const { return _part == Dying; }

    void Advance(float seconds);
    void Draw(DrawList& list);

private:
    enum Part : size_t { Spawning, Idling, Dying, PartCount };

    void PlayFrom(size_t part);

    std::optional<Rig> _rig;
    size_t _part = 0; // of the sequence
    const RigAnimation* _animation = nullptr;
    float _time = 0;
};

} // namespace warren
