#include "presentation/messages/FirstHints.h"

#include "core/ReadingTime.h"
#include "core/VectorExtensions.h"
#include "engine/SceneObject.h"
#include "engine/text/Terms.h"
#include "level/GameState.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/messages/LevelMessages.h"
#include "presentation/signs/Foothold.h"
#include "presentation/signs/GuardReach.h"
#include "presentation/signs/Squeeze.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/EffectContact.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/LockComponent.h"
#include "simulation/entities/items/ContainerComponent.h"
#include "simulation/entities/items/CrownComponent.h"
#include "simulation/entities/items/ItemComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/items/QuestTargetComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <limits>

namespace warren {

namespace {

constexpr float Anywhere = std::numeric_limits<float>::max();
constexpr float Near = 4.2f;       // a few hops before he gets there
constexpr float NextButOne = 2.2f; // before his first hop onto it
constexpr float Beside = 1.1f;

bool IsFrozenOrDying(const LevelEntity& other) {
    return FreezableComponentExtensions::IsAnimationFrozen(&other) || BurnableComponentExtensions::IsBurning(&other) ||
           DestroyComponentExtensions::IsDestroyed(&other);
}

bool OpensByTouch(const LevelEntity& rabbit, const LevelEntity& crate) {
    return ItemInventoryComponentExtensions::HasCrown(&rabbit, ElementalType::Bomb) ||
           (crate.burnableComponent && crate.burnableComponent->ShouldAffectByEntity(rabbit));
}

bool IsPushedOffLand(const LevelEntity& crate) {
    const MoveOperation* pushed = MovementComponentExtensions::CurrentMoveOperation(&crate);
    return pushed && pushed->IsProjectedOffLand();
}

bool HoldsWhatHeWants(const LevelEntity& rabbit, const LevelEntity& crate) {
    return crate.containerComponent && !crate.containerComponent->SeenContents().empty() && !IsFrozenOrDying(crate) &&
           !OpensByTouch(rabbit, crate) && !IsPushedOffLand(crate);
}

bool IsSkeleton(const LevelEntity& entity) {
    return entity.entityName == "skeleton";
}

bool PushesWhatItMeets(const LevelEntity&, const LevelEntity& skeleton) {
    return IsSkeleton(skeleton) && !IsFrozenOrDying(skeleton);
}

bool CanBePushedOffLand(const LevelEntity& rabbit, const LevelEntity& thing) {
    const auto hasGround = [&thing](Vector2 place) {
        return thing.environment->GroundEntityAtPosition(place) != nullptr;
    };
    return std::ranges::any_of(DirectionHelper::Enumerator(), [&](Direction way) {
        const Vector2 step = DirectionExtensions::ToVector2(way);
        const Vector2 pusher = thing.WorldCenter() - step;
        return !hasGround(thing.WorldCenter() + step) && hasGround(pusher) && !Foothold::ObstacleAt(pusher, rabbit);
    });
}

bool IsOnTrack(const LevelEntity& thing, const PositionalMovementComponent& movement) {
    constexpr float Detour = 0.1f;
    const auto& [start, end] = movement.waypoints;
    const Vector2 place = thing.WorldCenter();
    return movement.distancePerTick > 0 &&
           VectorExtensions::DistanceTo(start, place) + VectorExtensions::DistanceTo(place, end) <
               VectorExtensions::DistanceTo(start, end) + Detour;
}

// Nobody would drive one into the other otherwise.
bool IsBrokenByAnotherSaw(const LevelEntity&, const LevelEntity& saw) {
    return saw.kind.IsObstacleType(ObstacleType::Saw) &&
           !PositionalMovementComponentExtensions::HasActivePositionalMovement(&saw) &&
           std::ranges::any_of(saw.environment->AllEntities(), [&saw](const LevelEntity* other) {
               return other != &saw && other->kind.IsObstacleType(ObstacleType::Saw) &&
                      other->kind.materialType == saw.kind.materialType && other->positionalMovementComponent &&
                      IsOnTrack(saw, *other->positionalMovementComponent);
           });
}

bool BreaksWood(const LevelEntity* other) {
    return other->kind.IsObstacleType(ObstacleType::Spikes) || other->kind.IsObstacleType(ObstacleType::Turret);
}

bool CutsCrates(const LevelEntity&, const LevelEntity& saw) {
    return saw.kind.IsObstacleType(ObstacleType::Saw) && saw.positionalMovementComponent &&
           std::ranges::any_of(saw.environment->AllEntities(), [&saw](const LevelEntity* other) {
               return other->kind.IsObstacleType(ObstacleType::Crate) &&
                      IsOnTrack(*other, *saw.positionalMovementComponent);
           });
}

bool IsFixedWood(const LevelEntity& other) {
    return other.kind.IsObstacle() && other.burnableComponent && !other.movementComponent;
}

// Fire goes on only to what a burning crate is pushed into.
bool PassesFireOn(const LevelEntity& rabbit, const LevelEntity& crate) {
    return crate.kind.IsObstacleType(ObstacleType::Crate) && crate.burnableComponent && !IsFrozenOrDying(crate) &&
           ItemInventoryComponentExtensions::HasCrown(&rabbit, ElementalType::Fire) &&
           std::ranges::any_of(crate.environment->AllEntities(), [&crate](const LevelEntity* other) {
               return IsFixedWood(*other) && crate.DistanceTo(*other) < Beside;
           });
}

// Nobody asks before he sees what breaks others.
bool LastsWhereOthersBreak(const LevelEntity&, const LevelEntity& crate) {
    return crate.kind.IsObstacleType(ObstacleType::Crate) && crate.kind.materialType == MaterialType::Metal &&
           std::ranges::any_of(crate.environment->AllEntities(), BreaksWood);
}

// No bomb, which has a fuse.
bool IsTnt(const LevelEntity& entity) {
    return entity.explosionComponent && !entity.characterComponent && !entity.triggerComponent;
}

bool SqueezesTnt(const LevelEntity&, const LevelEntity& piston) {
    const LevelEntity* victim = Squeeze::VictimOf(piston);
    return victim && IsTnt(*victim) && !IsFrozenOrDying(*victim);
}

// Where there is one, explosives are for it and not for the lava.
bool HasPiston(const LevelEnvironment& environment) {
    return std::ranges::any_of(environment.AllEntities(),
                               [](const LevelEntity* entity) { return entity->pistonComponent != nullptr; });
}

// True also while it burns.
bool IsLitByABump(const LevelEntity&, const LevelEntity& bomb) {
    return bomb.explosionComponent && bomb.triggerComponent && !IsFrozenOrDying(bomb);
}

bool BlowsUpInLava(const LevelEntity& rabbit, const LevelEntity& explosive) {
    return explosive.kind.IsObstacle() && explosive.explosionComponent && !explosive.characterComponent &&
           explosive.movementComponent && explosive.environment->GetTheme() == Theme::Hell &&
           !IsFrozenOrDying(explosive) && CanBePushedOffLand(rabbit, explosive) && !HasPiston(*explosive.environment);
}

bool BreaksUnderHim(const LevelEntity&, const LevelEntity& biscuit) {
    return GroundComponentExtensions::GetGroundType(&biscuit) == GroundType::Breakable;
}

bool HoldsHim(const LevelEntity& rabbit, const LevelEntity& web) {
    constexpr float SamePlace = 0.1f;
    return web.entityName == "spiderweb" && rabbit.groundedComponent->isStuck && rabbit.DistanceTo(web) < SamePlace;
}

bool TakesHimAcross(const LevelEntity& rabbit, const LevelEntity& ferry) {
    const PositionalMovementComponent* movement = ferry.positionalMovementComponent;
    return movement && !movement->IsPaused() && GroundComponentExtensions::IsGround(&ferry) &&
           GroundedComponentExtensions::GroundEntityToCenterTo(&rabbit, false) != &ferry;
}

bool CanPushTnt(const LevelEnvironment& environment) {
    return std::ranges::any_of(environment.AllEntities(),
                               [](const LevelEntity* entity) { return IsTnt(*entity) && entity->movementComponent; });
}

// Before he takes it: there may be TNT that has to be elsewhere first.
bool EndsPushingTnt(const LevelEntity& rabbit, const LevelEntity& crown) {
    return crown.crownComponent && crown.crownComponent->GetElementalType() == ElementalType::Bomb &&
           !ItemInventoryComponentExtensions::HasCrown(&rabbit, ElementalType::Bomb) && CanPushTnt(*rabbit.environment);
}

// Whoever is a bomb himself expects to break it.
bool ResistsHisBomb(const LevelEntity& rabbit, const LevelEntity& wall) {
    return ItemInventoryComponentExtensions::HasCrown(&rabbit, ElementalType::Bomb) &&
           wall.kind.materialType == MaterialType::Stone && wall.destroyComponent &&
           !wall.destroyComponent->ShouldDestroyByEntity(rabbit);
}

// A touch spends it, though fire would open the lock, too.
bool TakesTheKeyOfWhoBurns(const LevelEntity& rabbit, const LevelEntity& other) {
    if (!other.kind.IsObstacleType(ObstacleType::Lock) || !other.burnableComponent || IsFrozenOrDying(other) ||
        !ItemInventoryComponentExtensions::HasCrown(&rabbit, ElementalType::Fire))
        return false;
    return rabbit.itemInventoryComponent->ItemWithName(other.Owner().GetComponent<LockComponent>()->key) != nullptr;
}

bool ChargesAtHim(const LevelEntity& rabbit, const LevelEntity& snowman) {
    return snowman.kind.IsObstacleType(ObstacleType::Snowman) && GuardReach::IsShownTo(rabbit, snowman);
}

bool IsBlockOfIce(const LevelEntity&, const LevelEntity& enemy) {
    return enemy.kind.materialType == MaterialType::Enemy && !enemy.isMoving &&
           FreezableComponentExtensions::IsAnimationFrozen(&enemy) && !DestroyComponentExtensions::IsDestroyed(&enemy);
}

bool IsPressed(const LevelEntity&, const LevelEntity& plate) {
    return plate.kind.IsObstacleType(ObstacleType::Plate) && plate.switchComponent->isOn &&
           !plate.switchComponent->IsSpent();
}

template<class Target> bool CountsForQuest(const LevelEntity&, const LevelEntity& other) {
    const auto* target = other.Owner().GetComponent<Target>();
    return target && target->Counts();
}

bool RestsCharmed(const LevelEntity& charmed) {
    return charmed.kind.materialType == MaterialType::Enemy && charmed.charmableComponent &&
           charmed.charmableComponent->isAffected && charmed.IsInEnvironment() && !IsFrozenOrDying(charmed) &&
           !charmed.isMoving && !charmed.groundedComponent->isStuck;
}

bool CanBeSentOff(const LevelEntity&, const LevelEntity& charmed) {
    return RestsCharmed(charmed) && !IsSkeleton(charmed);
}

bool CanBeSetWalking(const LevelEntity&, const LevelEntity& charmed) {
    return RestsCharmed(charmed) && IsSkeleton(charmed);
}

// By the touch of who wears it, or by a blast.
bool CanOpenCrates(const LevelEntity& other) {
    return other.crownComponent || (other.explosionComponent && !other.characterComponent);
}

bool Breaks(const LevelEntity& other, const LevelEntity& crate) {
    if (other.kind.IsObstacleType(ObstacleType::Spikes))
        return crate.destroyComponent->ShouldDestroyByEntity(other);
    return other.burnableComponent && crate.burnableComponent &&
           IsCatching(*other.burnableComponent, *crate.burnableComponent);
}

// Where something else opens crates, these may only be in the way. Once the crate floats, they can't reach it.
bool IsOnlyBrokenBy(ObstacleType type, const LevelView& level, const LevelEntity& crate) {
    if (GroundComponentExtensions::IsGround(&crate))
        return false;
    bool isBroken = false;
    for (const EntityView* view : level.Views()) {
        const LevelEntity& other = *view->entity;
        if (CanOpenCrates(other))
            return false;
        isBroken = isBroken || (other.kind.IsObstacleType(type) && Breaks(other, crate));
    }
    return isBroken;
}

// What one will read when he takes it. The others have their effect at once.
std::string_view TermOfItem(const LevelEntity& other) {
    const ItemComponent* item = other.itemComponent;
    return item && (item->displayInHUD || other.crownComponent) ? std::string_view(item->pickupMessageKey) : "";
}

constexpr std::string_view BreakOpen = "Items/BREAK_OPEN";

std::string_view TermAbout(const LevelEntity& other, std::string_view term, const LevelView& level) {
    if (term != BreakOpen)
        return term;
    if (IsOnlyBrokenBy(ObstacleType::Spikes, level, other))
        return "Items/SPIKES_BREAK";
    return IsOnlyBrokenBy(ObstacleType::ElementPit, level, other) ? "Items/FIRE_BREAKS" : term;
}

struct Hint {
    bool (*isTrueOf)(const LevelEntity& rabbit, const LevelEntity& other);
    float reach; // tiles from the rabbit to whom it is about
    float delay; // seconds
    std::string_view term;
    std::optional<Color> color;

