#pragma once

#include "PointerScript.h"

#include "builder/editors/LinkedObjectsEditor.h"
#include "builder/editors/PositionalMovementEditor.h"
#include "builder/tools/EraseTool.h"
#include "builder/tools/MoveAndEditTool.h"
#include "engine/Reproducible.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

// Uses a mouse and three fingers at random, with random tools. Buttons and fingers can stay pressed while something
// else changes the level, and sometimes a release is never reported.
class RandomHands {
public:
    MoveAndEditTool hand;
    EraseTool eraser;

    RandomHands(BuilderManager& manager, Random& random, const std::vector<std::string>& names,
                std::vector<std::string>& diary);

    void DoSomething();
    // Ends all current actions, as the scene does before a button is pressed.
    void Rest();

private:
    struct Pressed {
        BuilderPointer pointer;
        bool isDragging = false;
    };

    bool Happens(int oneIn) { return _random.Next(oneIn) == 0; }
    Coordinate AnyCell();
    std::string AnyObjectId();

    void Press();
    void Move();
    void Release();
    void Wait();
    void ChangeKeys();
    void ChangeTool();
    void TakeSomething();
    void ShowHandles();
    void MoveTiles();
    void Drag(Coordinate from, Coordinate to);
    void LeaveWindow();

    BuilderManager& _manager;
    Random& _random;
    const std::vector<std::string>& _names;
    std::vector<std::string>& _diary;
    ScriptedView _view;
    PointerGestures _gestures{_view};
    std::unique_ptr<PositionalMovementEditor> _path;
    std::unique_ptr<LinkedObjectsEditor> _links;
    std::vector<Pressed> _presses;
    Coordinate _cell; // the cell where the pointer was last
};

} // namespace warren
