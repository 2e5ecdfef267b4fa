#include "RoundPlayer.h"

#include "EntityState.h"

#include "engine/Reproducible.h"
#include "play/MoveList.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/SkeletonComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace warren {

namespace {

constexpr GameplayManager::Options Round = {.randomSeed = 1};

// A move takes fewer ticks than this, even through a burrow, through a portal or on a long slide.
constexpr int MostTicksOfAMove = 250;

constexpr int MostTicksOfAStroll = 4000;

// In half seconds. A shot crosses half a level in this time.
constexpr int RestsOfAShot = 2;

// Whether the entity is a shot or a short effect. Neither changes the level, and near a turret there is always a shot.
bool IsPassing(const LevelEntity& entity) {
    constexpr std::array Kinds = {ObstacleType::Projectile, ObstacleType::Explosion, ObstacleType::Fire,
                                  ObstacleType::Ice, ObstacleType::Poison};
    return std::ranges::find(Kinds, entity.GetObstacleType()) != Kinds.end();
}

// Whether a skeleton is pausing between two steps. It stops for good when the next step would lead off the ground.
bool IsBetweenSteps(const LevelEntity& entity) {
    const MoveOperationPtr last = entity.movementComponent ? entity.movementComponent->lastMoveOperation : nullptr;
    return last && last->ProjectedLandingEntity() &&
           std::ranges::any_of(entity.components, [](EntityComponent* component) {
               const auto* skeleton = ComponentCast<SkeletonComponent>(*component);
               return skeleton && !skeleton->IsIdle();
           });
}

// Whether an entity stands still but is about to move: a goat or a snowman before its attack, a pausing skeleton, or a
// character that struggles in a web.
bool IsWindingUp(const LevelEntity& entity) {
    if (entity.groundedComponent && entity.groundedComponent->IsAttemptingToUnstick())
        return true;
    if (IsBetweenSteps(entity))
        return true;
    return entity.movementComponent && !entity.projectileShooterComponent && entity.attackComponent &&
           !entity.attackComponent->IsIdle();
}

} // namespace

uint64_t Outcome::State() const {
    uint64_t state = place;
    for (const uint64_t coin : gold)
        state = Mix(state) + coin;
    return state;
}

RoundPlayer::RoundPlayer(const std::shared_ptr<Level>& level) {
    if (const auto failure = _game.Load(level, Round))
        throw std::invalid_argument(failure->message);
}

void RoundPlayer::Run(const std::string& moves, const std::function<void()>& afterTick) {
    _game.Manager().ResetEnvironment(Round);
    // Stops recording the replay, which most rounds don't need, because hashing the state at each move is slow.
    if (!_game.Manager().replayModule.checksStates)
        _game.Manager().replayModule.Stop();
    RunOn(moves, afterTick);
}

// Plays the moves, and then waits until the rabbit can take another one.
void RoundPlayer::RunOn(const std::string& text, const std::function<void()>& afterTick) {
    const ZBPGameState& state = *_game.Manager().gameState;
    MoveList moves(text);
    int patience = MostTicksOfAMove * static_cast<int>(text.size() + 1);
    do {
        moves.BeforeTick(_game);
        _game.Tick();
        if (afterTick)
            afterTick();
        _isStuck = --patience == 0;
    } while (!state.HasEnded() && !_isStuck &&
             !(moves.IsOver() && _game.IsPlayerAtRest() && _game.Manager().ShouldAcceptPlayerInput()));
}

Outcome RoundPlayer::Play(const std::string& moves, int mostRests, std::optional<uint64_t> stateToLeave) {
    Run(moves);
    return Settle(mostRests, stateToLeave);
}

Outcome RoundPlayer::GoOn(const std::string& moves, int mostRests, std::optional<uint64_t> stateToLeave) {
    RunOn(moves);
    return Settle(mostRests, stateToLeave);
}

Outcome RoundPlayer::Settle(int mostRests, std::optional<uint64_t> stateToLeave) {
    const ZBPGameState& state = *_game.Manager().gameState;
    Outcome outcome;
    const auto look = [&] {
        const std::vector<Glance> before = Look();
        _game.Tick();
        Compare(before, Look(), outcome);
    };
    const auto rest = [&] {
        for (int tick = 0; tick < MoveList::TicksOfAWait && !state.HasEnded(); ++tick)
            _game.Tick();
        ++outcome.rests;
        if (!state.HasEnded())
            look();
    };
    if (!state.HasEnded() && !_isStuck)
        look();
    // Shots aren't part of the state. Wait until they have hit, so that no solution depends on running
    // between two shots.
    while (mostRests > 0 && !stateToLeave && outcome.rests < RestsOfAShot && IsUnderFire() && !_isStuck &&
           !state.HasEnded())
        rest();
    while ((stateToLeave ? outcome.State() == stateToLeave : outcome.isRestless) && outcome.rests < mostRests &&
           !state.HasEnded())
        rest();
    outcome.endResult = state.roundResult.endResult;
    MarkFoundGold(outcome);
    outcome.isStuck = _isStuck;
    return outcome;
}

