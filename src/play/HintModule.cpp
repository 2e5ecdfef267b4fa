#include "play/HintModule.h"

#include "core/SharedRandom.h"
#include "engine/MainLoop.h"
#include "engine/Scene.h"
#include "level/LocalBuilderItemManager.h"
#include "play/GameplayManager.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/movement/FreeMovementComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <utility>

namespace warren {

namespace {

// The guide's start cell is outside the level, so that look-ups by cell never find the guide.
constexpr Coordinate OffTheGrid{-1000, -1000};

// Random time until the guide asks the player to follow.
float SecondsToCall() {
    return static_cast<float>(5 + SharedRandom::Generator().Next(3));
}

} // namespace

void HintModule::Begin() {
    _manager.gameState->roundResult.hintUsed = true;
    SpawnBramblewick();
    _hasEventHappened = false;
    ListenForEvents();
    _state = HintState::AwaitingReplayInput;
    _nextDirection.reset();
    _secondsToCall = SecondsToCall();
}

void HintModule::Stop() {
    if (std::exchange(_state, HintState::None) == HintState::None)
        return;
    _heard = {};
    DestroyBramblewick();
    _manager.UpdateRecordingTime();
}

// Slows down the hint after events that the player should see, such as a pushed crate, a lever or an explosion. All of
// them make a sound. Sounds of the rabbit and the guide don't count.
void HintModule::ListenForEvents() {
    LevelEnvironment& environment = _manager.Environment();
    _heard = environment.onCue.Add([this, &environment](const Cue& cue) {
        const bool isOfWalkers = cue.entity == environment.localPlayer || cue.entity == _bramblewickEntity;
        if (cue.kind == Cue::Kind::Sound && !isOfWalkers && _manager.IsRoundActive())
            _hasEventHappened = true;
    });
}

// The guide gets a fixed id. A random one would use the level's random generator, and so change the rest of the round.
void HintModule::SpawnBramblewick() {
    LevelEnvironment& environment = _manager.Environment();
    const TileObjectPtr guide = LocalBuilderItemManager::GetTileObject("bramblewick");
    const LevelEntity* player = environment.localPlayer;
    if (!guide || !player)
        return;
    guide->id = "guide";
    while (environment.EntityWithObjectId(guide->id))
        guide->id += "'";
    _bramblewickEntity = environment.entityPool->UnpoolEntity(guide, &environment);
    _bramblewickEntity->positionTracker->UpdatePosition(player->WorldCenter());
    guide->startCoordinate = OffTheGrid;
    environment.AddLevelEntity(*_bramblewickEntity);
}

void HintModule::DestroyBramblewick() {
    LevelEntity* guide = std::exchange(_bramblewickEntity, nullptr);
    if (!guide)
        return;
    Cues::PlaySound(*guide, "bramblewick_leave");
    Cues::SpawnParticles(*guide, "RemoveCloudParticles");
    _manager.Environment().RemoveEntity(*guide);
}

bool HintModule::HoldsTick(int tick) {
    constexpr float EventDelayFactor = 3;
    const Replay::Input* input =
        _state == HintState::AwaitingReplayInput ? _manager.replayModule.replay.GetReplayInput(tick) : nullptr;
    if (input) {
        MoveBramblewickToNextStep(input->direction);
        _state = HintState::AwaitingPlayerInput;
        _secondsToInput = playerInputDelay * (std::exchange(_hasEventHappened, false) ? EventDelayFactor : 1);
        _manager.UpdateRecordingTime();
    }
    if (!IsAwaitingPlayerInput()) {
        KeepGuideAhead();
        return false;
    }
    // The level stands still, except for the guide's animation.
    if (_bramblewickEntity)
        _bramblewickEntity->skeletonAnimationComponent->SyncedUpdate(tick, 2);
    return true;
}

Vector2 HintModule::NextStep(Direction direction) const {
    return MovementComponentExtensions::ProjectedLandingPosition(_manager.Environment().localPlayer) +
           DirectionExtensions::ToVector2(direction);
}

void HintModule::MoveBramblewickToNextStep(Direction direction) {
    const LevelEnvironment& environment = _manager.Environment();
    if (!environment.localPlayer || !_bramblewickEntity)
        return;
    const Vector2 next = NextStep(direction);
    const LevelEntity* ground = environment.GroundEntityAtPosition(next);
    _bramblewickEntity->freeMovementComponent->MoveTo(ground ? ground->WorldCenter() : next);
    _secondsToCall = SecondsToCall();
}

// Moves the guide on while the rabbit is still moving to the guide's tile, because the guide would hide the rabbit.
// Waits if there is no ground at the next tile yet.
void HintModule::KeepGuideAhead() {
    const LevelEnvironment& environment = _manager.Environment();
    if (!_nextDirection || !environment.localPlayer || !_bramblewickEntity)
        return;
    if (_hasToWait && !environment.localPlayer->isMoving) {
        _hasToWait = false;
        EntityAnimationExtensions::SetSkeletonAnimation(*_bramblewickEntity, AnimationTrack::Secondary, "wait");
    }
    const Vector2 next = NextStep(*_nextDirection);
    const Coordinate tile = LevelEnvironment::CoordinateAt(next);
    if (tile == _ahead || !environment.GroundEntityAtPosition(next))
        return;
    _ahead = tile;
    MoveBramblewickToNextStep(*_nextDirection);
}

void HintModule::Update(float seconds) {
    _secondsToCall -= seconds;
    if (!IsAwaitingPlayerInput())
        return;
    if (_secondsToCall <= 0 && _bramblewickEntity) {
        Cues::ShowMessage(*_bramblewickEntity, "Bramblewick/FOLLOW_ME", 2);
        _secondsToCall = SecondsToCall();
    }
    _secondsToInput -= seconds;
    if (_secondsToInput > 0)
        return;
    _state = HintState::AwaitingFixedUpdate;
    _manager.UpdateRecordingTime();
}

void HintModule::OnInputPlayed() {
    constexpr float MinWaitToAnnounce = 1;
    if (!IsActive())
        return;
    _state = HintState::AwaitingReplayInput;
    const int tick = _manager.Environment().gameplayTick;
    const Replay& replay = _manager.replayModule.replay;
    const auto next = replay.NextTickAfter(tick);
    _nextDirection = next ? std::optional(replay.GetReplayInput(*next)->direction) : std::nullopt;
    _ahead.reset();
    const float wait = next ? static_cast<float>(*next - tick) * MainLoop::FixedDelta : 0;
    _hasToWait = wait > MinWaitToAnnounce && _bramblewickEntity;
    if (_hasToWait)
        Cues::ShowMessage(*_bramblewickEntity, "Bramblewick/WAIT", wait);
}

} // namespace warren
