/*
 * Saves a level to a file or to the backend, and holds the player back while there are unsaved
 * changes. Save() lets the scene finalize the definition, then Send() picks the file or the
 * request and runs a callback with the outcome. Watch() hooks into the transitioner, so that
 * leaving passes through AsksBeforeLeaving(), whose modals lead to saving, storing the edits on
 * the device, or leaving. These steps share the BuilderContext with its level, stored hashes and
 * unsaved edits. Watch() has to come before saving or offering edits, which use that context
 * without a check.
 */
#include "workshop/builder/LevelSaving.h"

#include "backend/LevelFileManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "builder/BuilderManager.h"
#include "engine/RecordJson.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "workshop/builder/BuilderTransitions.h"
#include "workshop/builder/EditLevelNamePanel.h"

#include <utility>

namespace warren {

namespace {

bool SaveLevelLocally(const BuilderContext& visit) {
    const bool isSaved = LevelFileManager::Save(*visit.level, visit.file);
    if (!isSaved)
        Toast::DisplayError("Errors/NOT_KEPT");
    return isSaved;
}

Task<bool> SaveLevelRemotely(App& app, std::shared_ptr<BuilderContext> visit) {
    // Lives until the coroutine ends, and so spans all requests that SendLevel() makes.
    const ActivityView::Guard busy = app.DisplayActivityView();
    const auto result = co_await SendLevel(app, visit, &ZBPRemoteLevelManager::UpdateLevelContent);
    if (result.failure)
        ShowSaveError(app, visit, *result.failure);
    // SendLevel() may have given the level a new id, so the response is compared with the current
    // one.
    if (result.success && result.success->responseObject.level.id == visit->level->id)
        *visit->level = result.success->responseObject.level;
    // Has to follow the copy above, because the hash is read from the level itself.
    if (result.success)
        visit->SetStoredHashes({visit->level->definitionHash});
    co_return result.success.has_value();
}

// Stores the edits on this device, and then tells the player that the connection was lost.
Routine TellOfLostConnection(std::shared_ptr<BuilderContext> visit) {
    // The message depends on AreKept(), which is only asked once the writing has ended. The shared
    // pointer keeps the visit alive until then.
    visit->unsavedEdits.Keep();
    while (visit->unsavedEdits.IsWriting())
        co_await NextFrame();
    Toast::DisplayError(visit->unsavedEdits.AreKept() ? "Errors/KEPT_WITHOUT_CONNECTION" : "Errors/NO_INTERNET");
}

} // namespace

// Saves or publishes the level. If the player has deleted it on another device, creates it again with a new id.
Task<RequestResult<UpdateLevelResponse>> SendLevel(App& app, std::shared_ptr<BuilderContext> visit,
                                                   LevelUpdate update) {
    auto& levels = app.Client<ZBPRemoteLevelManager>();
    auto result = co_await (levels.*update)(*visit->level, nullptr, {}, visit->HashesToReplace());
    // A kingdom level is never created again here. Its failure goes back to the caller, like any
    // failure other than a missing level.
    if (!result.failure || !result.failure->IsGone() || visit->level->isKingdom)
        co_return result;
    const auto made = co_await levels.CreateLevel(*visit->level, nullptr);
    if (!made.success)
        co_return {.failure = made.failure};
    visit->unsavedEdits.Forget(); // deletes the edits stored under the level's old id
    visit->level->id = made.success->responseObject.id;
    visit->SetStoredHashes({made.success->responseObject.definitionHash});
    // Comes after the new id and hashes are set, since Forget() has just dropped what was stored
    // under the old id.
    visit->unsavedEdits.OnChange();
    // Repeats the requested update for the new id. If this fails too, the caller gets the failure,
    // and nothing is created a second time.
    co_return co_await (levels.*update)(*visit->level, nullptr, {}, visit->HashesToReplace());
}

void ShowSaveError(App& app, const std::shared_ptr<BuilderContext>& visit, const RequestFailureInfo& failure) {
    if (failure.failureReason == Networking::FailureReason::NoInternet) {
        app.Transitioner().StartRoutine(TellOfLostConnection(visit));
        return;
    }
    Toast::DisplayFailure(failure);
    const JsonText* saved = failure.info.Find("definitionHash");
    // The outer optional is empty if the text can't be parsed, the inner one if it is null. A
    // missing field is read as "null", so in all these cases the stored hashes stay as they are.
    if (const auto hash = FromJson<std::optional<int32_t>>(saved ? saved->text : "null"); hash && *hash)
        visit->SetStoredHashes({**hash});
}

void LevelSaving::Watch(std::shared_ptr<BuilderContext> visit) {
    _visit = std::move(visit);
    // The callback holds `this`, so OnDestroy() has to remove it.
    AppOf(*this).Transitioner().keepInScene = [this](const std::string& to, const std::function<void()>& leave) {
        return AsksBeforeLeaving(to, leave);
    };
}

void LevelSaving::OnDestroy() {
    AppOf(*this).Transitioner().keepInScene = nullptr;
}

void LevelSaving::Save(std::function<void()> onSaved, std::function<void()> onFailed) {
    // A call during a running save is dropped, as is one whose level can't be finalized. Neither
    // callback runs then.
    if (!_isSaving && GetScene().Find<IBuilderVisitScene>()->FinalizeLevelDefinition())
        StartRoutine(Send(std::move(onSaved), std::move(onFailed)));
}

Routine LevelSaving::Send(std::function<void()> onSaved, std::function<void()> onFailed) {
    _isSaving = true;
    // Taken before the request, because the definition may change while the coroutine waits.
    // OnSaved() thus gets the hash from the start of the save.
    const int32_t contentHash = _visit->definition->GetHashCode();
    const bool isSaved =
        _visit->file.empty() ? co_await SaveLevelRemotely(AppOf(*this), _visit) : SaveLevelLocally(*_visit);
    // Reset before the callbacks run, so that they can start another save.
    _isSaving = false;
    if (isSaved) {
        _visit->OnSaved(contentHash);
        Toast::DisplaySuccess("LEVEL_SAVED");
    }
    // Also needed after a failure: SendLevel() may have changed the level's id before its last
    // request failed.
    GetScene().Find<IBuilderVisitScene>()->OnLevelUpdated();
    if (const auto& then = isSaved ? onSaved : onFailed)
        then();
}

// Asks what to do with unsaved changes before the player leaves. Returns false if no question is needed: there are no
// changes, or the player only switches between the builder and the validation scene, which share the changes.
bool LevelSaving::AsksBeforeLeaving(const std::string& toSceneName, const std::function<void()>& leave) {
    // Open edits and an open name field are finished first, so that the check for unsaved changes
    // below includes them.
    GetScene().Find<IBuilderVisitScene>()->EndEditing();
    if (auto* name = GetScene().Find<EditLevelNamePanel>())
        name->SubmitIfOpen();
    const bool staysInVisit = toSceneName == SceneName::Builder || toSceneName == SceneName::Validation;
    if (staysInVisit || !_visit->HasUnsavedChanges())
        return false;
    _asking.Stop(); // ends an earlier attempt to leave, which may still be storing the edits
    // The discard button may have set this during an earlier attempt to leave.
    _visit->unsavedEdits.isGivenUp = false;
    PulloutMenuScene& scene = *GetScene().Find<PulloutMenuScene>();
    scene.DismissPulloutMenu();
    if (GetScene().Find<IBuilderVisitScene>()->CanBeSaved())
        Ask("LeaveBuilderModal", leave, [this, leave] {
            // If saving fails, the player is asked again, this time with the edits stored on the
            // device. `leave` is copied into the callbacks, since they run after this call has
            // returned.
            Save(leave, [this, leave] { _asking = StartRoutine(AskAfterStoring("Modal/LEAVE_UNSAVED_DESC", leave)); });
        });
    else
        _asking = StartRoutine(AskAfterStoring("Modal/LEAVE_UNFINISHED_DESC", leave));
    return true;
}

// Stores the edits on this device, and then asks whether the player wants to leave without saving the level.
Routine LevelSaving::AskAfterStoring(std::string_view reason, std::function<void()> leave) {
    // `reason` is a view that is held across frames and retries, so callers must pass text that
    // outlives them, like the literals in AsksBeforeLeaving().
    _visit->unsavedEdits.Keep();
    while (_visit->unsavedEdits.IsWriting())
        co_await NextFrame();
    // With the edits stored, both buttons leave. Otherwise the action button tries to store them
    // again, which leads back to this question until the writing succeeds or the player leaves.
    if (_visit->unsavedEdits.AreKept())
        Ask("LeaveWithEditsModal", leave, leave).DescriptionText().SetTerm(reason);
    else
        Ask("LeaveUnkeptModal", leave,
            [this, reason, leave] { _asking = StartRoutine(AskAfterStoring(reason, leave)); });
}

Modal& LevelSaving::Ask(std::string_view question, const std::function<void()>& leave,
                        const std::function<void()>& onAction) {
    PulloutMenuScene& scene = *GetScene().Find<PulloutMenuScene>();
    Modal& modal = scene.Modals().Create(question);
    modal.DescriptionText().SetParam("LEVEL_NAME", _visit->level->name);
    modal.onActionButtonPressed.AddForever([&scene, onAction] {
        // Dismissed first, because the action may open the next modal or leave the scene.
        scene.Modals().DismissModal();
        onAction();
    });
    Child<Button>(modal, "discard").onClick.AddForever([this, &scene, leave] {
        scene.Modals().DismissModal();
        // If only this device has the level, keep the edits. Otherwise the whole level would be lost.
        _visit->unsavedEdits.isGivenUp = !_visit->IsOnlyOnDevice();
        leave();
    });
    scene.Modals().DisplayOver(modal);
    return modal;
}

void LevelSaving::OfferUnsavedEdits(BuilderManager& manager, const std::function<void()>& onThemeChanged,
                                    const std::function<void()>& onAnswered) {
    const auto unsaved = _visit->unsavedEdits.Find();
    // An empty outer result means that the stored edits can't be read, an empty inner one that
    // there are none. Both go straight to onAnswered().
    if (!unsaved)
        Toast::DisplayError("Errors/DAMAGED_EDITS");
    if (!unsaved || !*unsaved)
        return onAnswered();
    PulloutMenuScene& scene = *GetScene().Find<PulloutMenuScene>();
    Modal& modal = scene.Modals().Create("UnsavedEditsModal");
    modal.SetCloseButtonEnabled(false); // the player must decide: the next edit overwrites the stored edits
    modal.DescriptionText().SetParam("LEVEL_NAME", _visit->level->name);
    // The modal outlasts this call, so the edits are copied into the callback. `manager` is only
    // referenced, and must live as long as the modal.
    modal.onActionButtonPressed.AddForever([this, &scene, &manager, level = **unsaved, onThemeChanged, onAnswered] {
        // Remembered before the content is replaced, to notice whether the restored edits bring
        // another theme.
        const Theme theme = manager.Definition().theme;
        if (!level.storedHashes.empty())
            _visit->SetStoredHashes(level.storedHashes);
        if (const auto definition = level.LoadLevelDefinition())
            manager.ReplaceContent(**definition);
        else
            Toast::DisplayError("Errors/DAMAGED_LEVEL");
        if (level.hasWin)
            _visit->RestoreWin(level);
        if (manager.Definition().theme != theme)
            onThemeChanged();
        scene.Modals().DismissModal(onAnswered);
    });
    Child<Button>(modal, "forget").onClick.AddForever([this, &scene, onAnswered] {
        _visit->unsavedEdits.Forget();
        scene.Modals().DismissModal(onAnswered);
    });
    scene.Modals().DisplayModal(modal);
}

} // namespace warren