bool RoundPlayer::IsUnderFire() const {
    return std::ranges::any_of(_game.Environment().AllEntities(),
                               [](const LevelEntity* entity) { return entity->projectileShooterComponent != nullptr; });
}

std::vector<RoundPlayer::Glance> RoundPlayer::Look() const {
    std::vector<Glance> glances;
    for (const LevelEntity* entity : _game.Environment().AllEntities()) {
        if (entity->ShouldResetOnEnvironmentReset() && !IsPassing(*entity))
            glances.push_back({entity, EntityState(*entity), entity->WorldCenter(), Countdowns(*entity)});
    }
    return glances;
}

// Compares two successive ticks to find what moves. A moving entity is described by its direction and its position in
// half tiles; otherwise, each moment of a ferry's tour would be a state of its own.
void RoundPlayer::Compare(const std::vector<Glance>& before, const std::vector<Glance>& after, Outcome& outcome) {
    outcome.isRestless = before.size() != after.size();
    const LevelEntity* rabbit = _game.Environment().localPlayer;
    outcome.isTimeless = std::ranges::none_of(before, [rabbit](const Glance& glance) {
        const bool isCharacter = glance.entity->itemInventoryComponent;
        return glance.entity->projectileShooterComponent || (isCharacter && glance.entity != rabbit);
    });
    outcome.place = outcome.things = 0;
    outcome.gold = {};
    for (size_t i = 0; i < before.size(); ++i) {
        const Glance& glance = before[i];
        outcome.isRestless = outcome.isRestless || IsWindingUp(*glance.entity);
        uint64_t state = glance.state;
        if (i < after.size() && after[i].entity == glance.entity && after[i].state != state) {
            outcome.isRestless = true;
            const Vector2 way = after[i].center - glance.center;
            if (way != Vector2())
                state = StateOnTheWay(*glance.entity, Coordinate(glance.center * 2), way);
        }
        if (IsGold(*glance.entity)) {
            const std::vector<std::string>& ids = _game.Manager().gameState->levelDefinition->GoldObjectIds();
            const auto coin = static_cast<size_t>(std::ranges::find(ids, glance.entity->Id()) - ids.begin());
            if (coin < outcome.gold.size())
                outcome.gold[coin] = state;
            continue;
        }
        outcome.place += state;
        if (glance.entity != _game.Environment().localPlayer)
            outcome.things += state;
    }
    CompareCountdowns(before, after, outcome);
    outcome.place = Mix(outcome.place) + outcome.isRestless;
    MarkFoundGold(outcome);
}

// Adds the countdowns of fuses, flames and ice to the hash of the state. If nothing else moves, only adds the
// differences between the countdowns: states that only differ in the time that has passed count as the same, because
// the player can wait.
void RoundPlayer::CompareCountdowns(const std::vector<Glance>& before, const std::vector<Glance>& after,
                                    Outcome& outcome) {
    outcome.isMoving = outcome.isRestless;
    outcome.elapsed = 0;
    bool isFirst = true;
    for (size_t i = 0; i < before.size() && !outcome.isMoving; ++i) {
        if (before[i].countdowns == after[i].countdowns)
            continue;
        outcome.isRestless = true;
        for (const int ticks : before[i].countdowns) {
            outcome.elapsed = isFirst ? ticks : std::min(outcome.elapsed, ticks);
            isFirst = false;
        }
    }
    for (size_t i = 0; i < before.size(); ++i) {
        for (const int ticks : before[i].countdowns) {
            const uint64_t state = Mix(before[i].state + static_cast<uint64_t>(ticks - outcome.elapsed));
            outcome.place += state;
            outcome.things += state;
        }
    }
}

void RoundPlayer::MarkFoundGold(Outcome& outcome) {
    for (const int coin : _game.Manager().gameState->goldIndexesFoundThisRound)
        outcome.gold[static_cast<size_t>(coin)] = Outcome::Found;
}

RoundPlayer::StateById RoundPlayer::States() const {
    StateById states;
    for (const LevelEntity* entity : _game.Environment().AllEntities())
        states[entity->entityName + ' ' + entity->Id()] = EntityState(*entity);
    return states;
}

bool RoundPlayer::WinsWithAllGold(const std::string& moves) {
    const Outcome outcome = Play(moves);
    return outcome.endResult == EndResult::Win && outcome.HasAllGold();
}

std::string RoundPlayer::RemoveNeedlessWaits(std::string moves) {
    constexpr size_t FirstLook = 2;
    for (size_t i = FirstLook; i < moves.size();) {
        std::string shorter = moves;
        shorter.erase(i, 1);
        if (moves[i] == '.' && WinsWithAllGold(shorter))
            moves = std::move(shorter);
        else
            ++i;
    }
    return moves;
}

