/*
 * Runs the rounds of a level: builds or resets the environment, passes moves to the rabbit and
 * decides when a round is over. UsePool() creates the environment, so it must come before the
 * methods that create, reset or edit a level, which all go through PrepareRound(). After that,
 * Update() runs once per frame and reads the input, while FixedUpdate() advances the level by
 * ticks. They meet in `gameState` and `_stage`: a first move sets the stage to Starting, and the
 * next suitable tick starts the round. The random seed is kept with the round, so that a replay
 * can use the same one.
 */
#include "play/GameplayManager.h"

#include "core/Logger.h"
#include "core/SharedRandom.h"
#include "core/StringExtensions.h"
#include "engine/MainLoop.h"
#include "engine/Scene.h"
#include "engine/SceneObject.h"
#include "level/LevelDefinition.h"
#include "level/LevelMending.h"
#include "play/GameplayControls.h"
#include "play/Steering.h"
#include "simulation/DestroySystem.h"
#include "simulation/FollowSystem.h"
#include "simulation/TickLog.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

void ShakeWhenHurt(const LevelEntity& player) {
    if (player.destroyComponent)
        player.destroyComponent->shakeOnDestroy = true;
    for (const ElementalType element : {ElementalType::Fire, ElementalType::Ice, ElementalType::Poison}) {
        if (EffectComponent* effect = EffectComponentExtensions::GetEffectComponent(&player, element))
            effect->shakeOnHurt = true;
    }
}

} // namespace

void GameplayManager::OnCreate() {
    _controls = GetComponent<GameplayControls>();
}

// Subscribes before a level is built, so that OnEntityAdded() also sees the entities of the first
// build and can find the player's rabbit among them.
void GameplayManager::UsePool(EntityPool& pool) {
    SceneObject& object = Owner().AddChild(std::make_unique<SceneObject>("Environment"));
    _environment = &object.AddComponent<LevelEnvironment>();
    _environment->entityPool = &pool;
    _environment->onEntityAdded.AddForever([this](LevelEntity& entity) { OnEntityAdded(entity); });
    _environment->destroySystem->onEntityDidDestroy.AddForever(
        [this](const LevelEntity* destroyer, LevelEntity& entity) { OnEntityDestroyed(destroyer, entity); });
}

void GameplayManager::CreateEnvironment(std::shared_ptr<Level> level, std::shared_ptr<LevelDefinition> definition,
                                        const Options& options) {
    replayModule.sessionReplays.clear();
    // Without an old state, PrepareRound() begins at attempt 1 with an empty session id.
    // ResetEnvironment() keeps the state, and so goes on counting in the same session.
    gameState = nullptr;
    PrepareRound(std::move(level), std::move(definition), options);

    std::vector<TileObjectPtr> tileObjects;
    // Passes on clones, so that the definition keeps its own objects for later resets.
    for (const auto& found : gameState->levelDefinition->TileObjects(false))
        tileObjects.push_back(found.object->Clone());
    _environment->entityPool->PrePool(*gameState->levelDefinition);
    _environment->BuildLevel(std::move(tileObjects));
    CompleteEnvironmentSetUp(options);
}

// Keeps ground that can't move or break, which is most of a level. Removes everything that has come out of a container,
// even if that happened before the round began.
void GameplayManager::ResetEnvironment(const Options& options) {
    PrepareRound(gameState->level, gameState->levelDefinition, options);

    std::vector<LevelEntity*> removed;
    // Collects the entities first and removes them after the loop, so that the list isn't changed
    // while it is being walked.
    for (LevelEntity* entity : _environment->AllEntities()) {
        if (entity->ShouldResetOnEnvironmentReset() ||
            gameState->levelDefinition->ContainedTileObjectWithId(entity->Id()))
            removed.push_back(entity);
    }
    _environment->RemoveEntities(removed);
    _environment->RemoveEntitiesAddedDuringGameplay();

    std::vector<TileObjectPtr> tileObjects;
    for (const auto& found : gameState->levelDefinition->TileObjects(false)) {
        // An entity that was kept is still found by its id. Only objects without an entity are
        // added again, so none appears twice.
        if (!_environment->EntityWithObjectId(found.object->id))
            tileObjects.push_back(found.object->Clone());
    }
    _environment->AddLevelEntities(std::move(tileObjects));
    CompleteEnvironmentSetUp(options);
}

void GameplayManager::EditEnvironment(std::shared_ptr<Level> level, std::shared_ptr<LevelDefinition> definition) {
    gameState = nullptr;
    PrepareRound(std::move(level), std::move(definition), {});
    LevelEnvironment& environment = *_environment;
    environment.BuildLevel({});
    environment.BeginRound();
    // Must come after PrepareRound(), which turns build mode off. In build mode FixedUpdate() only
    // updates animations, so no tick is counted and no round starts.
    environment.isBuildMode = true;
    environment.gameplayTick = LevelEnvironment::EditingTick;

    std::vector<TileObjectPtr> tileObjects;
    for (const auto& found : gameState->levelDefinition->TileObjects(false))
        tileObjects.push_back(found.object->Clone());
    environment.RestoreLevelEntities(std::move(tileObjects));
    onSetUpComplete.Raise();
}

