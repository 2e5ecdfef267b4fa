#pragma once

#include "builder/BuilderManager.h"
#include "builder/UnsavedEdits.h"
#include "builder/tools/BuilderMarks.h"
#include "builder/tools/EraseTool.h"
#include "builder/tools/MoveAndEditTool.h"
#include "shell/loading/ISceneReadyProvider.h"
#include "shell/menu/PulloutMenuScene.h"
#include "workshop/builder/BuilderStage.h"
#include "workshop/builder/BuilderTransitions.h"
#include "workshop/builder/EntityToolbox.h"
#include "workshop/builder/HeldPicture.h"
#include "workshop/builder/KindPictures.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class BuilderControls;
class BuilderHud;
class BuilderTutorial;
class MouseListener;

// Where a level is built: the level in the middle, what it can be made of below, and what can be done with it above.
class ZBPBuilderScene final : public PulloutMenuScene,
                              public ISceneReadyProvider,
                              public IBuilderVisitScene,
                              public IToolboxDelegate {
public:
    void LoadLevel(std::shared_ptr<BuilderContext> visit) override;
    void OnVisible() override;
    const Level* VisitedLevel() const override { return _visit ? _visit->level.get() : nullptr; }
    bool HasUnsavedChanges() const override;
    void Save(std::function<void()> onSaved) override;
    void Forget() override;
    void OnRenamed(const std::string& name) override;

    BuilderManager& Manager() const { return *_manager; }
    BuilderStage& Stage() const { return *_stage; }
    MoveAndEditTool& Hand() const { return *_hand; }
    BuilderHud& Hud() const { return *_hud; }

    // The standing line over the level.
    void UpdateNextStep();

    float PercentComplete() const override { return _manager ? 1 : 0; }
    void OnCreate() override;
    void LateUpdate() override;
    void OnDestroy() override;

    void TakeOut(EntityToolboxItem& item) override;
    void Carry(const PointerEvent& event) override;
    void LetGo(EntityToolboxItem& item, const PointerEvent& event, bool isDragged) override;
    void Refuse(EntityToolboxItem& item) override;

private:
    void Teach();
    void ToggleHelp();
    void ShowPurchases();
    void ListenToButtons();
    void ListenToManager();
    void EscPressed() override;
    void ShowHeld(const BuilderMarks& marks);
    void ChangeTheme();
    void ShowTheme();
    void UpdateButtons();
    void PointToNextStep(float seconds);
    std::string FindTip() const;
    std::string FindMissing() const; // without which nobody can play here; empty when there is all
    void KeepBringing(float seconds);
    void SetErasing(bool isErasing);
    void EndEditing(); // of a tile, or of whatever is in his hand

    // False while something is missing; then the player sees what.
    bool FinalizeLevelDefinition();
    void ShowError(const BuilderValidationError& error);
    Routine SaveLevelRemotely(std::function<void()> onSaved);
    void OfferUnsavedEdits();
    void DisplayEditPublishedLevelModalIfNeeded();
    // True when he has been asked.
    bool AskBeforeLeaving(const std::string& toSceneName, const std::function<void()>& leave);

    std::shared_ptr<BuilderContext> _visit;
    std::unique_ptr<BuilderStage> _stage;
    std::unique_ptr<BuilderManager> _manager;
    std::unique_ptr<UnsavedEdits> _unsavedEdits;
    std::unique_ptr<MoveAndEditTool> _hand;
    std::unique_ptr<EraseTool> _eraser;
    std::unique_ptr<KindPictures> _pictures;
    BuilderHud* _hud = nullptr;
    HeldPicture* _heldPicture = nullptr;
    Ref<MouseListener> _mouse;
    std::vector<BuilderMarks::Path> _paths; // of what stands in the level
    Ref<BuilderTutorial> _tutorial;         // until he knows
    Subscription _purchases;
    std::vector<Subscription> _edits;
    float _secondsIdle = 0;
    std::string _tip;                      // a term; empty when there is none
    std::optional<PointerEvent> _bringing; // a finger, something from a toolbox into the level
    bool _wasMoving = false;
    bool _wasInHand = false; // what is taken out again
    bool _isSaving = false;
};

} // namespace warren
