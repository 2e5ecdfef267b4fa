/*
 * Binds the builder's keys and controller buttons to clicks on the bar's buttons, so that both
 * ways run the same code. OnCreate finds the children, OnActionSetCreated shows each action's key
 * on its button, and UpdateActions then clicks or raises events. One call handles at most one
 * action, the first that matches in the order of the lists.
 */
#include "workshop/builder/BuilderNavBar.h"

#include "core/InputExtensions.h"
#include "core/PlayerActionExtensions.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Toggle.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"

#include <utility>

namespace warren {

BuilderSceneActionSet::BuilderSceneActionSet() {
    PlayerActionExtensions::AddControllerSelectBinding(help);
}

void BuilderNavBar::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    helpButton = &Child<Button>(*this, "help");
    undoButton = &Child<Button>(*this, "undo");
    redoButton = &Child<Button>(*this, "redo");
    eraseToggle = &Child<Toggle>(*this, "erase");
    themeButton = &Child<Button>(*this, "theme");
    saveButton = &Child<Button>(*this, "save");
    playButton = &Child<Button>(*this, "play");
}

void BuilderNavBar::OnActionSetCreated() {
    const std::pair<const Control*, PlayerAction*> badges[] = {
        {undoButton, &actionSet->undo},         {redoButton, &actionSet->redo},
        {eraseToggle, &actionSet->toggleErase}, {themeButton, &actionSet->theme},
        {saveButton, &actionSet->saveChanges},  {playButton, &actionSet->play},
        {renameButton, &actionSet->rename},     {helpButton, &actionSet->help},
    };
    for (const auto& [control, action] : badges) {
        // Skips a control that is null or has no badge.
        if (KeyBadge* badge = control ? KeyBadge::Of(*control) : nullptr)
            badge->BindToPlayerAction(*action);
    }
}

void BuilderNavBar::UpdateActions(BuilderSceneActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (actions.undo.WasPressed())
        _isRedoPressed = InputExtensions::IsShiftPressed(*KeyListenerManager::Find(GetScene())->Devices());
    // Shift is noted when undo is pressed and kept until the next press, because the click comes
    // on release: with Ctrl+Shift+Z, Shift may be let go before Z and it still means redo.
    Button* const undo = _isRedoPressed ? redoButton : undoButton;
    const std::pair<PlayerAction*, Button*> buttons[] = {
        {&actions.theme, themeButton},      {&actions.undo, undo},
        {&actions.redo, redoButton},        {&actions.rename, renameButton},
        {&actions.saveChanges, saveButton}, {&actions.play, playButton},
        {&actions.help, helpButton},
    };
    for (const auto& [action, button] : buttons) {
        if (TakeRelease(*action))
            return button->Click();
    }
    if (TakeRelease(actions.toggleErase))
        return eraseToggle->Click();
    // Zoom and rotation act on the press, unlike the buttons, which wait for the release.
    if (TakePress(actions.zoom))
        return onZoom.Raise();
    const std::pair<PlayerAction*, Direction> ways[] = {
        {&actions.rotateNorth, Direction::North},
        {&actions.rotateEast, Direction::East},
        {&actions.rotateSouth, Direction::South},
        {&actions.rotateWest, Direction::West},
    };
    for (const auto& [action, way] : ways) {
        // The direction is absolute: the Right key raises East whatever the direction was before.
        if (TakePress(*action))
            return onRotate.Raise(way);
    }
}

} // namespace warren
