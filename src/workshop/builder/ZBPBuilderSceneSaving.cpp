/*
 * Checks and saves the level, and deals with edits that aren't saved yet. Save() finalizes the
 * definition and then starts a routine that stores it and runs the callback on success. Leaving
 * uses the same path: AskBeforeLeaving() passes the departure as that callback, so the player
 * stays if saving fails. OfferUnsavedEdits() brings back edits that an earlier run left behind.
 */
#include "workshop/builder/ZBPBuilderScene.h"

#include "backend/accounts/UserRecordManagers.h"
#include "core/Logger.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/LevelSaving.h"

#include <utility>

namespace warren {

bool ZBPBuilderScene::FinalizeLevelDefinition() {
    // An unfinished edit must be in the definition before it is checked.
    EndEditing();
    const auto error = _manager->FinalizeLevelDefinition();
    if (error)
        ShowError(*error);
    return !error;
}

void ZBPBuilderScene::ShowError(const BuilderValidationError& error) {
    constexpr RealSeconds Duration = 3;
    LogInfo(*this, "Validation failed: " + error.term + " " + error.objectName);
    DismissPulloutMenu(); // he sees it in the level
    NotificationPanel& toast = *NotificationPanel::FindMainPanel(GetScene());
    toast.DisplayErrorTerm(error.term, Duration);
    toast.Text().SetParam("OBJECT_NAME", MediaOf(toast).terms.Get("Objects/" + error.objectName));
    const LevelEntity* entity = _stage->Game().Environment().EntityWithObjectId(error.objectId);
    // Without an entity there is nothing to move the camera to, and the message stands alone.
    if (!entity)
        return;
    _stage->Camera().EaseTo(entity->WorldCenter());
    _stage->Overlay().Blink(error.objectId);
}

bool ZBPBuilderScene::HasUnsavedChanges() const {
    // A win that isn't saved counts too, even if the level itself is unchanged. Before a level is
    // loaded there is nothing to save.
    return _manager && (_manager->HasChanges() || _visit->hasUnsavedWin);
}

void ZBPBuilderScene::Save(std::function<void()> onSaved) {
    // While a save is running, another call is dropped together with its callback, before the
    // level is even checked.
    if (!_isSaving && FinalizeLevelDefinition())
        StartRoutine(SaveLevelRemotely(std::move(onSaved)));
}

Routine ZBPBuilderScene::SaveLevelRemotely(std::function<void()> onSaved) {
    _isSaving = true;
    const bool isSaved = co_await LevelSaving::Save(_visit);
    // Reset after failure as well, so that the player can try again.
    _isSaving = false;
    UpdateButtons();
    UpdateNextStep();
    // The callback may be empty, as for a save that leads nowhere else.
    if (isSaved && onSaved)
        onSaved();
}

void ZBPBuilderScene::Forget() {
    _unsavedEdits->Forget();
    _visit->savedHash.reset();
    _visit->hasUnsavedWin = false;
}

void ZBPBuilderScene::OnRenamed(const std::string& name) {
    _visit->level->name = name;
    _hud->SetName(name);
}

// Of a run that ended badly. Brought back, they are one step.
void ZBPBuilderScene::OfferUnsavedEdits() {
    // The result has two levels: an empty outer value means that the edits can't be read, an empty
    // inner one that there are none.
    const auto unsaved = _unsavedEdits->Find();
    if (!unsaved)
        Toast::DisplayError("Errors/DAMAGED_EDITS");
    if (!unsaved || !*unsaved)
        return;
    Modal& modal = Modals().Create("UnsavedEditsModal");
    modal.SetCloseButtonEnabled(false); // his next edit would take their place
    modal.DescriptionText().SetParam("LEVEL_NAME", _visit->level->name);
    // The level is copied into the handler, because `unsaved` is gone by the time the button is
    // pressed.
    modal.onActionButtonPressed.AddForever([this, level = **unsaved] {
        // Remembered before Restore(), which can replace the definition's theme. The display is
        // rebuilt for a theme only if it differs.
        const Theme theme = _visit->definition->theme;
        if (!_unsavedEdits->Restore(level))
            Toast::DisplayError("Errors/DAMAGED_LEVEL");
        if (_visit->definition->theme != theme)
            ShowTheme();
        Modals().DismissModal();
    });
    Child<Button>(modal, "forget").onClick.AddForever([this] {
        _unsavedEdits->Forget();
        Modals().DismissModal();
    });
    Modals().DisplayModal(modal);
}

void ZBPBuilderScene::DisplayEditPublishedLevelModalIfNeeded() {
    if (!User::IsLoggedIn() || ZBPUserAppData::Current().ignoreEditPublishedLevelWarning ||
        _visit->ignorePublishedWarning || !_visit->level->IsPublished())
        return;
    // Set before the modal is displayed, so that a second call in this visit shows nothing.
    _visit->ignorePublishedWarning = true;
    Modal& modal = Modals().Create("EditPublishedLevelModal");
    modal.onActionButtonPressed.AddForever([this] { Modals().DismissModal(); });
    Child<GraphicButton>(modal, "IgnoreButton").onClick.AddForever([this] {
        ZBPUserAppData::Current().ignoreEditPublishedLevelWarning = true;
        (void)App::Instance()->Client<RemoteUserAppDataManager>().UpdateUserAppData({"ignoreEditPublishedLevelWarning"},
                                                                                    nullptr);
        Modals().DismissModal();
    });
    Modals().DisplayModal(modal);
}

// Returns false if the caller can leave at once, and true if the player is being asked. In that
// case `leave` is called later or not at all.
bool ZBPBuilderScene::AskBeforeLeaving(const std::string& toSceneName, const std::function<void()>& leave) {
    EndEditing();
    // Comes after EndEditing(), because the edit that it finishes may be the only unsaved change.
    if (toSceneName == SceneName::Validation || !HasUnsavedChanges())
        return false;
    // Copies `leave`, because the player answers after this call has returned.
    const auto discard = [this, leave] {
        _unsavedEdits->Forget();
        leave();
    };
    LevelSaving::Ask(*this, *_visit, [this, leave] { Save(leave); }, discard);
    return true;
}

} // namespace warren
