/*
 * Joins one level's play to a menu scene. OnCreate makes the LevelPlay and subscribes the
 * overridable hooks to its manager, LoadLevel fills it, and the end of a round is passed to the
 * hook for its result. A loss leads to a delayed restart; an earlier restart or a hint cancels the
 * waiting one. The play exists only between OnCreate and OnDestroy, and most methods here
 * dereference it without a check.
 */
#include "shell/levels/GameplayScene.h"

#include "backend/records/UserAppSession.h"
#include "core/BehaviourExtensions.h"
#include "core/Benchmark.h"
#include "engine/ListenWhileAlive.h"
#include "presentation/messages/LevelMessages.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/levels/KeyBindings.h"
#include "shell/loading/SceneTransitioner.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "ui/Canvas.h"
#include "ui/panels/ActivityView.h"

#include <utility>

namespace warren {

void GameplayScene::OnCreate() {
    PulloutMenuScene::OnCreate();
    App& app = AppOf(*this);
    // Passing the interface puts the level's layer behind it.
    _play = std::make_unique<LevelPlay>(app.GetProgram(), &app.GetInterface());
    KeyBindings::ApplyTo(_play->Game().Controls().actionSet);
    app.GetInterface().Keys().applyChosenKeys = [](PlayerAction& action) { KeyBindings::ApplyTo(action); };
    GameplayManager& manager = Manager();
    LevelEnvironment& environment = manager.Environment();
    environment.onEntityAdded.AddForever([this, &environment](LevelEntity& entity) {
        // Compares addresses, so localPlayer must already be set when the rabbit is announced.
        if (&entity == environment.localPlayer)
            OnRabbitEntityAdded(entity);
        if (entity.entityName == "ground_ice" && !entity.groundedComponent->groundEntityToCenterTo)
            UserAppSession::AddErrorEvent("GROUND_ICE_COMPONENT_ADD", {{"entity", entity.Description()}});
    });
    environment.movementSystem->onHoleDidFail.AddForever([this](const std::string& problem) {
        UserAppSession::AddErrorEvent("CONTINUE_HOLE_OPERATION", {{"stack", problem}, {"levelId", LevelId()}});
    });
    manager.onSetUpComplete.AddForever([this] { OnEnvironmentSetUpComplete(); });
    manager.onSpawnComplete.AddForever([this] { OnEnvironmentSpawnComplete(); });
    manager.onRoundStart.AddForever([this] { OnRoundStart(); });
    manager.onRoundEnded.AddForever([this](const RoundResult& result) { OnRoundEnded(result); });
    // This event belongs to the app and not to the play, so the subscription is kept and ended by
    // hand in OnDestroy.
    _sceneWillTransition = ListenWhileAlive(*this, app.Transitioner().onSceneWillTransition,
                                            [this](const std::string& to) { OnSceneWillTransition(to); });
}

void GameplayScene::OnDestroy() {
    _sceneWillTransition.End();
    AppOf(*this).GetInterface().Keys().applyChosenKeys = {};
    _play.reset();
}

LevelMessages& GameplayScene::Messages() const {
    return *_play->Stage().GetView().GetComponent<LevelMessages>();
}

std::optional<Failure> GameplayScene::LoadLevel(std::shared_ptr<const Level> level, FoundItems found) {
    _level = std::move(level);
    std::optional<Failure> failure;
    // The play gets its own copy, so changes during the game don't reach the shared level that
    // GetLevel() returns.
    Benchmark::Time("Load level", [&] { failure = _play->Begin(std::make_shared<Level>(*_level), found); });
    if (!failure)
        AppOf(*this).Transitioner().SetCoverColor(_play->CurtainColor());
    return failure;
}

void GameplayScene::DelayedReset(FixedSteps delay) {
    // Only one reset can wait: a second call replaces the first.
    _waitingReset.Stop();
    _waitingReset = BehaviourExtensions::InFixedUpdates(*this, delay, [this] { OnRoundRestarted(); });
}

// After the round's end, a message doesn't pause the level, so that the rabbit's victory dance continues.
bool GameplayScene::IsHeld() const {
    // While the menu is displayed, it decides alone. If pausing isn't allowed, the level runs on,
    // even with a modal open.
    if (IsPulloutMenuDisplayed())
        return isGameplayPauseAllowed;
    if (!Manager().gameState || Manager().gameState->HasEnded())
        return false;
    return ModalDisplayer::AnyModalDisplayed(GetScene()) ||
           ActivityView::IsCovered(AppOf(*this).GetInterface().FrontCanvas());
}

void GameplayScene::OnPulloutMenuDismissed() {
    // The keys may have been changed in the menu. This overload starts from the defaults, so it
    // can be repeated.
    KeyBindings::ApplyTo(_play->Game().Controls().actionSet);
}

void GameplayScene::OnRoundEnded(const RoundResult& result) {
    switch (result.endResult) {
    case EndResult::Win:
    case EndResult::UseHint:
        return OnRoundWon();
    case EndResult::Lose:
        return OnRoundLost(result.destroyer.get());
    case EndResult::Restart:
        return OnRoundRestarted();
    case EndResult::Skip:
        return OnRoundSkipped();
    // These results start nothing; the ended round stays as it is.
    case EndResult::None:
    case EndResult::Quit:
        return;
    }
}

void GameplayScene::OnRoundLost(const TileObject* destroyer) {
    DelayedReset(LevelPlay::StepsToSeeALoss(destroyer));
}

void GameplayScene::BeginHint(const Replay& solution) {
    // A loss may have scheduled a plain restart, which would cut the hint short.
    _waitingReset.Stop();
    _play->BeginHint(solution);
}

void GameplayScene::OnRoundRestarted() {
    // Otherwise a restart by hand during the delay would be followed by a second one.
    _waitingReset.Stop();
    _play->BeginAgain();
}

} // namespace warren
