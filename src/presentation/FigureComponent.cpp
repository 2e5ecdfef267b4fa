/*
 * Turns the state of an entity into a posed and placed rig in every frame. OnShow makes the rigs
 * if needed and sets the starting direction. Animate then settles direction and side, resets the
 * visible rig to its set-up pose and applies one layer after another: tracks or rest, effects,
 * thaw, worry, engine, weight and aim. Draw and the bone queries use the pose that Animate left,
 * but compute the place in the world anew. `_side` must follow `_direction`, and looking up an
 * animation needs a rig for that side, which Animate checks before it calls its helpers.
 */
#include "presentation/FigureComponent.h"

#include "core/Logger.h"
#include "core/SharedRandom.h"
#include "engine/Record.h"
#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
#include "presentation/LevelParticles.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/Passage.h"
#include "presentation/SkeletonInfo.h"
#include "presentation/wear/SkinComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/HoleComponent.h"
#include "simulation/entities/ground/PortalComponent.h"
#include "simulation/entities/ground/SinkableComponent.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"

#include <cmath>
#include <utility>

namespace warren {

namespace {

constexpr float SurfaceBelowCenter = 0.3f; // a sinking figure is cut off this far below its centre, in tiles
constexpr float GreatestDepth = 0.35f;     // how far a figure sinks, in tiles
constexpr float SinkingSpeed = 1.6f;       // tiles per second

// Blends quickly if the next hop begins before the last has ended.
constexpr float QuickMixSeconds = 0.05f;

constexpr float SpikesHeight = 0.2f; // how far raised spikes lift a figure that stands on them, in tiles
constexpr float EdgeHeight = 0.08f;  // how far flat spikes or a plate lift a figure, so that their edge stays visible
constexpr float LiftingSpeed = 2;    // tiles per second

// Indexed by Side, so the order must match that enum.
constexpr const char* SideNames[] = {"_front", "_back", "_side"};

// In the order of EffectComponentExtensions::EffectComponents().
constexpr const char* EffectAnimations[] = {"burn", "freeze", "charm", "poison"};

// Whether the figure itself shows the effect, such as fire. False if the entity only wears a crown of fire, or consists
// of fire.
bool ShowsOnBody(const EffectComponent* effect) {
    if (!effect || !effect->isAffected)
        return false;
    // Ice counts only while it stops the animation; other elements count only while they hurt the
    // entity.
    return effect->GetElementalType() == ElementalType::Ice ? effect->freezesAnimation : effect->isHurtByEffect;
}

// How far this entity lifts others on the same ground.
Vector2 OffsetOver(const LevelEntity& entity) {
    if (entity.holeComponent)
        return entity.holeComponent->entityDisplayOffset;
    const ObstacleType type = entity.GetObstacleType();
    if (type != ObstacleType::Spikes && type != ObstacleType::Plate)
        return {};
    return {0, FlatnessComponentExtensions::IsFlat(&entity) ? EdgeHeight : SpikesHeight};
}

// Adds the offset of the ground and those of everything else on it. The entity skips itself, or
// spikes that can move would lift themselves. If the ground adds nothing, raised spikes give {0,
// 0.2} and flat ones {0, 0.08}. Without ground or a movementComponent the result is zero.
Vector2 DesiredDisplayOffset(const LevelEntity& entity) {
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(&entity, false);
    if (!ground || !entity.movementComponent)
        return {};
    Vector2 offset = ground->groundComponent->groundedEntityDisplayOffset;
    for (const LevelEntity* grounded : ground->groundComponent->GroundedEntities()) {
        if (grounded != &entity)
            offset = offset + OffsetOver(*grounded);
    }
    return offset;
}

bool IsRabbitLosingGround(const LevelEntity& entity) {
    if (entity.GetSpecialType() != SpecialType::Rabbit)
        return false;
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(&entity, false);
    return ground && ground->triggerComponent && ground->triggerComponent->isTriggered;
}

} // namespace

const Record<FigureComponent>& FigureComponent::Settings() {
    static const Record<FigureComponent> Fields = {
        Component::Settings(),
        {"rig", &FigureComponent::rig},
    };
    return Fields;
}

void FigureComponent::MakeRigs() {
    const std::string& name = rig.empty() ? Entity().entityName : rig;
    Media& media = view->level->GetMedia();
    // A rig with the plain name wins and fills the front slot alone, so the figure uses it for all
    // directions. Only without it are names with a suffix tried, such as "x_front", "x_back" and
    // "x_side" for "x".
    if (const RigData* data = media.GetRig(name)) {
        _rigs[Front].emplace(*data);
        return;
    }
    for (int side = 0; side < SideCount; ++side) {
        if (const RigData* data = media.GetRig(name + SideNames[side]))
            _rigs[side].emplace(*data);
    }
    if (!_rigs[Front])
        LogWarning(*this, "There is no figure for " + name);
}

void FigureComponent::OnShow() {
    if (!_rigs[Front])
        MakeRigs();
    _direction = Entity().tileObject->StartDirection();
    _side = SideFor(_direction);
    _primaryName.clear();
    _primaryTime = 0;
    _isFacingPlayer = false;
    _rest.Reset();
    _weight.Reset();
    _depth = 0;
    _offset = {};
    _effectTimes = {};
    _secondsSinceThaw.reset();
}

// HasSides() tests for a back rig; without one, every direction maps to Front. South and None also
// map to Front. East and West share the profile, which Place() mirrors for West.
FigureComponent::Side FigureComponent::SideFor(Direction direction) const {
    if (!HasSides())
        return Front;
    if (direction == Direction::North)
        return Back;
    return direction == Direction::East || direction == Direction::West ? Profile : Front;
}

Direction FigureComponent::FacingDirection() const {
    // In order of precedence: facing the player, then the direction of the entity's animations,
    // then the last direction, which is kept if the animations give None.
    if (playsInstead || _isFacingPlayer)
        return Direction::South;
    const SkeletonAnimationComponent* animations = Entity().skeletonAnimationComponent;
    return animations && animations->direction != Direction::None ? animations->direction : _direction;
}

void FigureComponent::ShowItself() {
    _isFacingPlayer = true;
    BeGlad();
}

Rig* FigureComponent::ActiveRig() {
    auto& active = _rigs[_side];
    return active ? &*active : nullptr;
}

std::string_view FigureComponent::ActiveSkeletonName() const {
    constexpr std::string_view Names[] = {"front", "back", "side"};
    return _rigs[_side] ? Names[_side] : "none";
}

void FigureComponent::UpdateSkeletonData() {
    // All slots are emptied first, because MakeRigs() fills only those it finds data for, and an
    // old side would otherwise remain. The tracks and the rest then forget the animations they
    // found in the former data, and choose again.
    for (auto& side : _rigs)
        side.reset();
    MakeRigs();
    _side = SideFor(_direction);
    _tracks.clear();
    _rest.RestartIdle();
    if (auto* skin = GetComponent<SkinComponent>())
        skin->UpdateSkin();
}

// One drawing order for each part of the figure, counted up from the back. Other view components may change them.
std::span<const DrawOrder> FigureComponent::GetSortedRenderers() {
    DrawOrder order = view->Order();
    _skeletonPartsRenderers.clear();
    // `i` only counts the parts, while `order` rises: three parts from order 10 get 10, 11 and 12.
    for (size_t i = _rigs[_side]->Data().PartCount(); i > 0; --i, ++order.order)
        _skeletonPartsRenderers.push_back(order);
    if (_skeletonPartsRenderers.size() > 1)
        view->OnSortedRenderersDidUpdate(_skeletonPartsRenderers);
    return _skeletonPartsRenderers;
}

const RigData* FigureComponent::DataFor(Direction direction) const {
    const auto& figure = _rigs[SideFor(direction)];
    return figure ? &figure->Data() : nullptr;
}

const RigAnimation* FigureComponent::FindAnimation(std::string_view name) const {
    // Needs a visible rig. Callers that want the same variation in later frames must keep the
    // result, as AnimationOf() does.
    const RigData& data = _rigs[_side]->Data();
    return SkeletonInfo::RandomAnimationVariation(data, name, _direction, SharedRandom::Generator());
}

void FigureComponent::Animate(float seconds) {
    const Direction direction = FacingDirection();
    const Side formerSide = _side;
    if (direction != _direction) {
        _direction = direction;
        _side = SideFor(direction);
        _rest.RestartIdle();
    }
    Rig* active = ActiveRig();
    if (!active)
        return;
    // Sinking reaches the greatest depth after about 0.22 s (0.35 / 1.6). When it ends, the depth
    // returns to 0 at once.
    _depth = IsSinking() ? std::min(_depth + seconds * SinkingSpeed, GreatestDepth) : 0;
    const float step = seconds * LiftingSpeed;
    const Vector2 offset = DesiredDisplayOffset(Entity());
    // Each axis approaches the desired offset by at most one step, so that the figure doesn't
    // jump. In a frame of 0.05 s it moves up to 0.1 tiles, so raised spikes take two such frames
    // to lift it.
    _offset = {std::clamp(offset.x, _offset.x - step, _offset.x + step),
               std::clamp(offset.y, _offset.y - step, _offset.y + step)};

    if (playsInstead) {
        active->SetToSetUpPose();
        active->Apply(*playsInstead);
        return;
    }

    // Doesn't blend after a turn, because the rig for the other side still has an old pose.
    const bool mixes = _side == formerSide;
    // PlayTracks() must come first, since it resets the pose. The others change that pose further,
    // and Aim() comes last, so that no animation is applied over the turned bone.
    PlayTracks(*active, seconds, mixes);
    ShowEffects(seconds);
    ShowThaw(seconds);
    ShowWorry();
    ShowEngine(seconds);
    _weight.Show(*active, seconds);
    Aim();
}

// Whether the figure idles because "spawn" has ended. After other animations, the figure keeps the last pose. But the
// last pose of "spawn" may be wrong, for example for a piston that is extended from the beginning. A closed portal
// idles even during "spawn", because that animation opens the portal.
bool FigureComponent::HasJustArrived(const TrackEntry* primary) const {
    const bool isClosedPortal = Entity().portalComponent && !Entity().portalComponent->IsOpen();
    return primary && primary->Name() == "spawn" && (primary->IsComplete() || isClosedPortal);
}

void FigureComponent::PlayTracks(Rig& active, float seconds, bool mixes) {
    const SkeletonAnimationComponent* animations = Entity().skeletonAnimationComponent;
    static const std::vector<std::shared_ptr<TrackEntry>> NoTracks;
    const auto& tracks = animations ? animations->State().Tracks() : NoTracks;
    const TrackEntry* primary = tracks.empty() ? nullptr : tracks.front().get();
    const bool hasJustArrived = HasJustArrived(primary);
    const std::string name = primary && !hasJustArrived ? primary->Name() : std::string();
    // How many ticks the picture runs ahead of the tracks. Halfway through a tick, with time
    // scales of 1, it is 0.5, and an entry at 7 is shown at 7.5.
    const float ahead = view->level->TickProgress() * view->level->Environment().TimeScale() *
                        (animations ? animations->State().timeScale : 0);
    const float time = primary ? primary->Time() + ahead * primary->timeScale : 0;
    _isFacingPlayer = _isFacingPlayer && name.empty();
    // Detects that the same animation starts over, since its time falls back. Steps back of up to
    // half a tick are ignored: from 9.5 to 9.2 isn't a new beginning, but from 9.5 to 0.3 is.
    const bool beginsAgain = time < std::exchange(_primaryTime, time) - 0.5f;
    if (const std::string before = std::exchange(_primaryName, name); before != name) {
        const bool hasLanded = _rest.BeginAfter(before, name);
        const bool appears = name == "spawn"; // the figure wasn't visible before, so it has no pose to blend with
        active.BeginMix(appears ? 0 : hasLanded ? QuickMixSeconds : FigureRest::MixSeconds);
    } else if (beginsAgain) {
        active.BeginMix(QuickMixSeconds);
    }
    if (!mixes)
        active.BeginMix(0);
    // Runs even while tracks play, so that joy lapses if the figure doesn't rest in time.
    _rest.Wait(seconds);
    active.AdvanceMix(seconds);
    active.SetToSetUpPose();
    if (!primary || hasJustArrived)
        _rest.Play(active, FreezableComponentExtensions::IsAnimationFrozen(&Entity()) ? 0 : seconds);

    _tracks.resize(std::max(_tracks.size(), tracks.size()));
    // After arrival the rest replaces track 0, and the other tracks still apply on top.
    for (size_t i = hasJustArrived ? 1 : 0; i < tracks.size(); ++i) {
        const TrackEntry* entry = tracks[i].get();
        if (const RigAnimation* animation = entry ? AnimationOf(*entry, _tracks[i]) : nullptr)
            active.Apply(*animation, *entry, ahead);
    }
}

void FigureComponent::ShowEffects(float seconds) {
    const auto effects = EffectComponentExtensions::EffectComponents(Entity());
    for (size_t i = 0; i < effects.size(); ++i) {
        if (!ShowsOnBody(effects[i])) {
            // The exchange returns a positive time only in the first frame after the effect, so
            // the thaw begins once.
            if (std::exchange(_effectTimes[i], 0) > 0 && effects[i]->GetElementalType() == ElementalType::Ice)
                BeginThaw();
            continue;
        }
        _effectTimes[i] += seconds;
        const bool isHeld = effects[i]->GetElementalType() == ElementalType::Ice;
        if (const RigAnimation* animation = FindAnimation(EffectAnimations[i]))
            ActiveRig()->Apply(*animation, isHeld ? static_cast<float>(_effectTimes[i])
                                                  : Wrapped(_effectTimes[i], animation->duration));
    }
}

void FigureComponent::BeginThaw() {
    if (!FindAnimation("cleanse") || DestroyComponentExtensions::IsDestroyed(&Entity()))
        return;
    _secondsSinceThaw = 0;
    DrawOrder order = view->Order();
    ++order.order;
    if (auto* particles = view->level->GetComponent<LevelParticles>())
        particles->Play("IceCollisionParticles", view->Center(), order);
}

void FigureComponent::ShowThaw(float seconds) {
    if (!_secondsSinceThaw)
        return;
    const RigAnimation* animation = FindAnimation("cleanse");
    *_secondsSinceThaw += seconds;
    // Ends when the duration is reached, or if the current side has no such animation.
    if (animation && *_secondsSinceThaw < animation->duration)
        ActiveRig()->Apply(*animation, *_secondsSinceThaw);
    else
        _secondsSinceThaw.reset();
}

void FigureComponent::ShowWorry() {
    if (!IsRabbitLosingGround(Entity()))
        return;
    if (const RigAnimation* animation = FindAnimation("worry"))
        ActiveRig()->Apply(*animation, 0);
}

void FigureComponent::ShowEngine(float seconds) {
    const ToggleEngineComponent* engine = Entity().toggleEngineComponent;
    const RigAnimation* animation =
        engine ? FindAnimation(engine->EngineEnabled() ? "engine_on" : "engine_off") : nullptr;
    if (!animation)
        return;
    // Both animations share one time, so switching the engine doesn't start from the beginning.
    // With a duration of 2 s, 1.9 + 0.2 becomes 0.1.
    _engineTime = std::fmod(_engineTime + seconds, animation->duration);
    ActiveRig()->Apply(*animation, _engineTime);
}

void FigureComponent::Aim() {
    constexpr float East = 90;
    const int bone = ActiveRig()->Data().FindBoneIndex("turn");
    if (bone < 0)
        return;
    const float rotation =
        Entity().rotationalMovementComponent ? view->Rotation() : DirectionExtensions::ToDegrees(_direction);
    // The view's rotation counts clockwise from north, and the bone is drawn facing east, so the
    // bone turns by the difference: 90 for a rotation of 0, 0 for 90 and -90 for 180.
    ActiveRig()->Turn(bone, East - rotation);
}

// Chooses a variation when the animation begins, and keeps it until the end.
const RigAnimation* FigureComponent::AnimationOf(const TrackEntry& entry, Shown& shown) const {
    // A null result is kept as well, so a missing animation isn't searched for again in every
    // frame.
    if (shown.entry != &entry || shown.name != entry.Name() || shown.direction != _direction)
        shown = {&entry, entry.Name(), _direction, FindAnimation(entry.Name())};
    return shown.animation;
}

// Ground that sinks is left out, so it is neither lowered nor cut off.
bool FigureComponent::IsSinking() const {
    return SinkableComponentExtensions::IsSinking(&Entity()) && !GroundComponentExtensions::IsGround(&Entity());
}

Transform2D FigureComponent::Place() const {
    const bool isMirrored = _side == Profile && _direction == Direction::West;
    const ProjectileComponent* projectile = Entity().projectileComponent;
    const Vector2 flown = projectile ? projectile->displayOffset : Vector2();
    const Vector2 shown = size * Passage::SizeOf(Entity(), view->level->TickProgress());
    // The depth lowers the figure, and a negative width mirrors the profile for West. The weight
    // stretches only the height.
    return Transform2D::Of(view->Center() + _offset + flown - Vector2{0, _depth}, -view->lean - _weight.Lean(),
                           {isMirrored ? -shown.x : shown.x, shown.y * _weight.Height()});
}

void FigureComponent::Draw(DrawList& list) {
    Rig* active = ActiveRig();
    if (active && !isHidden) {
        active->color = view->color;
        // The mask stays at the surface while Place() lowers the figure, so more and more of it is
        // hidden. For a centre of (5, 5) and a reach of 1.5, it spans 3.5 to 6.5 across and 4.7 to
        // 7.7 upwards.
        if (_depth > 0) {
            const Vector2 center = view->Center();
            list.SetMask(Rect{center.x - view->reach, center.y - SurfaceBelowCenter, 2 * view->reach, 2 * view->reach});
        }
        active->DrawParts(list, Place(), GetSortedRenderers());
        // Otherwise the mask would also apply to what is drawn next.
        list.SetMask({});
    }
}

Transform2D FigureComponent::GetBonePlace(std::string_view bone) {
    const Rig* active = ActiveRig();
    const int index = active ? active->Data().FindBoneIndex(bone) : -1;
    // Without the bone, this is the figure's own place, including its offset, depth and lean.
    return index < 0 ? Place() : Place() * active->BonePlace(index);
}

Vector2 FigureComponent::GetBonePosition(std::string_view bone) {
    return GetBonePlace(bone).position;
}

} // namespace warren
