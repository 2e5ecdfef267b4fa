#include "workshop/builder/LevelSaving.h"

#include "backend/LevelFileManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "builder/BuilderContext.h"
#include "builder/UnsavedEdits.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Child.h"
#include "ui/Label.h"

#include <utility>

namespace warren::LevelSaving {

namespace {

void OnSaved(BuilderContext& visit, int32_t savedHash) {
    visit.savedHash = savedHash;
    visit.hasUnsavedWin = false;
    Toast::DisplaySuccess("LEVEL_SAVED");
}

} // namespace

Task<bool> MayReplaceStored(std::shared_ptr<BuilderContext> visit) {
    if (!visit->level->isKingdom)
        co_return true;
    const auto stored = co_await App::Instance()->Client<ZBPRemoteLevelManager>().GetLevel(visit->level->id, nullptr);
    if (!stored.success || stored.success->responseObject.jsonDefinition == visit->storedDefinition)
        co_return true;
    visit->storedDefinition = stored.success->responseObject.jsonDefinition;
    Toast::DisplayErrorText("Somebody else has saved this level since you opened it. Save again to replace it.");
    co_return false;
}

Task<bool> Save(std::shared_ptr<BuilderContext> visit) {
    if (!visit->file.empty()) {
        const bool isSaved = LevelFileManager::Save(*visit->level, visit->file);
        if (isSaved)
            OnSaved(*visit, visit->level->definitionHash);
        else
            Toast::DisplayError("Errors/UNKNOWN");
        co_return isSaved;
    }
    App& app = *App::Instance();
    ActivityView::Guard busy = app.DisplayActivityView();
    if (!co_await MayReplaceStored(visit))
        co_return false;
    const int32_t savedHash = visit->level->definitionHash;
    const auto result = co_await app.Client<ZBPRemoteLevelManager>().UpdateLevelContent(*visit->level, nullptr);
    busy.End();
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    if (!result.success)
        co_return false;
    if (const Level& updated = result.success->responseObject.level; updated.id == visit->level->id)
        *visit->level = updated;
    visit->storedDefinition = visit->level->jsonDefinition;
    OnSaved(*visit, savedHash);
    co_return true;
}

void Ask(PulloutMenuScene& scene, const BuilderContext& visit, std::function<void()> save,
         std::function<void()> discard) {
    scene.DismissPulloutMenu();
    Modal& modal = scene.Modals().Create("LeaveBuilderModal");
    modal.DescriptionText().SetParam("LEVEL_NAME", visit.level->name);
    modal.onActionButtonPressed.AddForever([&scene, save = std::move(save)] {
        scene.Modals().DismissModal();
        save();
    });
    Child<Button>(modal, "discard").onClick.AddForever(std::move(discard));
    scene.Modals().DisplayModal(modal);
}

void OfferUnsavedEdits(PulloutMenuScene& scene, const BuilderContext& visit, UnsavedEdits& edits,
                       std::function<void()> onThemeChanged) {
    const auto unsaved = edits.Find();
    if (!unsaved)
        Toast::DisplayError("Errors/DAMAGED_EDITS");
    if (!unsaved || !*unsaved)
        return;
    Modal& modal = scene.Modals().Create("UnsavedEditsModal");
    modal.SetCloseButtonEnabled(false); // his next edit would take their place
    modal.DescriptionText().SetParam("LEVEL_NAME", visit.level->name);
    modal.onActionButtonPressed.AddForever(
        [&scene, &visit, &edits, level = **unsaved, onThemeChanged = std::move(onThemeChanged)] {
            const Theme theme = visit.definition->theme;
            if (!edits.Restore(level))
                Toast::DisplayError("Errors/DAMAGED_LEVEL");
            if (visit.definition->theme != theme)
                onThemeChanged();
            scene.Modals().DismissModal();
        });
    Child<Button>(modal, "forget").onClick.AddForever([&scene, &edits] {
        edits.Forget();
        scene.Modals().DismissModal();
    });
    scene.Modals().DisplayModal(modal);
}

} // namespace warren::LevelSaving
