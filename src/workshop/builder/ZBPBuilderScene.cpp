/*
 * Runs the builder for one visit to a level. LoadLevel() creates the stage, the manager and the
 * tools on top of each other and connects them to the HUD made in OnCreate(). From then on,
 * buttons and tools change the level through the manager, whose events refresh paths, buttons and
 * the guide's message, while LateUpdate() draws the current state in each frame. Before playing,
 * the definition is finalized, and an error is shown at the object concerned. OnDestroy() takes
 * everything down in reverse order.
 */
#include "workshop/builder/ZBPBuilderScene.h"

#include "backend/accounts/UserRecordManagers.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "core/Logger.h"
#include "engine/ListenWhileAlive.h"
#include "level/LocalBuilderItemManager.h"
#include "presentation/LevelView.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/levels/LevelPlay.h"
#include "shell/loading/SceneTransitioner.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MusicNotes.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/Toggle.h"
#include "ui/panels/NotificationPanel.h"
#include "workshop/builder/BuilderControls.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/BuilderNavBar.h"
#include "workshop/builder/ControllerHand.h"
#include "workshop/builder/EditLevelNamePanel.h"
#include "workshop/builder/HeldPicture.h"
#include "workshop/builder/LevelSaving.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ObjectNames.h"
#include "workshop/builder/PortalNames.h"
#include "workshop/editing/PointingEditor.h"
#include "workshop/editing/TileEditor.h"

#include <utility>

