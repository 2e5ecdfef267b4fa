#include "workshop/builder/BuilderGuide.h"

#include "backend/accounts/UserPreferences.h"
#include "core/Device.h"
#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"
#include "workshop/builder/BuilderControls.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/BuilderTutorial.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ObjectNames.h"
#include "workshop/builder/UpdateMessagePanel.h"
#include "workshop/builder/ZBPBuilderScene.h"
#include "workshop/editing/PointingEditor.h"
#include "workshop/editing/TileEditor.h"

#include <algorithm>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

namespace {

// Tells the player that the level needs an object of this kind.
void ShowMissing(NotificationPanel& panel, std::string_view entityName) {
    panel.DisplayInfoTerm("Errors/OBJECT_MISSING");
    panel.Text().SetParam("OBJECT_NAME", NameOfObject(MediaOf(panel).terms, entityName));
}

} // namespace

void BuilderGuide::TeachNewcomer() {
    Preferences stored;
    _isNewcomer = !UserPreferences(stored).HasSeen(UserPreferences::Seen::BuilderTutorial);
    if (_isNewcomer)
        Teach();
}

void BuilderGuide::Teach() {
    auto& tutorial = _scene.GetCanvas().Make<BuilderTutorial>("builder_tutorial");
    tutorial.Owner().SetSiblingIndex(2); // shows the tutorial over the buttons, but under the menu
    tutorial.Teach(_scene);
    _tutorial = &tutorial;
}

// Starts or stops the tutorial. The player's first tutorial starts over instead of stopping.
void BuilderGuide::ToggleHelp() {
    const bool begins = !_tutorial || _isNewcomer;
    if (_tutorial)
        _scene.GetScene().DestroyImmediately(_tutorial->Owner());
    if (begins)
        Teach();
    UpdateMessagePanel();
}

void BuilderGuide::UpdateMessagePanel() {
    const BuilderHud& hud = _scene.Hud();
    BuilderManager& manager = _scene.Manager();
    if (hud.pointingEditor->IsEditing())
        hud.messagePanel->Dismiss(); // the editor shows its instruction in the same place
    else if (const std::string_view term = hud.tileEditor->Explanation(); !term.empty())
        hud.messagePanel->DisplayInfoTerm(term);
    else if (!_tip.term.empty())
        hud.messagePanel->DisplayInfoTerm(_tip.term);
    else if (!_tip.thing.empty())
        hud.messagePanel->DisplayInfoTerm(TermOfObject(MediaOf(*hud.messagePanel).terms, _tip.thing));
    else if (hud.tileEditor->IsEditing())
        hud.messagePanel->Dismiss(); // the message would cover the edited tile
    else if (const std::string missing = FindMissing(); !missing.empty())
        ShowMissing(*hud.messagePanel, missing);
    else if (_tutorial)
        _tutorial->ShowHint(*hud.messagePanel);
    else
        warren::UpdateMessagePanel(*_scene.Visit()->level, manager.EntityCount("gold"), *hud.messagePanel);
}

void BuilderGuide::Update() {
    const bool isMoving = _scene.Hand().IsMoving();
    if (std::exchange(_wasMoving, isMoving) && !isMoving)
        UpdateMessagePanel(); // the player may have deleted a required object
    if (const Tip tip = FindTip(); std::exchange(_tip, tip) != tip)
        UpdateMessagePanel();
}

// The name of the object below the mouse, or what the player can do with the held object.
BuilderGuide::Tip BuilderGuide::FindTip() const {
    const BuilderHud& hud = _scene.Hud();
    const MoveAndEditTool& hand = _scene.Hand();
    if (hand.HoldsPartner())
        return {"Builder/SET_WAY"};
    if (hand.IsUnderLand())
        return {"Builder/UNDER_LAND"};
    if (Device::IsMobile() && hand.HasSelectedTiles())
        return {"Builder/HAND_AREA_TOUCH"};
    if (Device::IsMobile() && hand.IsBrush())
        return {"Builder/HAND_BRUSH_TOUCH"};
    if (Device::IsMobile())
        return {"", std::string(hand.NameInHand())};
    if (const std::string_view name = hud.toolbox->PointedName(); !name.empty())
        return {"", std::string(name)};
    if (hud.controls->hand) // with a controller, leaves out tips about mouse and keyboard
        return {hand.IsBrush() ? "Builder/HAND_BRUSH_CONTROLLER" : ""};
    if (hand.HasSelectedTiles())
        return {"Builder/HAND_AREA"};
    if (hand.IsBrush())
        return {"Builder/HAND_BRUSH"};
    if (hand.CanRotate())
        return {"Builder/HAND_TURNS"};
    if (hand.IsMovingFromEnvironment())
        return {"Builder/HAND_MOVED"};
    return {hand.CanPlaceSeveral() ? "Builder/HAND_SEVERAL" : ""};
}

std::string BuilderGuide::FindMissing() const {
    constexpr auto Hole = "hole"; // holes come in pairs, so an odd number means that one is missing
    BuilderManager& manager = _scene.Manager();
    const std::string_view inHand = _scene.Hand().NameInHand();
    for (const std::string& name : manager.GetEditedLevel().requiredEntityNames) {
        if (manager.EntityCount(name) == 0 && inHand != name)
            return name;
    }
    return manager.EntityCount(Hole) % 2 == 1 && inHand != Hole ? Hole : "";
}

} // namespace warren
