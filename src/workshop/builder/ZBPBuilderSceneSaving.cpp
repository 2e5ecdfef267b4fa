#include "workshop/builder/ZBPBuilderScene.h"

#include "backend/accounts/UserRecordManagers.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/Logger.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"

#include <utility>

namespace warren {

bool ZBPBuilderScene::FinalizeLevelDefinition() {
    EndEditing();
    const auto error = _manager->FinalizeLevelDefinition();
    if (error)
        ShowError(*error);
    return !error;
}

void ZBPBuilderScene::ShowError(const BuilderValidationError& error) {
    constexpr RealSeconds Duration = 3;
    LogInfo(*this, "Validation failed: " + error.term + " " + error.objectName);
    NotificationPanel& toast = *NotificationPanel::FindMainPanel(GetScene());
    toast.DisplayErrorTerm(error.term, Duration);
    toast.Text().SetParam("OBJECT_NAME", MediaOf(toast).terms.Get("Objects/" + error.objectName));
    const LevelEntity* entity = _stage->Game().Environment().EntityWithObjectId(error.objectId);
    if (!entity)
        return;
    _stage->Camera().EaseTo(entity->WorldCenter());
    _stage->Overlay().Blink(error.objectId);
}

void ZBPBuilderScene::Save(std::function<void()> onSaved) {
    if (!_isSaving && FinalizeLevelDefinition())
        StartRoutine(SaveLevelRemotely(std::move(onSaved)));
}

// Whatever goes wrong, the level is still here.
Routine ZBPBuilderScene::SaveLevelRemotely(std::function<void()> onSaved) {
    _isSaving = true;
    App& app = *App::Instance();
    ActivityView::Guard busy = app.DisplayActivityView();
    const int32_t savedHash = _visit->level->definitionHash;
    const auto result = co_await app.Client<ZBPRemoteLevelManager>().UpdateLevelContent(*_visit->level, this);
    busy.End();
    _isSaving = false;
    if (!result.success) {
        if (result.failure)
            Toast::DisplayFailure(*result.failure);
        co_return;
    }
    if (const Level& updated = result.success->responseObject.level; updated.id == _visit->level->id)
        *_visit->level = updated;
    _visit->savedHash = savedHash;
    UpdateButtons();
    UpdateNextStep();
    Toast::DisplaySuccess("LEVEL_SAVED");
    if (onSaved)
        onSaved();
}

// Of a run that ended badly. Brought back, they are one step.
void ZBPBuilderScene::OfferUnsavedEdits() {
    const auto unsaved = _unsavedEdits->Find();
    if (!unsaved)
        return;
    Modal& modal = Modals().Create("UnsavedEditsModal");
    modal.DescriptionText().SetParam("LEVEL_NAME", _visit->level->name);
    modal.onActionButtonPressed.AddForever([this, unsaved] {
        const Theme theme = _visit->definition->theme;
        if (!_unsavedEdits->Restore(*unsaved))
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

bool ZBPBuilderScene::AskBeforeLeaving(const std::string& toSceneName, const std::function<void()>& leave) {
    EndEditing();
    if (toSceneName == SceneName::Validation || !_manager->HasChanges())
        return false;
    DismissPulloutMenu();
    Modal& modal = Modals().Create("LeaveBuilderModal");
    modal.DescriptionText().SetParam("LEVEL_NAME", _visit->level->name);
    modal.onActionButtonPressed.AddForever([this, leave] {
        Modals().DismissModal();
        Save(leave);
    });
    Child<Button>(modal, "discard").onClick.AddForever([this, leave] {
        _unsavedEdits->Forget();
        leave();
    });
    Modals().DisplayModal(modal);
    return true;
}

} // namespace warren
