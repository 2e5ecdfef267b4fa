#pragma once

#include "builder/BuilderManager.h"
#include "builder/UnsavedEdits.h"
#include "builder/tools/BuilderMarks.h"
#include "shell/loading/ISceneReadyProvider.h"
#include "shell/menu/PulloutMenuScene.h"
#include "workshop/builder/BuilderGuide.h"
#include "workshop/builder/BuilderStage.h"
#include "workshop/builder/BuilderTools.h"
#include "workshop/builder/BuilderTransitions.h"
#include "workshop/builder/KindPictures.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace warren {

class BuilderHud;
class HeldPicture;

// Where a level is built: the level in the middle, what it can be made of below, and what can be done with it above.
class ZBPBuilderScene final : public PulloutMenuScene, public ISceneReadyProvider, public IBuilderVisitScene {
public:
    void LoadLevel(std::shared_ptr<BuilderContext> visit) override;
    void OnVisible() override { _guide.TeachNewcomer(); }
    const Level* VisitedLevel() const override { return _visit ? _visit->level.get() : nullptr; }
    bool HasUnsavedChanges() const override;
    void Save(std::function<void()> onSaved) override;
    void Forget() override;
    void OnRenamed(const std::string& name) override;

    BuilderManager& Manager() const { return *_manager; }
    BuilderStage& Stage() const { return *_stage; }
    MoveAndEditTool& Hand() const { return _tools->Hand(); }
    BuilderHud& Hud() const { return *_hud; }
    BuilderGuide& Guide() { return _guide; }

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
    void UpdateButtons();

    // False while something is missing; then the player sees what.
    bool FinalizeLevelDefinition();
    void ShowError(const BuilderValidationError& error);
    Routine SaveLevelRemotely(std::function<void()> onSaved);
    void DisplayEditPublishedLevelModalIfNeeded();
    // True when he has been asked.
    bool AskBeforeLeaving(const std::string& toSceneName, const std::function<void()>& leave);

    std::shared_ptr<BuilderContext> _visit;
    std::unique_ptr<BuilderStage> _stage;
    std::unique_ptr<BuilderManager> _manager;
    std::unique_ptr<UnsavedEdits> _unsavedEdits;
    std::unique_ptr<BuilderTools> _tools;
    std::unique_ptr<KindPictures> _pictures;
    BuilderHud* _hud = nullptr;
    HeldPicture* _heldPicture = nullptr;
    BuilderGuide _guide{*this};
    std::vector<BuilderMarks::Path> _paths; // of what stands in the level
    Subscription _purchases;
    Subscription _equipped;
    std::vector<Subscription> _edits;
    bool _isSaving = false;
};

} // namespace warren