void GameplayManager::PrepareRound(std::shared_ptr<Level> level, std::shared_ptr<LevelDefinition> definition,
                                   const Options& options) {
    // Read before `gameState` is replaced below. After attempt 3, a reset gives attempt 4.
    const int attempt = gameState ? gameState->roundResult.attempt + 1 : 1;
    std::string sessionId = gameState ? gameState->roundResult.sessionId : std::string();

    replayModule.Stop();
    replayModule.PrepareRound();
    if (options.isHint)
        slowTimeModule.EndSlowTime();
    _stage = Stage::Open;
    _syncedUpdateCallbacks.clear();
    // A replay brings its own seed, because its inputs only fit the random numbers with which they
    // were recorded. Without a replay, or with an empty one, the seed of the options is used.
    _randomSeed = options.replay && !options.replay->IsEmpty() ? options.replay->randomSeed : options.randomSeed;

    _environment->isBuildMode = false;
    _environment->gameplayTick = LevelEnvironment::PreEnvironmentTick;
    _environment->random = Random(_randomSeed);
    // Must come before the next statement, which moves `level` away.
    _environment->entityPool->theme = MendTheme(level->theme);
    gameState = std::make_shared<ZBPGameState>(std::move(level), std::move(definition), std::move(sessionId),
                                               options.goldFoundMask, options.gemFoundMask);
    gameState->roundResult.attempt = attempt;
    gameState->roundResult.slowTimeUsed = slowTimeModule.IsActive();
    _environment->gameState = gameState;
}

void GameplayManager::CompleteEnvironmentSetUp(const Options& options) {
    LevelEnvironment& environment = *_environment;
    environment.BeginRound();
    for (const auto& [id, group] : gameState->levelDefinition->LinkedGroundGroupById())
        environment.TrackLinkedGroundGroup(group);
    // Runs when all entities exist, so an entity can be linked to one that comes later in the
    // level.
    for (LevelEntity* entity : environment.AllEntities())
        SetLinkedEntities(*entity);

    // Resets the random generator, because building a level takes more random numbers than resetting a level.
    environment.random = Random(_randomSeed);
    // Counting starts here. Until now the tick was PreEnvironmentTick, so that building the level
    // doesn't count as play.
    environment.gameplayTick = 0;
    gameState->StartRecordingTime();
    environment.Tell<IEnvironmentSetUpListener>(
        [](IEnvironmentSetUpListener& listener) { listener.OnEnvironmentSetUpComplete(); });

    if (options.replay)
        replayModule.BeginPlaying(*options.replay);
    else
        replayModule.BeginRecording(_randomSeed);
    if (options.isHint)
        hintModule.Begin();
    // A pause outlasts a reset. Pausing again passes it on to the environment and reconsiders the
    // clock, which was started above.
    if (_isPaused)
        Pause();
    environment.LogSyncedUpdateComponentCounts();
    onSetUpComplete.Raise();
}

// Links the entity to the entities that the level lists for it. Levels are untrusted: a listed entity may be missing,
// or may be one that can't be toggled.
void GameplayManager::SetLinkedEntities(LevelEntity& entity) {
    if (!entity.linkableComponent)
        return;
    for (const std::string& id : entity.tileObject->linkedObjectIds) {
        LevelEntity* linked = _environment->EntityWithObjectId(id);
        if (!linked) {
            LogWarning(*this, "Missing linked entity with id " + id);
            continue;
        }
        entity.linkableComponent->LinkEntity(*linked);
        // If a switch lists an entity that can't be toggled, the rest of the loop body is skipped,
        // so the engine of that entity keeps its state. The link made above remains.
        if (entity.switchComponent) {
            if (!linked->toggleComponent) {
                LogWarning(*this, "The linked entity with id " + id + " can't be toggled");
                continue;
            }
            linked->toggleComponent->LinkToSwitch(entity);
        }
        // The engine runs only if neither condition speaks against it. With `disableIfLinked` set,
        // the link alone turns it off, whatever state the tile object begins in.
        if (ToggleEngineComponent* engine = linked->toggleEngineComponent)
            engine->SetEngineEnabled(!engine->disableIfLinked && !linked->tileObject->BeginsInEngineOffState(), true);
    }
}

