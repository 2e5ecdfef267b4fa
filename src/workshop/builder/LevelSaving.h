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

// Saves the level as it is now, or publishes it. One that is gone is made anew.
using LevelUpdate = Task<RequestResult<UpdateLevelResponse>> (ZBPRemoteLevelManager::*)(
    const Level& level, Component* requester, GenericCompletion<UpdateLevelResponse> completion,
    const ContentHashes& replaced);
Task<RequestResult<UpdateLevelResponse>> SendLevel(App& app, std::shared_ptr<BuilderContext> visit, LevelUpdate update);

// Why the backend didn't take the level. Whoever hears that it was saved elsewhere has his way when he tries again.
void TellWhyNotSaved(App& app, const std::shared_ptr<BuilderContext>& visit, const RequestFailureInfo& failure);

// Takes what the player has built to where it is kept, and lets him go nowhere before he has said what becomes of the
// rest. Both scenes of a visit have one.
class LevelSaving final : public Component {
public:
    void Watch(std::shared_ptr<BuilderContext> visit);

    // Does nothing while something is missing in the level. The player is told how it went.
    void Save(std::function<void()> onSaved = {}, std::function<void()> onFailed = {});

    // What an earlier visit that ended badly has left of the level. Brought back, it is one step.
    void OfferUnsavedEdits(BuilderManager& manager, const std::function<void()>& onThemeChanged,
                           const std::function<void()>& onAnswered);

    void OnDestroy() override;

private:
    bool AsksBeforeLeaving(const std::string& toSceneName, const std::function<void()>& leave);
    Routine AskOnceKept(std::string_view reason, std::function<void()> leave);
    Modal& Ask(std::string_view question, const std::function<void()>& leave, const std::function<void()>& onAction);
    Routine Send(std::function<void()> onSaved, std::function<void()> onFailed);

    std::shared_ptr<BuilderContext> _visit;
    bool _isSaving = false;
    RoutineHandle _asking;
};

} // namespace warren