    bool Matters(const LevelEntity& rabbit, const LevelEntity& other) const {
        return rabbit.DistanceTo(other) < reach && isTrueOf(rabbit, other);
    }
};

constexpr float Soon = 0.3f;
constexpr float OnceItRests = 1;

const std::array Hints{
    Hint{SqueezesTnt, Near, Soon, "Piston/SQUEEZES_TNT", std::nullopt},
    Hint{EndsPushingTnt, Near, Soon, "Items/CROWN_ENDS_PUSHING", std::nullopt},
    Hint{BlowsUpInLava, Near, Soon, "Bomb/BLOWS_UP_IN_LAVA", std::nullopt},
    Hint{IsLitByABump, Near, Soon, "Bomb/BUMP_LIGHTS", std::nullopt},
    Hint{HoldsWhatHeWants, Near, Soon, BreakOpen, LevelMessages::Gold},
    Hint{PushesWhatItMeets, Near, Soon, "Skeleton/PUSHES", std::nullopt},
    Hint{IsBrokenByAnotherSaw, Near, Soon, "Saw/BREAKS_SAW", std::nullopt},
    Hint{CutsCrates, Near, Soon, "Saw/CUTS", std::nullopt},
    Hint{LastsWhereOthersBreak, Near, Soon, "Crate/METAL_LASTS", std::nullopt},
    Hint{PassesFireOn, Near, Soon, "Crate/LIGHTS_WOOD", std::nullopt},
    Hint{BreaksUnderHim, NextButOne, 0, "Ground/BREAKS", std::nullopt},
    Hint{HoldsHim, Anywhere, 0, "Web/HOP_AGAIN", std::nullopt},
    Hint{TakesHimAcross, Near, Soon, "Ground/HOP_ON", std::nullopt},
    Hint{GuardReach::IsShownTo, Anywhere, Soon, "Guard/CHASES", std::nullopt},
    Hint{ChargesAtHim, Anywhere, Soon, "Snowman/CHARGES", std::nullopt},
    Hint{IsBlockOfIce, Near, OnceItRests, "Effects/PUSH_ME", std::nullopt},
    Hint{TakesTheKeyOfWhoBurns, Near, Soon, "Lock/TAKES_KEY", std::nullopt},
    Hint{IsPressed, Anywhere, 0, "Plate/WORKS_WHILE_PRESSED", std::nullopt},
    Hint{CanBeSentOff, Anywhere, OnceItRests, "Effects/NUDGE_ME", LevelMessages::Charm},
    Hint{CanBeSetWalking, Anywhere, OnceItRests, "Effects/NUDGE_ON", LevelMessages::Charm},
    Hint{CountsForQuest<CollideQuestComponent>, Near, Soon, "Quest/HOP_AGAINST_ME", LevelMessages::Gold},
    Hint{CountsForQuest<SlideIceQuestComponent>, Near, Soon, "Quest/SLIDE_OVER_ME", LevelMessages::Gold},
    Hint{ResistsHisBomb, Beside, Soon, "Wall/TNT_BREAKS_STONE", std::nullopt},
};

} // namespace

void FirstHints::LateUpdate() {
    constexpr float SecondsBetweenLooks = 0.1f;
    _sinceLook += GetComponent<LevelView>()->FrameSeconds();
    if (_sinceLook < SecondsBetweenLooks)
        return;
    FollowReader(_sinceLook);
    LookAround(_sinceLook);
    _sinceLook = 0;
}

void FirstHints::LookAround(float seconds) {
    static_assert(Hints.size() == Count);
    const auto& level = *GetComponent<LevelView>();
    const LevelEntity* rabbit = level.Environment().localPlayer;
    if (!rabbit || !MaySpeakTo(*rabbit))
        return;
    std::array<bool, Count> matter{};
    for (const EntityView* view : level.Views()) {
        for (size_t i = 0; i < Count; ++i)
            matter[i] = matter[i] || (!_isGiven[i] && Hints[i].Matters(*rabbit, *view->entity));
    }
    for (size_t i = 0; i < Count; ++i) {
        _waited[i] = matter[i] ? _waited[i] + seconds : 0;
        if (matter[i] && _waited[i] >= Hints[i].delay && !GetComponent<LevelMessages>()->IsAnythingExplained())
            Give(i);
    }
}

// Whoever begins the level again hears it once more: he may not have read it, or not have understood.
void FirstHints::FollowReader(float seconds) {
    if (!GetComponent<LevelView>()->Environment().IsSpawnComplete()) {
        _isGiven.fill(false);
        _said.reset();
    }
    if (!_said || (_said->timeToRead -= seconds) > 0)
        return;
    onRead.Raise(_said->term);
    _said.reset();
}

bool FirstHints::MaySpeakTo(const LevelEntity& rabbit) const {
    const LevelEnvironment& environment = *rabbit.environment;
    return !DestroyComponentExtensions::IsDestroyed(&rabbit) && environment.IsSpawnComplete() &&
           !environment.gameState->roundResult.hintUsed; // he reads what his guide says
}

// Who has more to say than one thing says the next.
void FirstHints::Ask(Vector2 place) {
    constexpr float SizeOfThing = 0.7f; // tiles around its middle
    const auto& level = *GetComponent<LevelView>();
    const LevelEntity* rabbit = level.Environment().localPlayer;
    if (!rabbit || !MaySpeakTo(*rabbit))
        return;
    const size_t next = _said ? _said->index + 1 : 0;
    for (const EntityView* view : level.Views()) {
        const LevelEntity& asked = *view->entity;
        if (VectorExtensions::DistanceTo(view->Center(), place) > SizeOfThing)
            continue;
        for (size_t i = next; i < next + Count; ++i) {
            if (Hints[i % Count].isTrueOf(*rabbit, asked))
                return Say(i % Count, asked, TermAbout(asked, Hints[i % Count].term, level));
        }
        if (const std::string_view term = TermOfItem(asked); !term.empty())
            return GetComponent<LevelMessages>()->Explain(asked, term);
    }
}

// Of those it is about, one near the rabbit who has room for a bubble; null while nobody has.
const LevelEntity* FirstHints::SpeakerOf(size_t index) const {
    const auto& level = *GetComponent<LevelView>();
    const LevelEntity& rabbit = *level.Environment().localPlayer;
    const LevelEntity* best = nullptr;
    float leastCost = std::numeric_limits<float>::max();
    for (const EntityView* view : level.Views()) {
        if (!Hints[index].Matters(rabbit, *view->entity))
            continue;
        const auto hidden = GetComponent<LevelMessages>()->CostOfExplaining(*view->entity, Hints[index].term);
        const float cost = hidden.value_or(leastCost) + rabbit.DistanceTo(*view->entity);
        if (cost < leastCost) {
            leastCost = cost;
            best = view->entity;
        }
    }
    return best;
}

void FirstHints::Give(size_t index) {
    constexpr float SecondsToNextTry = 1;
    const Hint& hint = Hints[index];
    _isGiven[index] = true;
    if (HasRead(hint.term) && hint.term != BreakOpen)
        return; // whoever would say it
    const LevelEntity* other = SpeakerOf(index);
    if (!other) {
        _isGiven[index] = false;
        _waited[index] = hint.delay - SecondsToNextTry;
        return;
    }
    const auto& level = *GetComponent<LevelView>();
    const std::string_view term = TermAbout(*other, hint.term, level);
    if (HasRead(term))
        return;
    Say(index, *other, term);
}

void FirstHints::Say(size_t index, const LevelEntity& speaker, std::string_view term) {
    GetComponent<LevelMessages>()->Explain(speaker, term, Hints[index].color);
    _said = {index, term, SecondsToRead(GetComponent<LevelView>()->GetMedia().GetTerms().Get(term))};
}

} // namespace warren