namespace warren {

// -- Opening

void ZBPBuilderScene::OnCreate() {
    PulloutMenuScene::OnCreate();
    _hud = &GetCanvas().Make<BuilderHud>("builder_hud");
    // Indexes 0, 1 and 2 put the HUD, the held picture and the controller's hand before all other
    // siblings on the canvas, whatever was made earlier.
    _hud->Owner().SetSiblingIndex(0);
    _heldPicture = &GetCanvas().Make<HeldPicture>("builder_held");
    _heldPicture->Owner().SetSiblingIndex(1);
    auto& controllerHand = GetCanvas().Make<ControllerHand>("controller_hand");
    controllerHand.Owner().SetSiblingIndex(2);
    controllerHand.Guide(*_hud->controls);
    UserAppSession::AddViewEvent("BUILDER_SCENE");
}

// Needs the HUD from OnCreate() and a visit with a level. The order of the steps is fixed by what
// they use: the manager is built on the stage's game, the tools on the manager, and the listeners
// and ShowTheme() use all of them.
void ZBPBuilderScene::LoadLevel(std::shared_ptr<BuilderContext> visit) {
    App& app = AppOf(*this);
    // Taken before `visit` is moved from. The reference stays valid, because `_visit` then keeps
    // the same context alive.
    const Level& level = *visit->level;
    LogInfo(*this, "LoadLevel: " + level.ToString());
    _visit = std::move(visit);
    _stage = std::make_unique<BuilderStage>(app.GetProgram(), *_visit, app.GetInterface());
    DressRabbit();
    _manager = std::make_unique<BuilderManager>(*_visit, _stage->Game());
    _hud->controls->Watch(*_stage, app.GetProgram().Devices());
    _tools = std::make_unique<BuilderTools>(*this, *_hud, *_manager);
    _stage->onWindowLeft.AddForever([this] { _hud->controls->Cancel(); });
    _hud->editNamePanel->SetLevel(_visit->level);
    _hud->editNamePanel->file = _visit->file;
    _hud->SetName(level.name);
    _hud->toolbox->Offer(*_visit);
    ListenToManager();
    ListenToButtons();
    // Comes before ShowPurchases(), because it gives the toolbox the manager and the pictures, and
    // ShowPurchases() then updates the toolbox's availability.
    ShowTheme();
    ShowPurchases();
    // Both events belong to the user's data and not to this scene, so the subscriptions are tied
    // to the scene's life.
    _equipped = ListenWhileAlive(*this, UserData::OnEquippedRabbitUpdated(), [this](const Item&) { DressRabbit(); });
    _purchases = ListenWhileAlive(*this, ZBPUserAppData::OnBuilderItemsUnlocked(), [this] { ShowPurchases(); });
    _saving = &Owner().AddComponent<LevelSaving>();
    _saving->Watch(_visit);
    // Comes last, because the callbacks use the manager, the stage and the HUD as they are set up
    // above.
    _saving->OfferUnsavedEdits(
        *_manager, [this] { ShowTheme(); },
        [this] {
            OnLevelUpdated();
            DisplayEditPublishedLevelModalIfNeeded();
        });
}

// Finishes and stores the player's edits. Clears the subscriptions first, because the buttons no longer exist.
void ZBPBuilderScene::OnDestroy() {
    _edits.clear();
    // The scene can be destroyed before a level was loaded, so tools and visit may be null. A held
    // object is put back before Keep() stores the edits, or it would be stored in the midst of a
    // move.
    if (_tools)
        _tools->Hand().PutBack();
    _tools.reset();
    if (_visit)
        _visit->unsavedEdits.Keep();
    // The manager was built on the stage's game, so it must go before the stage.
    _manager.reset();
    _stage.reset();
}

// Runs when the level is loaded and after each unlocking. The manager gets its new list first, so
// that the toolbox doesn't update itself by the old one.
void ZBPBuilderScene::ShowPurchases() {
    const std::vector<std::string>& owned = ZBPUserAppData::Current().unlockedBuilderItemIds;
    _manager->unlockedBuilderItemIds = {owned.begin(), owned.end()};
    _hud->toolbox->UpdateAvailability();
}

void ZBPBuilderScene::ListenToManager() {
    if (_visit->level->isLobby) {
        // A lobby has no entities that the player must place.
        _manager->GetEditedLevel().requiredEntityNames.clear();
        // Added to the view's object, where PortalNames has to be.
        auto& names = _stage->GetView().Owner().AddComponent<PortalNames>();
        names.lobbyId = _visit->level->id;
        // Captures `names` by reference. That works because `names` lives on the stage's view, and
        // OnDestroy() clears `_edits` before it frees the stage.
        const auto show = [this, &names] {
            // Assigned again on each call, because the ids are empty until the drafts are known.
            _manager->GetEditedLevel().gateIds = names.GateIds();
            names.Show(_manager->Definition());
        };
        _edits.push_back(_manager->onChange.Add(show));
        names.onDraftsKnown.AddForever(show);
    }
    _edits.push_back(_manager->onChange.Add([this] {
        // Computed once per change and kept, because LateUpdate() needs the paths in every frame.
        _paths = FindPaths(_manager->Definition());
        UpdateUndoRedoButtons();
    }));
    _edits.push_back(_manager->onNoteChanged.Add([this](const std::string& id) {
        MusicNotes::PlayNoteIfNeeded(_stage->Game().Environment().EntityWithObjectId(id));
    }));
    _edits.push_back(_manager->onEntityCountUpdated.Add([this](std::string_view name, int) {
        _hud->toolbox->UpdateAvailability();
        // Other counts don't affect the guide's message, so it is left alone for them.
        if (name == "gold" || _manager->GetEditedLevel().Requires(name))
            _guide.UpdateMessagePanel();
    }));
}

void ZBPBuilderScene::ListenToButtons() {
    const BuilderNavBar& bar = *_hud->navBar;
    bar.helpButton->onClick.AddForever([this] { _guide.ToggleHelp(); });
    bar.undoButton->onClick.AddForever([this] {
        // Undo and redo must find the level with nothing lifted out of it, so a held object goes
        // back first.
        Hand().PutBack();
        _manager->Undo();
    });
    bar.redoButton->onClick.AddForever([this] {
        Hand().PutBack();
        _manager->Redo();
    });
    bar.eraseToggle->onValueChanged.AddForever([this](bool isOn) { _tools->SetErasing(isOn); });
    bar.themeButton->onClick.AddForever([this] { ChangeTheme(); });
    bar.saveButton->onClick.AddForever([this] { _saving->Save(); });
    bar.playButton->onClick.AddForever([this] {
        // An invalid level stays in the builder, where FinalizeLevelDefinition() has already shown
        // the error.
        if (FinalizeLevelDefinition())
            ZBPSceneTransitioner::TransitionToValidationScene(AppOf(*this), _visit);
    });
    bar.renameButton->onClick.AddForever([this] {
        // Ends an edit in progress, so that it isn't left open behind the name panel.
        _tools->EndEditing();
        _hud->editNamePanel->Display();
    });
    onPulloutDismissed.AddForever([this] { _hud->tileEditor->SelectAgain(); });
    _hud->tileEditor->onBeginEdit.AddForever([this] { _hud->toolbox->DismissFamilyPopup(); });
    // These five events begin or end something that the guide's message can depend on, so they
    // share one handler.
    for (Event<>* event : {&_hud->pointingEditor->onBegin, &_hud->pointingEditor->onEnd, &_hud->tileEditor->onExplain,
                           &_hud->tileEditor->onBeginEdit, &_hud->tileEditor->onEndEdit})
        event->AddForever([this] { _guide.UpdateMessagePanel(); });
    _hud->editNamePanel->onRenamed.AddForever([this] { _hud->SetName(_visit->level->name); });
    _hud->navBar->onRotate.AddForever([this](Direction way) { Hand().Rotate(way); });
    _hud->navBar->onZoom.AddForever([this] { _stage->Camera().ToggleZoom(); });
}

// -- Display

// Runs after the tools have handled the pointer events of the frame.
void ZBPBuilderScene::LateUpdate() {
    // Frames can pass before LoadLevel(), when there is neither a stage nor a tool to draw.
    if (!_manager)
        return;
    const float seconds = GetScene().clock.unscaledDelta;
    _tools->UpdateDraggedCard(seconds);
    // Gathers what the overlay shows in this frame: the stored paths, then the marks of the tile
    // editor and of the current tool.
    BuilderMarks marks;
    marks.paths = _paths;
    _hud->tileEditor->Draw(marks);
    _hud->controls->Tool().Draw(marks);
    // Must read `marks.held` before the marks are moved into the overlay.
    _heldPicture->Show(marks.held, *_stage, *_pictures);
    _stage->Overlay().Show(std::move(marks));
    GetCanvas().UpdateLayout(); // needed in the first frame, which may have no layout yet
    // Follows the layout, because the covered heights depend on it.
    _stage->Camera().SetCovered(_hud->CoveredAbove(), _hud->CoveredBelow());
    _hud->toolbox->ShowHand(Hand().NameInHand());
    _guide.Update();
    // Waits while something is in the hand, because the level is then in the middle of a change.
    if (!_manager->IsHandFull())
        _visit->unsavedEdits.Update(seconds);
}

// Shows the player's equipped outfit, which can change in the menu.
void ZBPBuilderScene::DressRabbit() {
    LevelView& view = _stage->GetView();
    view.outfit = LevelPlay::OutfitOf(UserData::Current().equippedRabbit);
    // During LoadLevel() this runs before ShowTheme() builds the entities, so there may be no
    // rabbit to show again. The outfit is already set on the view by then.
    if (const LevelEntity* rabbit = view.Environment().localPlayer)
        view.Show(*rabbit);
}

// Cancels the current action, or opens the menu if there is none.
void ZBPBuilderScene::EscPressed() {
    if (!_tools->Back())
        PulloutMenuScene::EscPressed();
}

// Rebuilds everything that depends on the theme. Used for the first display as well as after a
// change, so it must also work while `_pictures` is still null.
void ZBPBuilderScene::ShowTheme() {
    _stage->Overlay().PutDown();
    _manager->BuildEntities();
    _stage->BeginLevel();
    _heldPicture->Clear();
    Program& program = AppOf(*this).GetProgram();
    const Theme theme = _visit->definition->theme;
    auto pictures = std::make_unique<KindPictures>(program.GetRenderer(), program.GetMedia(), theme,
                                                   LocalBuilderItemManager::EntityNames());
    // The toolbox and the tile editor receive the new pictures while the old ones still exist, so
    // neither is left with freed pictures.
    _hud->toolbox->Use(*_manager, *pictures, *_tools);
    _hud->tileEditor->Use({_manager.get(), _stage.get(), _hud, &Hand(), pictures.get()}, *_hud->pointingEditor);
    // The button shows the theme that it switches to.
    const Theme next = ThemeExtensions::NextTheme(theme);
    Child<Picture>(*_hud->navBar->themeButton, "icon")
        .SetSprite("builder/theme_" + std::string(ThemeExtensions::ToAssetName(next)));
    // Frees the old pictures, which nothing handed out above refers to any more. Moving the
    // pointer doesn't move the pictures, so the address given to the tile editor stays valid.
    _pictures = std::move(pictures);
    UpdateUndoRedoButtons();
    _guide.UpdateMessagePanel();
}

void ZBPBuilderScene::ChangeTheme() {
    _tools->EndEditing();
    _visit->definition->theme = ThemeExtensions::NextTheme(_visit->definition->theme);
    ShowTheme();
    // An object may be fine in one theme and impossible in the next. The new theme stays in place,
    // and the error just points to the object.
    if (const auto sunk = _manager->FindObjectThatCannotFloat())
        ShowError(*sunk);
    else
        Toast::Dismiss(); // an error about the former theme no longer applies
}

void ZBPBuilderScene::UpdateUndoRedoButtons() {
    const BuilderNavBar& bar = *_hud->navBar;
    bar.undoButton->SetInteractable(_manager->CanUndo());
    bar.redoButton->SetInteractable(_manager->CanRedo());
    // Saving follows the visit rather than the undo history, so it can be possible when there is
    // nothing to undo.
    bar.saveButton->SetInteractable(_visit->HasUnsavedChanges());
}

// -- Saving

bool ZBPBuilderScene::CanBeSaved() {
    _tools->EndEditing();
    return !_manager->FinalizeLevelDefinition();
}

// Ends the current edit first, so that the check covers it. The look is saved only for a valid
// level. Returns true if there was no error.
bool ZBPBuilderScene::FinalizeLevelDefinition() {
    _tools->EndEditing();
    const auto error = _manager->FinalizeLevelDefinition();
    if (error)
        ShowError(*error);
    else
        _stage->SaveLook();
    return !error;
}

void ZBPBuilderScene::ShowError(const BuilderValidationError& error) {
    constexpr RealSeconds Duration = 3;
    LogInfo(*this, "Validation failed: " + error.term + " " + error.entityName);
    DismissPulloutMenu(); // the menu would cover the object
    NotificationPanel& toast = *NotificationPanel::FindMainPanel(GetScene());
    toast.DisplayErrorTerm(error.term, Duration);
    // Set after the term is displayed, because the parameter belongs to that term's text.
    toast.Text().SetParam("OBJECT_NAME", NameOfObject(MediaOf(toast).terms, error.entityName));
    // An error may concern no existing entity. Then the message alone must do, without moving the
    // camera.
    const LevelEntity* entity = _stage->Game().Environment().EntityWithObjectId(error.objectId);
    if (!entity)
        return;
    _stage->Camera().EaseTo(entity->WorldCenter());
    _stage->Overlay().Blink(error.objectId);
}

// Brings the name, the buttons and the message up to date with a level that was changed elsewhere
// than through the manager's events.
void ZBPBuilderScene::OnLevelUpdated() {
    _hud->SetName(_visit->level->name);
    UpdateUndoRedoButtons();
    _guide.UpdateMessagePanel();
}

// Warns the player that the level is published. Lobbies need no warning, because they needn't be won again.
void ZBPBuilderScene::DisplayEditPublishedLevelModalIfNeeded() {
    if (!User::IsLoggedIn() || ZBPUserAppData::Current().ignoreEditPublishedLevelWarning ||
        _visit->ignoreEditPublishedLevelWarning || !_visit->level->IsPublished() || _visit->level->isLobby)
        return;
    // Set before the modal opens, so that the warning appears at most once per visit, however the
    // player closes it.
    _visit->ignoreEditPublishedLevelWarning = true;
    Modal& modal = Modals().Create("EditPublishedLevelModal");
    modal.onActionButtonPressed.AddForever([this] { Modals().DismissModal(); });
    if (_visit->level->isKingdom)
        modal.DescriptionText().SetTerm("Modal/EDIT_KINGDOM_LEVEL_DESC");
    Child<GraphicButton>(modal, "IgnoreButton").onClick.AddForever([this] {
        // Set locally at once and then sent to the server. The result is ignored, so the warning
        // stays off for now even if the request fails.
        ZBPUserAppData::Current().ignoreEditPublishedLevelWarning = true;
        (void)AppOf(*this).Client<RemoteUserAppDataManager>().UpdateUserAppData({"ignoreEditPublishedLevelWarning"},
                                                                                nullptr);
        Modals().DismissModal();
    });
    Modals().DisplayModal(modal);
}

} // namespace warren