// Finds the rabbit that the player controls. Skips rabbits that can't move: the catalogue may come from a server, and
// declare any object a rabbit. Nothing can hurt the player's rabbit before its first move, except in a lobby, where
// rounds have no start.
void GameplayManager::OnEntityAdded(LevelEntity& entity) {
    // The first suitable rabbit wins, because later ones find `localPlayer` already set.
    if (entity.GetSpecialType() != SpecialType::Rabbit || !entity.movementComponent || _environment->localPlayer)
        return;
    const std::string* user = entity.tileObject->metadata.Find("user");
    // A rabbit without a user is free to take. One that names another user is skipped.
    if (user && *user != userId)
        return;
    _environment->localPlayer = &entity;
    entity.tileObject->metadata["user"] = userId;
    ShakeWhenHurt(entity);
    if (!gameState->level->isLobby)
        entity.SetVulnerable(false);
}

void GameplayManager::OnEntityDestroyed(const LevelEntity* destroyer, const LevelEntity& entity) {
    // The first result counts: if the rabbit is destroyed after a win, the round stays won. The
    // destroyer is cloned, so the result doesn't depend on an entity that may be removed later.
    if (&entity == _environment->localPlayer && !gameState->HasEnded())
        gameState->End(EndResult::Lose, destroyer && destroyer->tileObject ? destroyer->tileObject->Clone() : nullptr);
}

void GameplayManager::FixedUpdate() {
    if (!gameState)
        return;
    LevelEnvironment& environment = *_environment;
    if (environment.isBuildMode) {
        environment.UpdateAnimations();
        return;
    }
    // Comes before the check for a pause, so the end of a round is still announced while the game
    // is paused.
    EndRoundIfOver();
    if (_isPaused || !environment.IsSetUpComplete() || hintModule.HoldsTick(environment.gameplayTick + 1))
        return;

    // The counter goes up first, so the callbacks and modules below already see the new tick.
    ++environment.gameplayTick;
    ProcessOnSyncedUpdateCallbacks();
    slowTimeModule.BeforeTick(environment.gameplayTick);
    // While entities are still spawning, the tick ends here: no round can start, the replay module
    // isn't asked and no fixed time is added.
    if (!environment.IsSpawnComplete()) {
        environment.SyncedUpdate(2, true);
        return;
    }
    if (environment.gameplayTick == LevelEnvironment::SpawnCompleteTick) {
        environment.Tell<IEnvironmentSpawnListener>(
            [&environment](IEnvironmentSpawnListener& listener) { listener.OnEnvironmentSpawnComplete(environment); });
        onSpawnComplete.Raise();
    }

    // A first move only requests the start. The round begins here, before the level is updated, so
    // its first update already runs with the round active. A request made during spawning or a
    // pause would wait.
    if (_stage == Stage::Starting && !replayModule.IsPlaying()) {
        _stage = Stage::Open;
        StartRound();
    }
    // If the replay module refuses the tick, the level isn't updated and no time is added.
    if (!replayModule.BeforeUpdate())
        return;
    UpdateEnvironment();
    if (gameState->isRoundActive && gameState->IsRecordingTime())
        gameState->roundResult.fixedTime += MainLoop::FixedDelta;
    replayModule.AfterUpdate();
    EndRoundIfOver();
}

void GameplayManager::ScheduleSyncedCallback(int inTicks, std::function<void()> callback) {
    // At tick 100, a value of 5 runs the callback at the beginning of tick 105. `inTicks` must be
    // at least 1, because the counter goes up before the callbacks of a tick are looked for.
    const int tick = _environment->gameplayTick + inTicks;
    SyncedUpdateCallback scheduled = {{}, tick, std::move(callback)};
    // Draws again until no waiting callback equals the new one. The letters come from the shared
    // generator, so they don't use up numbers of the level's seeded sequence.
    do
        scheduled.id = std::to_string(tick) + StringExtensions::RandomAlphaNumericString(2, SharedRandom::Generator());
    while (std::ranges::find(_syncedUpdateCallbacks, scheduled) != _syncedUpdateCallbacks.end());
    _syncedUpdateCallbacks.push_back(std::move(scheduled));
}

void GameplayManager::ProcessOnSyncedUpdateCallbacks() {
    const auto isLater = [this](const SyncedUpdateCallback& scheduled) {
        return scheduled.tick != _environment->gameplayTick;
    };
    // Moves the due callbacks to the end. The partition is stable, so callbacks for the same tick
    // run in the order in which they were scheduled.
    const auto due = std::ranges::stable_partition(_syncedUpdateCallbacks, isLater);
    // Copies the due callbacks and erases them before they run, because a callback may schedule
    // another and so change the list.
    const std::vector<SyncedUpdateCallback> callbacks(due.begin(), due.end());
    _syncedUpdateCallbacks.erase(due.begin(), due.end());
    for (const SyncedUpdateCallback& scheduled : callbacks)
        scheduled.callback();
}

