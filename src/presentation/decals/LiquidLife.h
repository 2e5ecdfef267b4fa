#pragma once

#include "core/Coordinate.h"
#include "presentation/decals/AnimatedDecal.h"

#include <array>
#include <cstddef>
#include <limits>
#include <memory>
#include <vector>

namespace warren {

class AudioSystem;
class LevelEntity;
class LevelView;
class ZBCamera;

// Shows animals in the liquid around the land: fish, or bubbles in lava.
class LiquidLife {
public:
    void Watch(const LevelView& levelView, const ZBCamera& camera, AudioSystem* audioSystem);

    // Call this for a new level. Adds the first animals.
    void InitializeOffGroundDecals();
    void Clear() { _creatures.clear(); }
    size_t Count() const { return _creatures.size(); }

    void Advance(float seconds, size_t most);
    void Draw(DrawList& list) const;

private:
    struct Creature {
        AnimatedDecal decal;
        bool isBubble;
    };
    // A timer that adds an animal every few seconds, if there is space.
    struct Chain {
        float secondsToNext = std::numeric_limits<float>::infinity(); // infinite until there is a level
        float startProgress = 0;
    };

    bool HasRoomAt(Coordinate coordinate) const;
    void ShowAnother(float startProgress);
    void AdvanceBubble(AnimatedDecal& bubble, float seconds);
    bool IsTouched(Vector2 position);

    const LevelView* _levelView = nullptr;
    const ZBCamera* _camera = nullptr;
    AudioSystem* _audioSystem = nullptr;
    std::vector<std::unique_ptr<Creature>> _creatures;
    std::array<Chain, 6> _chains;
    std::vector<LevelEntity*> _touching;
};

} // namespace warren
