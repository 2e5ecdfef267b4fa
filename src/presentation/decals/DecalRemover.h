#pragma once

#include "presentation/decals/Decal.h"

#include <span>
#include <vector>

namespace warren {

// Keeps what is burnt into the ground, and bounds it: where there is too much, the oldest fades.
class DecalRemover {
public:
    static constexpr float FadeSeconds = 2;

    int maxObjectsPerEntity = 3;
    int maxObjectsGlobal = 60;

    void TrackDecal(const Decal& decal);
    // With all of its group.
    void RemoveDecal(const Decal& decal);
    // At once.
    void RemoveDecalsOn(const LevelEntity& ground);
    void Clear() { _decals.clear(); }

    void Advance(float seconds);

    std::span<const Decal> Decals() const { return _decals; }

private:
    void RemoveExcessDecals();

    std::vector<Decal> _decals; // oldest first
    bool _hasNewDecals = false;
};

} // namespace warren