// Updates the level. If that throws an exception, logs in which tick.
void GameplayManager::UpdateEnvironment() {
    try {
        _environment->SyncedUpdate(_environment->SyncedDeltaTicks(), false);
    } catch (const std::exception& exception) {
        TickLogException(_environment->gameplayTick, *this, exception, "The tick failed");
        // Only adds the tick to the log. The caller still gets the exception, and the rest of
        // FixedUpdate() is skipped.
        throw;
    }
}

void GameplayManager::StartRound() {
    TickLogInfo(_environment->gameplayTick, *this, "OnRoundStart");
    gameState->Start(false);
    _environment->followSystem->skipUpdates = false;
    // Ends the protection that OnEntityAdded() gave the rabbit.
    if (_environment->localPlayer)
        _environment->localPlayer->SetVulnerable(true);
    _environment->Tell<IRoundStartListener>([](IRoundStartListener& listener) { listener.OnRoundStart(); });
    onRoundStart.Raise();
}

void GameplayManager::EndRoundIfOver() {
    // A round ends in two steps. If the rabbit is lost during tick 200, the call at the end of
    // that tick runs EndRound(), and the call at the start of the next fixed update raises
    // `onRoundEnded`. Listeners of the first step can thus finish before the result is passed on.
    if (_stage == Stage::Ending) {
        _stage = Stage::Ended;
        onRoundEnded.Raise(gameState->roundResult);
    }
    // Relies on the order of the stages: Ending and Ended must come after Open and Starting, or a
    // round could end twice.
    if (_stage < Stage::Ending && gameState->HasEnded())
        EndRound();
}

void GameplayManager::EndRound() {
    // Set before anything is told about the end, so a nested call can't enter EndRound() again.
    _stage = Stage::Ending;
    replayModule.OnRoundEnd();
    gameState->isRoundActive = false;
    gameState->StopRecordingTime();
    onRoundDecided.Raise();

    const EndResult result = gameState->roundResult.endResult;
    LogInfo(*gameState, "Ending round with result: " + std::string(NameOf(result)));
    TickLogInfo(_environment->gameplayTick, *this, "EndRound: " + gameState->ToString());
    _environment->followSystem->skipUpdates = true;
    _environment->Tell<IRoundEndListener>([result](IRoundEndListener& listener) { listener.OnRoundEnd(result); });
}

void GameplayManager::Update() {
    const float seconds = GetScene().clock.delta;
    if (_controls)
        MovePlayer();
    if (!_isPaused)
        hintModule.Update(seconds);
    // Adds up frame times, while `fixedTime` grows by a fixed step per updated tick. The two can
    // therefore differ slightly.
    if (gameState && gameState->IsRecordingTime())
        gameState->roundResult.time += seconds;
}

// If the rabbit can't take the move in this frame, the move is dropped.
void GameplayManager::MovePlayer() {
    const Direction direction = _controls->CurrentMoveDirection();
    // Cleared even if the move isn't accepted, so a swipe made during a zoom or a pause doesn't
    // move the rabbit later.
    _controls->ClearInput();
    if (!ShouldAcceptPlayerInput())
        return;
    Steering::Turn(*_environment->localPlayer, *_controls);
    if (direction != Direction::None)
        OnPlayerInput(direction);
}

bool GameplayManager::ShouldAcceptPlayerInput() const {
    // The order matters: `gameState` is checked before it is used, and `localPlayer` before it is
    // passed to IsHeld(). Callers rely on this too, and use the rabbit without another check.
    return gameState && !_environment->isBuildMode && !_isPaused && !gameState->HasEnded() &&
           !replayModule.IsPlaying() && !(_controls && _controls->IsZooming()) && _environment->IsSpawnComplete() &&
           _environment->localPlayer && !Steering::IsHeld(*_environment->localPlayer);
}

void GameplayManager::OnPlayerInput(Direction direction) {
    // Before the round is active, a move also asks for its start. The move itself is queued at
    // once.
    if (!gameState->isRoundActive)
        _stage = Stage::Starting;
    LevelEntity* player = _environment->localPlayer;
    MovementComponentExtensions::QueueMoveByEntity(*player, direction, player);
}

void GameplayManager::Pause() {
    _isPaused = true;
    UpdateRecordingTime();
    _environment->SetPaused(true);
}

void GameplayManager::Resume() {
    _isPaused = false;
    UpdateRecordingTime();
    _environment->SetPaused(false);
}

void GameplayManager::UpdateRecordingTime() const {
    if (!gameState)
        return;
    // From Ending on, the clock stays stopped, so resuming after the end of a round adds no time
    // to its result.
    if (IsStandingStill() || _stage >= Stage::Ending)
        gameState->StopRecordingTime();
    else
        gameState->StartRecordingTime();
}

} // namespace warren
