#pragma once

#include "builder/tools/PointerGestures.h"
#include "simulation/LevelEnvironment.h"

namespace warren {

// A view without a window. It shows the center of the cell `middle` at the center of the screen, and each tile is 1
// unit long. The interface covers everything below row 0.
class ScriptedView final : public IPointerView {
public:
    Coordinate middle;
    bool command = false;
    bool alt = false;
    bool shift = false;

    int pans = 0;
    int zooms = 0;

    void Locate(BuilderPointer& pointer) const override {
        pointer.world = pointer.onScreen + LevelEnvironment::CenterForCoordinate(middle);
        pointer.cell = LevelEnvironment::CoordinateAt(pointer.world);
        pointer.isOverInterface = pointer.cell.y < 0;
        pointer.command = command;
        pointer.alt = alt;
        pointer.shift = shift;
    }
    void BeginPan() override {}
    void Pan(Vector2) override { ++pans; }
    void ToggleZoom() override { ++zooms; }
    void Follow(const BuilderPointer&, float) override {}

    BuilderPointer AtPlace(Vector2 world, int finger,
                           BuilderPointer::Button button = BuilderPointer::Button::Left) const {
        BuilderPointer pointer;
        pointer.id = finger;
        pointer.isTouch = finger != 0;
        pointer.button = button;
        pointer.onScreen = world - LevelEnvironment::CenterForCoordinate(middle);
        return pointer;
    }
    BuilderPointer At(Coordinate cell, int finger, BuilderPointer::Button button = BuilderPointer::Button::Left) const {
        return AtPlace(LevelEnvironment::CenterForCoordinate(cell), finger, button);
    }
};

} // namespace warren
