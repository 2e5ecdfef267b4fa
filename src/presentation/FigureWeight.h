#pragma once

#include "engine/Vector.h"

namespace warren {

class FigureComponent;
class Rig;

// Makes a crate look heavy: it tips when a push begins and when it ends, and dips into the water before it floats.
class FigureWeight {
public:
    explicit FigureWeight(const FigureComponent& figure) : _figure(figure) {}

    void Reset();

    // Lets the rig tip when it is pushed, and dip into the water. Call this after all other animations have been
    // applied.
    void Show(Rig& rig, float seconds);

    float Lean() const { return _lean; } // degrees, clockwise
    float Height() const { return 1 + _stretch; }

private:
    void ShowOnGround(Rig& rig, float seconds);
    void Tip(float seconds);
    void Plunge(Rig& rig, float seconds);

    const FigureComponent& _figure;
    Vector2 _place;
    Vector2 _velocity;
    float _lean = 0;
    float _leanSpeed = 0;
    float _stretch = 0;
    float _stretchSpeed = 0;
    float _secondsAfloat = 0;
    bool _isNew = true;
    bool _wasAshore = false;
};

} // namespace warren
