#include "workshop/builder/BuilderTools.h"

#include "shell/Toast.h"
#include "ui/Canvas.h"
#include "ui/Toggle.h"
#include "workshop/builder/BuilderControls.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/BuilderNavBar.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/editing/TileEditor.h"
#include "workshop/publishing/BuilderUpgradesPageContent.h"

#include <string>

namespace warren {

BuilderTools::BuilderTools(PulloutMenuScene& scene, BuilderHud& hud, BuilderManager& manager)
    : _scene(scene), _hud(hud), _manager(manager), _hand(manager), _eraser(manager) {
    _hud.controls->SetTool(_hand);
    _eraser.onLeave.AddForever([this] { SetErasing(false); });
    _hand.onEditTile.AddForever([this](Coordinate cell) { _hud.tileEditor->Edit(cell); });
    _hand.onLeaveTile.AddForever([this] { _hud.tileEditor->EndEditing(); });
    _hand.onThrownAway.AddForever([this] { MediaOf(_hud).playSound("erase"); });
    _hand.onHoleLost.AddForever([] { Toast::DisplayError("Builder/HOLE_LOST"); });
    _hand.onRefused.AddForever([this] {
        MediaOf(_hud).playSound("erase");
        Toast::DisplayError("Builder/NO_PLACE");
    });
}

void BuilderTools::SetErasing(bool isErasing) {
    _hud.navBar->eraseToggle->SetIsOnSilently(isErasing);
    BuilderTool& tool = isErasing ? static_cast<BuilderTool&>(_eraser) : _hand;
    if (&_hud.controls->Tool() == &tool)
        return;
    _hud.controls->SetTool(tool);
    _hud.toolbox->DismissFamilyPopup();
}

void BuilderTools::EndEditing() {
    _hud.tileEditor->EndEditing();
    _hand.PutBack();
}

bool BuilderTools::Back() {
    if (_hud.tileEditor->Back())
        return true;
    const bool isHandEmpty = !_hand.IsMoving() && !_hand.HasSelectedTiles();
    if (isHandEmpty && !_hud.navBar->eraseToggle->IsOn() && !_hud.toolbox->FamilyPopup())
        return false;
    _hand.Cancel();
    _hud.toolbox->DismissFamilyPopup();
    SetErasing(false);
    return true;
}

void BuilderTools::PrepareForEntityMove() {
    SetErasing(false);
    _thrownAway = _hand.NameInHand();
    _hand.ThrowAway();
}

void BuilderTools::TakeOut(EntityToolboxItem& item) {
    _card = &item;
    _hand.TakeNew(item.entityName);
    _hud.toolbox->DisplayFamilyPopup(item.entityName);
}

void BuilderTools::Carry(const PointerEvent& event) {
    _hud.controls->NoteDevice(event);
    _hud.toolbox->HideFamilyPopup();
    if (event.IsTouch()) // keeps the event for UpdateDraggedCard(), because a resting finger sends no events
        _draggingFinger = event;
    _hand.Carry(_hud.controls->PointerAt(event));
}

// Scrolls the view at the edge, and updates the object even if the finger rests, because the level moves below it.
void BuilderTools::UpdateDraggedCard(float seconds) {
    if (!_draggingFinger)
        return;
    if (!_card) {
        _draggingFinger.reset();
        return _hand.Cancel();
    }
    _hud.controls->Follow(_hud.controls->PointerAt(*_draggingFinger), seconds);
    _hand.Carry(_hud.controls->PointerAt(*_draggingFinger));
}

// Places the object if the card was dragged or released over the level. After a click, the object stays in hand; on
// touch screens, another tap on the same card puts it away.
void BuilderTools::LetGo(EntityToolboxItem& item, const PointerEvent& event, bool isDragged) {
    _hud.controls->NoteDevice(event);
    const BuilderPointer pointer = _hud.controls->PointerAt(event);
    _draggingFinger.reset();
    if (isDragged || !pointer.isOverInterface)
        _hand.PutDown(pointer);
    else if (pointer.isTouch && _thrownAway == item.entityName)
        _hand.Cancel();
    else
        _hand.LiftFinger(pointer);
}

// Handles a click on a card that isn't available: shows the other kinds of its family, or offers to buy this one.
void BuilderTools::Refuse(EntityToolboxItem& item) {
    const std::string name = item.entityName;
    const bool isOffered = _hud.toolbox->DisplayFamilyPopup(name);
    if (!isOffered && _manager.IsBuilderItemForSale(name))
        BuilderUpgradesPageContent::Offer(_scene, name);
}

} // namespace warren
