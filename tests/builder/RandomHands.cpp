/*
 * Acts as a restless user of the builder: DoSomething picks one weighted action, and the action
 * turns random cells, objects and keys into pointer calls on _gestures, which has one current
 * tool. Press, Move and Release share _presses, the list of pointers that count as down, and
 * AnyCell leaves its result in _cell for its callers. A diary line is written before the calls it
 * describes, so the diary still names a step that fails. All choices draw from _random, so an
 * added or reordered draw changes every later action.
 */
#include "RandomHands.h"

#include "builder/BuilderManager.h"

namespace warren {

// Keeps references to all four arguments, so they must outlive this object.
RandomHands::RandomHands(BuilderManager& manager, Random& random, const std::vector<std::string>& names,
                         std::vector<std::string>& diary)
    : hand(manager), eraser(manager), _manager(manager), _random(random), _names(names), _diary(diary) {
    _gestures.SetTool(hand);
}

void RandomHands::DoSomething() {
    static constexpr std::pair<int, void (RandomHands::*)()> Deeds[] = {
        {20, &RandomHands::Press},      {40, &RandomHands::Move},         {20, &RandomHands::Release},
        {8, &RandomHands::Wait},        {6, &RandomHands::ChangeKeys},    {2, &RandomHands::ChangeTool},
        {6, &RandomHands::ShowHandles}, {6, &RandomHands::TakeSomething}, {1, &RandomHands::LeaveWindow},
        {4, &RandomHands::MoveTiles},
    };
    int total = 0;
    for (const auto& [weight, deed] : Deeds)
        total += weight;
    // The weights add up to 113. If chosen is 65, Press leaves 45, Move leaves 5 and Release
    // leaves -15, so Release runs.
    int chosen = _random.Next(total);
    for (const auto& [weight, deed] : Deeds) {
        chosen -= weight;
        if (chosen < 0)
            return (this->*deed)();
    }
}

// Leaves _presses as it is, so later calls of Move and Release can still report pointers whose
// gestures were cancelled here.
void RandomHands::Rest() {
    _gestures.Cancel();
    hand.PutBack();
}

// Returns a random cell, mostly near the pointer's last cell, and mostly with an object.
Coordinate RandomHands::AnyCell() {
    const LevelDefinition& definition = _manager.Definition();
    // Steps up to two cells each way from the last cell, without clamping, so the pointer can
    // wander off the grid until another branch picks a new place.
    if (Happens(2))
        return _cell = _cell + Coordinate(_random.Next(5) - 2, _random.Next(5) - 2);
    // Reaches two cells beyond each edge: a width of 8 gives x from -2 to 9. The check for an
    // empty level keeps the code below from choosing among zero tiles.
    if (Happens(4) || definition.Tiles().empty())
        return _cell = {_random.Next(definition.gridSize.x + 4) - 2, _random.Next(definition.gridSize.y + 4) - 2};
    const auto count = static_cast<int32_t>(definition.Tiles().size());
    return _cell = definition.Tiles()[static_cast<size_t>(_random.Next(count))]->coordinate;
}

std::string RandomHands::AnyObjectId() {
    // An empty level gives the id "none", so callers must cope with an id that belongs to no
    // object.
    const auto objects = _manager.Definition().TileObjects(false);
    if (objects.empty())
        return "none";
    return objects[static_cast<size_t>(_random.Next(static_cast<int32_t>(objects.size())))].object->id;
}

void RandomHands::Press() {
    const int finger = _random.Next(4); // 0 is the mouse
    // Only the mouse uses other buttons, in one of four presses. Fingers keep button 0.
    const auto button = static_cast<BuilderPointer::Button>(finger == 0 && Happens(4) ? _random.Next(3) : 0);
    const BuilderPointer pointer = _view.At(AnyCell(), finger, button);
    // After a release that wasn't reported, the same pointer can go down again. Dropping its old
    // entry keeps at most one entry for each pair of pointer and button, while the mouse can still
    // hold several buttons.
    std::erase_if(_presses, [&](const Pressed& press) {
        return press.pointer.id == pointer.id && press.pointer.button == pointer.button;
    });
    _diary.push_back("pointer " + std::to_string(finger) + " down at " + _cell.Description());
    _presses.push_back({pointer});
    _gestures.Press(pointer);
}

void RandomHands::Move() {
    if (_presses.empty()) {
        // AnyCell must run before the next line, which reads the new _cell.
        _diary.push_back("mouse over " + AnyCell().Description());
        return _gestures.Hover(_view.At(_cell, 0), 0.02f);
    }
    Pressed& press = _presses[static_cast<size_t>(_random.Next(static_cast<int32_t>(_presses.size())))];
    const BuilderPointer to = _view.At(AnyCell(), press.pointer.id, press.pointer.button);
    _diary.push_back("pointer " + std::to_string(to.id) + " to " + _cell.Description());
    // The exchange returns the old flag, so BeginDrag runs once per press, with the pointer still
    // at its last place before this move.
    if (!std::exchange(press.isDragging, true))
        _gestures.BeginDrag(press.pointer);
    // Keeps the newest place, so that Release reports the pointer where it was dragged to.
    press.pointer = to;
    _gestures.Drag(to);
}

void RandomHands::Release() {
    if (_presses.empty())
        return;
    // The entry leaves the list before the random return, so a lost release is forgotten here
    // while _gestures still has the pointer down.
    const Pressed press = _presses.back();
    _presses.pop_back();
    if (Happens(30))
        return; // simulates a release that is never reported
    _diary.push_back("pointer " + std::to_string(press.pointer.id) + " up");
    _gestures.Release(press.pointer);
}

void RandomHands::Wait() {
    _diary.push_back("wait");
    _gestures.Advance(Happens(2) ? 0.3f : 1);
}

void RandomHands::ChangeKeys() {
    _view.command = Happens(4);
    _view.alt = Happens(6);
    _view.shift = Happens(4);
    _diary.push_back(std::string("keys") + (_view.command ? " command" : "") + (_view.alt ? " alt" : "") +
                     (_view.shift ? " shift" : ""));
}

// Changes to a random tool, or to the editor of a random object, which is a tool as well.
void RandomHands::ChangeTool() {
    // The null entries stand for the two editors, which are created below because each needs an
    // object id.
    BuilderTool* const tools[] = {&hand, &eraser, nullptr, nullptr};
    const int tool = _random.Next(4);
    const std::string id = AnyObjectId();
    _diary.push_back("tool " + std::to_string(tool) + " for " + id);
    if (tools[tool])
        return _gestures.SetTool(*tools[tool]);
    // Assigning to _path or _links destroys the previous editor, which may be the current tool.
    // Switching to the hand first keeps _gestures from holding a tool that is gone.
    _gestures.SetTool(hand);
    if (tool == 2)
        _gestures.SetTool(*(_path = std::make_unique<PositionalMovementEditor>(_manager, id)));
    else
        _gestures.SetTool(*(_links = std::make_unique<LinkedObjectsEditor>(_manager, id)));
}

void RandomHands::TakeSomething() {
    const std::string& name = _names[static_cast<size_t>(_random.Next(static_cast<int32_t>(_names.size())))];
    _diary.push_back("take " + name);
    _gestures.SetTool(hand);
    hand.TakeNew(name);
}

void RandomHands::ShowHandles() {
    const std::string id = AnyObjectId();
    _diary.push_back("handles for " + id);
    hand.DisplayTileStretcher(id);
    const TileObjectPtr object = _manager.Definition().TileObjectWithId(id, false);
    if (!object)
        return;
    // Drags a handle right away, before another random action can hide it.
    const auto corner = (object->startCoordinate + Coordinate(_random.Next(2), _random.Next(2))).ToVector2();
    // Any corner of the start cell can be chosen: for an object at (3, 2), x is 3 or 4 and y is 2
    // or 3.
    const BuilderPointer pointer = _view.AtPlace(corner, 3);
    _gestures.SetTool(hand);
    _gestures.Press(pointer);
    _gestures.BeginDrag(pointer);
    // Drags one to four times. Each target lies up to four cells from the original corner, not
    // from the previous target.
    for (int i = _random.Next(4); i >= 0; --i) {
        const Vector2 to = corner + Coordinate(_random.Next(9) - 4, _random.Next(9) - 4).ToVector2();
        _diary.push_back("handle to " + std::to_string(to.x) + ", " + std::to_string(to.y));
        _gestures.Drag(_view.AtPlace(to, 3));
    }
    _gestures.Release(pointer);
    if (Happens(2))
        hand.RemoveTileStretcher();
}

// Drags the selection several times, and sometimes copies it.
void RandomHands::MoveTiles() {
    _gestures.SetTool(hand);
    // The drag with shift makes the selection that the loop below moves. It replaces whatever
    // ChangeKeys had set, and shift is off afterwards.
    _view.shift = true;
    Coordinate place = AnyCell();
    Drag(place, AnyCell());
    _view.shift = false;
    for (int i = _random.Next(4); i > 0; --i) {
        _view.command = Happens(3);
        Drag(place, AnyCell());
        // The next drag has to start where this one ended, or it would miss the tiles that were
        // just moved.
        place = _cell;
    }
    if (Happens(2))
        hand.PutBack();
}

// Sends a whole gesture from press to release with pointer 0, so nothing is added to _presses.
void RandomHands::Drag(Coordinate from, Coordinate to) {
    _diary.push_back("drag from " + from.Description() + " to " + to.Description());
    _gestures.Press(_view.At(from, 0));
    _gestures.BeginDrag(_view.At(from, 0));
    _gestures.Drag(_view.At(to, 0));
    _gestures.Release(_view.At(to, 0));
}

// Pointers stay in _presses, as in Rest, so they can move or go up after the cancel.
void RandomHands::LeaveWindow() {
    _diary.push_back("leave the window");
    _gestures.Cancel();
}

} // namespace warren
