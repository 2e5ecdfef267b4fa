#pragma once

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "engine/Component.h"
#include "engine/Routine.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace warren {

class App;
class BuilderManager;
class Modal;
struct BuilderContext;
struct RequestFailureInfo;

// A request that saves or publishes a level. SendLevel() sends it, and creates the level again if the backend no longer
// has it.
using LevelUpdate = Task<RequestResult<UpdateLevelResponse>> (ZBPRemoteLevelManager::*)(
    const Level& level, Component* requester, GenericCompletion<UpdateLevelResponse> completion,
    const ContentHashes& replaced);
Task<RequestResult<UpdateLevelResponse>> SendLevel(App& app, std::shared_ptr<BuilderContext> visit, LevelUpdate update);

// Shows why saving failed. If the level was changed elsewhere, the next attempt overwrites that version.
void ShowSaveError(App& app, const std::shared_ptr<BuilderContext>& visit, const RequestFailureInfo& failure);

// Saves the level. Before the player leaves, asks what to do with unsaved changes. Both the builder and the validation
// scene have this component.
class LevelSaving final : public Component {
public:
    void Watch(std::shared_ptr<BuilderContext> visit);

    // Saves the level and tells the player the result. If the level is incomplete, only shows what is missing.
    void Save(std::function<void()> onSaved = {}, std::function<void()> onFailed = {});

    // Offers to restore edits of an earlier visit, e.g. after a crash. Restoring them is one undo step.
    void OfferUnsavedEdits(BuilderManager& manager, const std::function<void()>& onThemeChanged,
                           const std::function<void()>& onAnswered);

    void OnDestroy() override;

private:
    bool AsksBeforeLeaving(const std::string& toSceneName, const std::function<void()>& leave);
    Routine AskAfterStoring(std::string_view reason, std::function<void()> leave);
    Modal& Ask(std::string_view question, const std::function<void()>& leave, const std::function<void()>& onAction);
    Routine Send(std::function<void()> onSaved, std::function<void()> onFailed);

    std::shared_ptr<BuilderContext> _visit;
    bool _isSaving = false;
    RoutineHandle _asking;
};

} // namespace warren
