/*
 * Declares the builder scene and holds the objects that live as long as one visit. OnCreate()
 * provides the HUD, LoadLevel() the visit and all that is built on it, and OnDestroy() releases
 * the latter. The accessors let the guide, the tools and the transitions reach these parts through
 * the scene.
 */
#pragma once

#include "builder/BuilderManager.h"
#include "builder/tools/BuilderMarks.h"
#include "shell/loading/ISceneReadyProvider.h"
#include "shell/menu/PulloutMenuScene.h"
#include "workshop/builder/BuilderGuide.h"
#include "workshop/builder/BuilderStage.h"
#include "workshop/builder/BuilderTools.h"
#include "workshop/builder/BuilderTransitions.h"
#include "workshop/builder/KindPictures.h"

#include <memory>
#include <vector>

namespace warren {

class BuilderHud;
class HeldPicture;
class LevelSaving;

// The scene in which players build a level, with the toolbox at the bottom and the buttons at the top.
class ZBPBuilderScene final : public PulloutMenuScene, public ISceneReadyProvider, public IBuilderVisitScene {
public:
    void LoadLevel(std::shared_ptr<BuilderContext> visit) override;
    void OnVisible() override { _guide.TeachNewcomer(); }
    // Null until LoadLevel() has been called, unlike the references below, which can't express
    // that.
    BuilderContext* Visit() const override { return _visit.get(); }
    void OnLevelUpdated() override;
    void EndEditing() override { _tools->EndEditing(); }
    bool CanBeSaved() override;
    bool FinalizeLevelDefinition() override;

    // These accessors dereference without a check, so they may be used only between LoadLevel()
    // and OnDestroy(). Hud() already works after OnCreate().
    BuilderManager& Manager() const { return *_manager; }
    BuilderStage& Stage() const { return *_stage; }
    MoveAndEditTool& Hand() const { return _tools->Hand(); }
    BuilderHud& Hud() const { return *_hud; }
    BuilderGuide& Guide() { return _guide; }

    // There is no progress in between: the scene is ready as soon as LoadLevel() has created the
    // manager.
    float PercentComplete() const override { return _manager ? 1 : 0; }
    void OnCreate() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    void ShowPurchases();
    void DressRabbit();
    void ListenToButtons();
    void ListenToManager();
    void EscPressed() override;
    void ChangeTheme();
    void ShowTheme();
    void UpdateUndoRedoButtons();

    void ShowError(const BuilderValidationError& error);
    void DisplayEditPublishedLevelModalIfNeeded();

    // Declared in the order of dependence. Members are destroyed in reverse, so the visit outlasts
    // the stage and the manager, which are built on it.
    std::shared_ptr<BuilderContext> _visit;
    std::unique_ptr<BuilderStage> _stage;
    std::unique_ptr<BuilderManager> _manager;
    std::unique_ptr<BuilderTools> _tools;
    std::unique_ptr<KindPictures> _pictures;
    // These three aren't owned here. The canvas makes the first two, and the scene's object holds
    // the component for saving.
    BuilderHud* _hud = nullptr;
    HeldPicture* _heldPicture = nullptr;
    LevelSaving* _saving = nullptr;
    BuilderGuide _guide{*this};
    std::vector<BuilderMarks::Path> _paths; // paths of all moving objects in the level
    Subscription _purchases;
    Subscription _equipped;
    // Subscriptions to the manager's events. Their handlers use the stage and the manager, so they
    // are cleared before either is freed.
    std::vector<Subscription> _edits;
};

} // namespace warren
