#pragma once

#include "core/Direction.h"
#include "ui/keys/KeyListener.h"

#include <array>

namespace warren {

class Button;
class Toggle;

struct BuilderSceneActionSet {
    PlayerAction help{"Help", {Key::H}};
    PlayerAction theme{"Theme", {Key::T, ControllerControl::DPadUp}};
    PlayerAction undo{"Undo",
                      {Key::U, ControllerControl::LeftBumper, KeyCombination{Key::LeftControl, Key::Z},
                       KeyCombination{Key::RightControl, Key::Z}}};
    PlayerAction redo{"Redo",
                      {Key::R, ControllerControl::RightBumper, KeyCombination{Key::LeftControl, Key::Y},
                       KeyCombination{Key::RightControl, Key::Y}}};
    PlayerAction toggleErase{"Toggle Erase", {Key::E, ControllerControl::LeftTrigger}};
    PlayerAction rename{"Rename", {Key::N, ControllerControl::RightTrigger}};
    PlayerAction saveChanges{"Save", {Key::S, ControllerControl::Action4}};
    PlayerAction play{"Play", {Key::P, ControllerControl::Action3}};
    PlayerAction rotateNorth{"RotateNorth", {Key::Up}};
    PlayerAction rotateEast{"RotateEast", {Key::Right}};
    PlayerAction rotateSouth{"RotateSouth", {Key::Down}};
    PlayerAction rotateWest{"RotateWest", {Key::Left}};
    PlayerAction zoom{"Zoom", {Key::Space}};

    BuilderSceneActionSet();
    std::array<PlayerAction*, 13> All() {
        return {&help, &theme,       &undo,       &redo,        &toggleErase, &rename, &saveChanges,
                &play, &rotateNorth, &rotateEast, &rotateSouth, &rotateWest,  &zoom};
    }
};

// The builder's buttons and their keys. Made from the template "builder_nav_bar".
class BuilderNavBar final : public KeyListener<BuilderSceneActionSet> {
public:
    Button* helpButton = nullptr;
    Button* undoButton = nullptr;
    Button* redoButton = nullptr;
    Toggle* eraseToggle = nullptr;
    Button* themeButton = nullptr;
    Button* saveButton = nullptr;
    Button* playButton = nullptr;
    Button* renameButton = nullptr; // not a child of this bar; must be set before the bar becomes active

    Event<Direction> onRotate; // raised with the new direction of the held object
    Event<> onZoom;

    void OnCreate() override;

private:
    void OnActionSetCreated() override;
    void UpdateActions(BuilderSceneActionSet& actions) override;

    bool _isRedoPressed = false; // the undo key was pressed with Shift, which means redo
};

} // namespace warren
