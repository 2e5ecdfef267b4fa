#include "workshop/builder/ZBPBuilderScene.h"

#include "backend/accounts/UserPreferences.h"
#include "backend/records/UserAppSession.h"
#include "core/Device.h"
#include "core/Logger.h"
#include "level/LocalBuilderItemManager.h"
#include "shell/App.h"
#include "shell/levels/LevelPlay.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/Picture.h"
#include "ui/Squash.h"
#include "ui/Toggle.h"
#include "ui/keys/MouseListener.h"
#include "ui/panels/NotificationPanel.h"
#include "workshop/builder/BuilderControls.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/BuilderNavBar.h"
#include "workshop/builder/BuilderTransitions.h"
#include "workshop/builder/BuilderTutorial.h"
#include "workshop/builder/ControllerHand.h"
#include "workshop/builder/EditLevelNamePanel.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/NextStep.h"
#include "workshop/builder/PortalNames.h"
#include "workshop/editing/PointingEditor.h"
#include "workshop/editing/TileEditor.h"
#include "workshop/publishing/BuilderUpgradesPageContent.h"

#include <iterator>
#include <utility>

namespace warren {

namespace {

std::vector<std::string> NamesOfGroup(std::string_view name) {
    const auto group = LocalBuilderItemManager::GetBuilderGroup(name);
    return group ? group->GetBuilderItemNames() : std::vector<std::string>();
}

// In a file on this device everything can be tried out together.
std::vector<std::string> NamesFor(const BuilderContext& visit) {
    std::vector<std::string> names = NamesOfGroup("main");
    const auto add = [&names](std::string_view group) {
        std::ranges::move(NamesOfGroup(group), std::back_inserter(names));
    };
    if (visit.level->isLobby)
        add("lobby");
    if (visit.level->isKingdom && (!visit.level->isLobby || !visit.file.empty()))
        add("kingdom_level");
    return names;
}

// Whatever a card can show.
std::vector<std::string> NamesOfAllCards() {
    std::vector<std::string> names;
    for (const auto& group : LocalBuilderItemManager::BuilderGroups()) {
        for (std::string& name : group->GetBuilderItemNames()) {
            if (std::ranges::find(names, name) == names.end())
                names.push_back(std::move(name));
        }
    }
    return names;
}

} // namespace

// -- Opening

void ZBPBuilderScene::OnCreate() {
    PulloutMenuScene::OnCreate();
    _hud = &GetCanvas().Make<BuilderHud>("builder_hud");
    _hud->Owner().SetSiblingIndex(0);
    _heldPicture = &GetCanvas().Make<HeldPicture>("builder_held");
    _heldPicture->Owner().SetSiblingIndex(1);
    auto& controllerHand = GetCanvas().Make<ControllerHand>("controller_hand");
    controllerHand.Owner().SetSiblingIndex(2);
    controllerHand.Guide(*_hud->controls);
    _mouse = GetScene().Find<MouseListener>();
    UserAppSession::AddViewEvent("BUILDER_SCENE");
}

void ZBPBuilderScene::LoadLevel(std::shared_ptr<BuilderContext> visit) {
    App& app = *App::Instance();
    const Level& level = *visit->level;
    LogInfo(*this, "LoadLevel: " + level.ToString());
    const bool isNewVisit = !visit->savedHash;
    _visit = std::move(visit);
    _stage = std::make_unique<BuilderStage>(app.GetProgram(), *_visit, app.GetInterface());
    _stage->GetView().outfit = LevelPlay::OutfitOf(UserData::Current().equippedRabbit);
    _manager = std::make_unique<BuilderManager>(*_visit, _stage->Game());
    _unsavedEdits = std::make_unique<UnsavedEdits>(*_manager);
    _hand = std::make_unique<MoveAndEditTool>(*_manager);
    _eraser = std::make_unique<EraseTool>(*_manager);
    _hud->controls->Watch(*_stage, app.GetProgram().Devices());
    _hud->controls->SetTool(*_hand);
    _stage->onWindowLeft.AddForever([this] { _hud->controls->Cancel(); });
    _hud->namePanel->SetLevel(_visit->level);
    _hud->namePanel->isLevelKnown = _visit->file.empty();
    _hud->SetName(level.name);
    _hud->toolbox->Toolbox().SetNames(NamesFor(*_visit));
    ListenToManager();
    ListenToButtons();
    ShowTheme();
    ShowPurchases();
    _purchases = ZBPUserAppData::OnBuilderItemsUnlocked().Add([this] { ShowPurchases(); });
    DisplayEditPublishedLevelModalIfNeeded();
    if (isNewVisit)
        OfferUnsavedEdits();
}

void ZBPBuilderScene::OnVisible() {
    Preferences stored;
    if (!UserPreferences(stored).HasSeen(UserPreferences::Seen::BuilderTutorial))
        Teach();
}

void ZBPBuilderScene::Teach() {
    auto& tutorial = GetCanvas().Make<BuilderTutorial>("builder_tutorial");
    tutorial.Owner().SetSiblingIndex(2); // over the buttons, under the menu
    tutorial.Teach(*this);
    _tutorial = &tutorial;
}

void ZBPBuilderScene::ToggleHelp() {
    if (!_tutorial)
        return Teach();
    GetScene().DestroyImmediately(_tutorial->Owner());
    UpdateNextStep();
}

// The tiles that he moved last stay where he saw them; the buttons that would be told of it are gone.
void ZBPBuilderScene::OnDestroy() {
    App::Instance()->Transitioner().keepInScene = nullptr;
    if (_mouse)
        _mouse->SetMouseCursorReplaced(false);
    _edits.clear();
    if (_hand)
        _hand->PutBack();
    _eraser.reset();
    _hand.reset();
    _unsavedEdits.reset();
    _manager.reset();
    _stage.reset();
}

void ZBPBuilderScene::ShowPurchases() {
    const std::vector<std::string>& owned = ZBPUserAppData::Current().unlockedBuilderItemIds;
    _manager->unlockedBuilderItemIds = {owned.begin(), owned.end()};
    _hud->toolbox->UpdateAvailability();
}

void ZBPBuilderScene::ListenToManager() {
    if (_visit->level->isLobby) {
        _manager->GetEditedLevel().requiredEntityNames.clear();
        auto& names = _stage->GetView().Owner().AddComponent<PortalNames>();
        const auto show = [this, &names] { names.Show(_manager->Definition()); };
        _manager->onChange.AddForever(show);
        names.onDraftsKnown.AddForever(show);
    }
    _edits.push_back(_manager->onChange.Add([this] {
        _paths = FindPaths(_manager->Definition());
        const Button& save = *_hud->navBar->saveButton;
        const bool wasSaved = !save.IsInteractable();
        UpdateButtons();
        if (_visit->level->IsPublished() && wasSaved == save.IsInteractable())
            UpdateNextStep();
    }));
    _edits.push_back(_manager->onCountUpdated.Add([this](std::string_view name, int) {
        _hud->toolbox->UpdateAvailability();
        const std::vector<std::string>& required = _manager->GetEditedLevel().requiredEntityNames;
        if (name == "gold" || std::ranges::find(required, name) != required.end())
            UpdateNextStep();
    }));
    _eraser->onLeave.AddForever([this] { SetErasing(false); });
    _hand->onEditTile.AddForever([this](Coordinate cell) { _hud->tileEditor->Edit(cell); });
    _hand->onLeaveTile.AddForever([this] { _hud->tileEditor->EndEditing(); });
    _hand->onThrownAway.AddForever([this] { MediaOf(*_hud).playSound("erase"); });
}

void ZBPBuilderScene::ListenToButtons() {
    const BuilderNavBar& bar = *_hud->navBar;
    bar.helpButton->onClick.AddForever([this] { ToggleHelp(); });
    bar.undoButton->onClick.AddForever([this] {
        _hand->PutBack();
        _manager->Undo();
    });
    bar.redoButton->onClick.AddForever([this] {
        _hand->PutBack();
        _manager->Redo();
    });
    bar.eraseToggle->onValueChanged.AddForever([this](bool isOn) { SetErasing(isOn); });
    bar.themeButton->onClick.AddForever([this] { ChangeTheme(); });
    bar.saveButton->onClick.AddForever([this] { Save({}); });
    bar.playButton->onClick.AddForever([this] {
        if (FinalizeLevelDefinition())
            ZBPSceneTransitioner::TransitionToValidationScene(_visit);
    });
    bar.renameButton->onClick.AddForever([this] {
        EndEditing();
        _hud->namePanel->Display();
    });
    _hud->tileEditor->onBeginEdit.AddForever([this] { _hud->toolbox->DismissFamilyPopup(); });
    for (Event<>* event : {&_hud->pointingEditor->onBegin, &_hud->pointingEditor->onEnd, &_hud->tileEditor->onExplain,
                           &_hud->tileEditor->onBeginEdit, &_hud->tileEditor->onEndEdit})
        event->AddForever([this] { UpdateNextStep(); });
    _hud->namePanel->onRenamed.AddForever([this] { _hud->SetName(_visit->level->name); });
    _hud->navBar->onRotate.AddForever([this](Direction way) { _hand->Rotate(way); });
    _hud->navBar->onZoom.AddForever([this] { _stage->Camera().ToggleZoom(); });
    App::Instance()->Transitioner().keepInScene = [this](const std::string& to, const std::function<void()>& leave) {
        return AskBeforeLeaving(to, leave);
    };
}

// -- What is seen

// When the tool has heard of the pointers.
void ZBPBuilderScene::LateUpdate() {
    if (!_manager)
        return;
    KeepBringing(GetScene().clock.unscaledDelta);
    BuilderMarks marks;
    marks.paths = _paths;
    _hud->tileEditor->Draw(marks);
    _hud->controls->Tool().Draw(marks);
    ShowHeld(marks);
    _stage->Overlay().Show(std::move(marks));
    GetCanvas().UpdateLayout(); // in the first frame nobody may have asked for it yet
    _stage->Camera().SetCovered(_hud->CoveredAbove(), _hud->CoveredBelow());
    if (std::exchange(_wasMoving, _hand->IsMoving()) && !_hand->IsMoving()) {
        _hud->toolbox->DismissFamilyPopup();
        UpdateNextStep(); // what he threw away may be missing now
    }
    _hud->toolbox->ShowHand(_hand->NameInHand());
    if (const std::string tip = FindTip(); std::exchange(_tip, tip) != tip)
        UpdateNextStep();
    PointToNextStep(GetScene().clock.unscaledDelta);
    _unsavedEdits->Update();
}

// What is under way ends before the menu opens.
void ZBPBuilderScene::EscPressed() {
    if (_hud->tileEditor->Back())
        return;
    const bool isHandEmpty = !_hand->IsMoving() && !_hand->HasSelectedTiles();
    if (isHandEmpty && !_hud->navBar->eraseToggle->IsOn() && !_hud->toolbox->FamilyPopup())
        return PulloutMenuScene::EscPressed();
    _hand->Cancel();
    _hud->toolbox->DismissFamilyPopup();
    SetErasing(false);
}

// What hangs over the interface would be hidden behind it in the level.
void ZBPBuilderScene::ShowHeld(const BuilderMarks& marks) {
    const bool isInLevel = std::ranges::any_of(marks.held, [](const auto& held) { return !held.isOverInterface; });
    _mouse->SetMouseCursorReplaced(isInLevel);
    const auto held = std::ranges::find_if(marks.held, &BuilderMarks::Held::isOverInterface);
    if (held == marks.held.end())
        return _heldPicture->Show(nullptr);
    _heldPicture->Show(_pictures->Find(held->object->name), _stage->OnCanvas(held->center, GetCanvas()),
                       _stage->UnitsPerTile(GetCanvas()));
}

void ZBPBuilderScene::ShowTheme() {
    _stage->Overlay().PutDown();
    _manager->BuildEntities();
    _stage->BeginLevel();
    _heldPicture->Show(nullptr);
    Program& program = App::Instance()->GetProgram();
    const Theme theme = _visit->definition->theme;
    auto pictures = std::make_unique<KindPictures>(program.GetRenderer(), program.GetMedia(), theme, NamesOfAllCards());
    _hud->toolbox->Use(*_manager, *pictures, *this);
    _hud->tileEditor->Use({_manager.get(), _stage.get(), _hud, _hand.get(), pictures.get()}, *_hud->pointingEditor);
    // That which the button leads to.
    const Theme next = ThemeExtensions::NextTheme(theme);
    Child<Picture>(*_hud->navBar->themeButton, "icon")
        .SetSprite("builder/theme_" + std::string(ThemeExtensions::ToAssetName(next)));
    _pictures = std::move(pictures);
    UpdateButtons();
    UpdateNextStep();
}

void ZBPBuilderScene::ChangeTheme() {
    EndEditing();
    _visit->definition->theme = ThemeExtensions::NextTheme(_visit->definition->theme);
    ShowTheme();
}

void ZBPBuilderScene::UpdateButtons() {
    const BuilderNavBar& bar = *_hud->navBar;
    bar.undoButton->SetInteractable(_manager->CanUndo());
    bar.redoButton->SetInteractable(_manager->CanRedo());
    bar.saveButton->SetInteractable(HasUnsavedChanges());
}

void ZBPBuilderScene::UpdateNextStep() {
    if (_hud->pointingEditor->IsEditing())
        _hud->messagePanel->Dismiss(); // it says something else there
    else if (const std::string_view term = _hud->tileEditor->Explanation(); !term.empty())
        _hud->messagePanel->DisplayInfoTerm(term);
    else if (!_tip.empty())
        _hud->messagePanel->DisplayInfoTerm(_tip);
    else if (_hud->tileEditor->IsEditing())
        _hud->messagePanel->Dismiss(); // it would hang over the tile
    else if (const std::string missing = FindMissing(); !missing.empty())
        ShowMissing(*_hud->messagePanel, missing);
    else if (_tutorial)
        _tutorial->ShowHint(*_hud->messagePanel);
    else
        ShowNextStep(*_hud->messagePanel, *_visit->level, _manager->EntityCount("gold"), _manager->HasChanges());
}

// What the mouse is on, or what the player can do with what is in his hand: nothing else on the screen tells.
std::string ZBPBuilderScene::FindTip() const {
    if (Device::IsMobile())
        return _hand->IsBrush() ? "Builder/HAND_BRUSH_TOUCH" : "";
    if (std::string name = _hud->toolbox->PointedTerm(); !name.empty())
        return name;
    if (_hud->controls->hand) // the rest is for those with a mouse and keys
        return _hand->IsBrush() ? "Builder/HAND_BRUSH_TOUCH" : "";
    if (_hand->HasSelectedTiles())
        return "Builder/HAND_AREA";
    if (_hand->HoldsPartner())
        return "Builder/SET_WAY";
    if (_hand->HasTakenUp())
        return "Builder/HAND_MOVED";
    if (_hand->IsBrush())
        return "Builder/HAND_BRUSH";
    return _hand->CanPlaceSeveral() ? "Builder/HAND_SEVERAL" : "";
}

std::string ZBPBuilderScene::FindMissing() const {
    const std::vector<std::string>& required = _manager->GetEditedLevel().requiredEntityNames;
    const auto isMissing = [this](const std::string& name) {
        return _manager->EntityCount(name) == 0 && _hand->NameInHand() != name;
    };
    const auto missing = std::ranges::find_if(required, isMissing);
    return missing == required.end() ? "" : *missing;
}

// Whoever has nothing in hand for a while sees what he needs next hop.
void ZBPBuilderScene::PointToNextStep(float seconds) {
    constexpr float SecondsBetweenHops = 5;
    _secondsIdle = _tutorial || _visit->level->isLobby || _hud->tileEditor->IsEditing() || _hand->IsMoving() ||
                           IsPulloutMenuDisplayed()
                       ? 0
                       : _secondsIdle + seconds;
    if (_secondsIdle < SecondsBetweenHops)
        return;
    _secondsIdle = 0;
    const Component* next = _hud->navBar->playButton;
    if (const std::string missing = FindMissing(); !missing.empty())
        next = _hud->toolbox->Toolbox().GetToolboxItem(missing);
    else if (!_manager->HasReachedPlacementLimit("gold"))
        next = _hud->toolbox->Toolbox().GetToolboxItem("gold");
    if (Squash* squash = next && !_visit->level->IsPublished() ? next->GetComponent<Squash>() : nullptr)
        squash->Pop();
}

// -- What the player has in hand

void ZBPBuilderScene::EndEditing() {
    _hud->tileEditor->EndEditing();
    _hand->PutBack();
}

void ZBPBuilderScene::SetErasing(bool isErasing) {
    _hud->navBar->eraseToggle->SetIsOnSilently(isErasing);
    BuilderTool& tool = isErasing ? static_cast<BuilderTool&>(*_eraser) : *_hand;
    if (&_hud->controls->Tool() == &tool)
        return;
    _hud->controls->SetTool(tool);
    _hud->toolbox->DismissFamilyPopup();
}

void ZBPBuilderScene::TakeOut(EntityToolboxItem& item) {
    SetErasing(false);
    _wasInHand = _hand->NameInHand() == item.entityName;
    _hand->TakeNew(item.entityName);
    _hud->toolbox->DisplayFamilyPopup(item.entityName);
}

void ZBPBuilderScene::Carry(const PointerEvent& event) {
    _hud->controls->NoteDevice(event);
    _hud->toolbox->ClearWay();
    if (event.IsTouch()) // the mouse is looked at in every frame
        _bringing = event;
    _hand->Carry(_hud->controls->PointerAt(event));
}

// The view goes along, and the level moves under a pointer that lies still.
void ZBPBuilderScene::KeepBringing(float seconds) {
    if (!_bringing)
        return;
    _hud->controls->Follow(_hud->controls->PointerAt(*_bringing), seconds);
    _hand->Carry(_hud->controls->PointerAt(*_bringing));
}

// Released over the level, it is there; after a mere click it stays in the hand, and another click puts it away.
void ZBPBuilderScene::LetGo(EntityToolboxItem&, const PointerEvent& event, bool isDragged) {
    const BuilderPointer pointer = _hud->controls->PointerAt(event);
    _bringing.reset();
    if (isDragged || !pointer.isOverInterface)
        _hand->PutDown(pointer);
    else if (_wasInHand)
        _hand->Cancel();
}

// Another one of its family may be had.
void ZBPBuilderScene::Refuse(EntityToolboxItem& item) {
    const std::string name = item.entityName;
    const bool isOffered = _hud->toolbox->DisplayFamilyPopup(name);
    if (!isOffered && !_manager->IsBuilderItemAvailable(name) && LocalBuilderItemManager::IsBuilderItemUnlockable(name))
        BuilderUpgradesPageContent::Offer(*this, name);
}

} // namespace warren