bool RoundPlayer::WinsWithRests(const std::string& moves) {
    constexpr size_t MostRests = 30; // in half seconds; longer than a ferry is away
    std::string calmRound;
    for (const char move : moves)
        calmRound += move == '.' ? std::string() : move + std::string(FewestRests, '.');
    if (WinsWithAllGold(calmRound))
        return true;

    std::string round;
    for (size_t i = 0; i < moves.size(); ++i) {
        round += moves[i];
        const std::string others = moves.substr(i + 1);
        if (moves[i] == '.' || others.empty())
            continue;
        size_t rests = FewestRests;
        while (rests <= MostRests && !WinsWithAllGold(round + std::string(rests, '.') + others))
            ++rests;
        if (rests > MostRests)
            return false;
        round.append(rests, '.');
    }
    return true;
}

std::set<std::string> RoundPlayer::ThingsUsedBy(const std::string& moves) {
    constexpr float Near = 0.5F;
    StateById before;
    std::set<std::string> names;
    Run(moves, [&] {
        const LevelEntity* rabbit = _game.Environment().localPlayer;
        StateById now = States();
        for (const auto& [name, state] : before) {
            const auto left = now.find(name);
            if (left == now.end() || left->second != state)
                names.insert(name.substr(0, name.find(' ')));
        }
        for (const LevelEntity* entity : _game.Environment().AllEntities()) {
            if (rabbit && entity->DistanceTo(*rabbit) < Near)
                names.insert(entity->entityName);
        }
        before = std::move(now);
    });
    for (const char* everywhere : {"rabbit", "gold", "portal_ground", "ground"})
        names.erase(everywhere);
    return names;
}

// Whether a step in this direction ends on ground without danger. On ice, the rabbit slides over several cells.
bool RoundPlayer::IsSafe(Direction direction) const {
    const LevelEnvironment& environment = _game.Environment();
    const LevelEntity& rabbit = *environment.localPlayer;
    const Vector2 step = DirectionExtensions::ToVector2(direction);
    const auto isInTheWay = [](const LevelEntity& entity) {
        return entity.collisionComponent && entity.collisionComponent->isSolid &&
               !FlatnessComponentExtensions::IsFlat(&entity);
    };
    Vector2 place = rabbit.WorldCenter() + step;
    const LevelEntity* ground = environment.GroundEntityAtPosition(place);
    while (ground && ground->groundComponent->isSlippery && environment.EntitiesAtPosition(place, isInTheWay).empty()) {
        place = place + step;
        ground = environment.GroundEntityAtPosition(place);
    }
    // Keep a larger distance from enemies that can move.
    const auto isDangerous = [&rabbit, place](const LevelEntity& entity) {
        const bool canCome = entity.movementComponent || entity.isMoving;
        return entity.attackComponent && entity.attackComponent->ShouldActiveAttackDestroyEntity(rabbit) &&
               entity.DistanceTo(place) < (canCome ? 1.5f : 0.5f);
    };
    constexpr float Near = 1;
    return ground && environment.EntitiesWithinRadius(Near, place, isDangerous).empty();
}

bool RoundPlayer::WinsByStrolling(int32_t seed, int steps) {
    _game.Manager().ResetEnvironment(Round);
    const ZBPGameState& state = *_game.Manager().gameState;
    Random random(seed);
    for (int ticks = MostTicksOfAStroll; ticks > 0 && steps > 0 && !state.HasEnded(); --ticks) {
        if (_game.Environment().localPlayer && _game.IsPlayerAtRest() && _game.Manager().ShouldAcceptPlayerInput()) {
            const auto direction = static_cast<Direction>(1 + random.Next(4));
            if (IsSafe(direction) && _game.Move(direction))
                --steps;
        }
        _game.Tick();
    }
    return state.roundResult.endResult == EndResult::Win;
}

std::string RoundPlayer::MovesOf(const Replay& replay) {
    _game.Manager().ResetEnvironment({.replay = &replay});
    const int& tick = _game.Environment().gameplayTick;
    std::string moves;
    std::optional<int> restSince;
    while (tick <= replay.LastInputTick()) {
        if (!restSince && _game.IsPlayerAtRest())
            restSince = tick;
        if (const Replay::Input* input = replay.GetReplayInput(tick)) {
            const int rests = (tick - restSince.value_or(tick)) / MoveList::TicksOfAWait;
            moves.append(static_cast<size_t>(rests), '.');
            moves += MoveList::Letters[static_cast<size_t>(input->direction) - 1];
            restSince.reset();
        }
        _game.Tick();
    }
    return moves;
}

LevelValidation RoundPlayer::Record(const std::string& moves) {
    _game.Manager().replayModule.checksStates = true;
    Run(moves);
    const ZBPGameState& state = *_game.Manager().gameState;
    LevelValidation validation;
    validation.groundIds.assign(state.playerGroundIdsTouched.begin(), state.playerGroundIdsTouched.end());
    validation.definitionHash = state.level->definitionHash;
    validation.replay.emplace(_game.Manager().replayModule.FinishRecording(), state.roundResult.endResult,
                              static_cast<int32_t>(state.goldIndexesFoundThisRound.size()));
    validation.replay->groundIds = validation.groundIds;
    return validation;
}

} // namespace warren
