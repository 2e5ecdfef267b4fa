/*
 * Turns the simulation's particle cues into running effects, and reuses their particle systems.
 * Play() takes an effect from `_idle` and appends it to `_playing`; LateUpdate() moves, delays and
 * advances the effects, and returns those that have ended to `_idle`. The callers of Play() in
 * this class reach the new effect through `_playing.back()`, so they must do so before another one
 * starts.
 */
#include "presentation/LevelParticles.h"

#include "core/ListExtensions.h"
#include "core/SharedRandom.h"
#include "core/VectorExtensions.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/wear/EquipperComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Draws an effect in front of its entity, and in front of other entities in the same row of tiles.
constexpr int32_t OrderInFront = SortingOrderSeparation / 2;

constexpr float BlastSecondsPerTile = 0.03f;

} // namespace

void LevelParticles::Watch(LevelView& levelView) {
    _levelView = &levelView;
    // The handlers capture `this`, so the subscriptions are dropped in OnDestroy().
    _subscriptions.push_back(levelView.Environment().onCue.Add([this](const Cue& cue) { OnCue(cue); }));
    _subscriptions.push_back(levelView.Manager().onSetUpComplete.Add([this] { Clear(); }));
}

void LevelParticles::OnCue(const Cue& cue) {
    // BurstsRing() is asked last because it doesn't just test: it also starts the burst. If it
    // did, the cue is done.
    if (cue.kind != Cue::Kind::Particles || BurstsRing(cue))
        return;
    // Draws splashes of liquid in front of the entity that falls in.
    const SortingLayer layer = cue.entity->offGroundComponent
                                   ? SortingLayer::Top
                                   : std::max(ToSortingLayer(cue.entity->tileObject->layer), SortingLayer::Bottom);
    const bool isDust = cue.name == "SpawnCloudParticles"; // dust lies on the ground, below the entity that has landed
    const int32_t orderForY = SortingOrderForY(cue.position.y);
    // At y = 3 the order of the row is -300. Dust gets -301, just behind that row; other effects
    // get -250, in front of it but behind the next row south, at -200.
    const DrawOrder order =
        isDust ? OrderIn(SortingLayer::Bottom, orderForY - 1) : OrderIn(layer, orderForY + OrderInFront);
    // The effect of a projectile in flight travels with it. Everything else stays where the cue
    // happened.
    const bool isInFlight = cue.entity->projectileComponent && !DestroyComponentExtensions::IsDestroyed(cue.entity);
    ParticleSystem* effect =
        isInFlight ? PlayOn(*cue.entity, {}, cue.name, order) : Play(cue.name, cue.position, order);
    if (effect && cue.direction != Direction::None)
        effect->Turn(-DirectionExtensions::ToDegrees(cue.direction));
    // Play() or PlayOn() has just put this effect at the back. The delay lets a blast spread
    // outwards: an explosion two tiles from the first one begins 0.06 seconds later.
    if (effect && cue.name == "ExplosionParticles")
        _playing.back()->delay = BlastSecondsPerTile * DistanceFromBlast(cue.position);
}

// Returns the distance from the centre of the blast, which is the first explosion in this tick.
float LevelParticles::DistanceFromBlast(Vector2 position) {
    const int tick = _levelView->Environment().gameplayTick;
    // Stores the present tick and compares the one before it, so only the first call in a tick
    // sets the centre, and gets a distance of 0. Later calls in that tick measure from there.
    if (std::exchange(_blastTick, tick) != tick)
        _blast = position;
    return VectorExtensions::DistanceTo(_blast, position);
}

// Plays the burst of a dying character's ring, which replaces the usual cloud. Returns false if there is none.
bool LevelParticles::BurstsRing(const Cue& cue) const {
    const DestroyComponent* destroy = cue.entity->destroyComponent;
    // A cue counts as a death if it names the same effect as the entity's DestroyComponent. Other
    // cues of the entity leave the ring alone.
    const bool isDeath = destroy && cue.name == destroy->particleTemplateName;
    const EntityView* view = isDeath ? _levelView->FindView(*cue.entity) : nullptr;
    auto* equipper = view ? view->Owner().GetComponent<EquipperComponent>() : nullptr;
    return equipper && equipper->PlayBurst();
}

const ParticleTemplate* LevelParticles::FindTemplate(std::string_view name) const {
    const ParticleTemplates& templates = _levelView->GetMedia().Particles();
    const Theme theme = _levelView->Environment().GetTheme();
    const ParticleTemplate* ofTheme =
        templates.Find(std::string(name) + "_" + std::string(ThemeExtensions::ToAssetName(theme)));
    return ofTheme ? ofTheme : templates.Find(name);
}

ParticleSystem* LevelParticles::Play(std::string_view name, Vector2 position, DrawOrder order) {
    const ParticleTemplate* effect = FindTemplate(name);
    if (!effect)
        return nullptr;
    // The pool grows only when all effects are in use.
    if (_idle.empty())
        _idle.push_back(std::make_unique<Effect>());
    _playing.push_back(ListExtensions::Pop(_idle));
    // A reused effect still has the values of its last use. `life` and `bone` can stay, because
    // they are read only while `followed` is set, and PlayOn() sets all three.
    Effect& begun = *_playing.back();
    begun.delay = 0;
    begun.followed = nullptr;
    begun.order = order;
    begun.system.position = position;
    begun.system.Play(*effect, SharedRandom::Generator());
    return &begun.system;
}

ParticleSystem* LevelParticles::PlayOn(const LevelEntity& entity, std::string_view bone, std::string_view name,
                                       DrawOrder order) {
    ParticleSystem* system = Play(name, entity.WorldCenter(), order);
    if (system) {
        Effect& begun = *_playing.back();
        begun.followed = &entity;
        begun.life = entity.life;
        begun.bone = bone;
        // Moves the effect at once, so that it doesn't start at the entity's centre when it
        // belongs to a bone.
        MoveToFollowed(begun);
    }
    return system;
}

void LevelParticles::MoveToFollowed(Effect& effect) const {
    const EntityView* view = _levelView->FindView(*effect.followed);
    // If the view is gone, or the entity has been reused for another life, the effect stays at its
    // last position and plays to its end there.
    if (!view || effect.followed->life != effect.life)
        return;
    auto* figure = view->Owner().GetComponent<FigureComponent>();
    effect.system.position = figure ? figure->GetBonePosition(effect.bone) : view->Center();
}

void LevelParticles::Clear() {
    std::ranges::move(_playing, std::back_inserter(_idle));
    // Moving the pointers out leaves null pointers behind, which LateUpdate() and Draw() would
    // dereference.
    _playing.clear();
}

void LevelParticles::LateUpdate() {
    const float seconds = _levelView->FrameSeconds();
    for (const auto& effect : _playing) {
        if (effect->followed && !DestroyComponentExtensions::IsDestroyed(effect->followed))
            MoveToFollowed(*effect);
        effect->delay -= seconds;
        // When the delay runs out within a frame, the effect advances only by the rest of it: with
        // 0.01 seconds to wait and a frame of 0.03, by 0.02. From then on `-delay` is at least as
        // long as the frame, which counts in full.
        effect->system.Advance(std::min(seconds, -effect->delay));
    }
    // A stable partition keeps the remaining effects in the order in which they started. The ended
    // ones gather at the back, are moved to the pool, and their empty pointers are erased.
    const auto ended = std::ranges::stable_partition(_playing, [](const auto& e) { return e->system.IsAlive(); });
    std::ranges::move(ended, std::back_inserter(_idle));
    _playing.erase(ended.begin(), ended.end());
}

void LevelParticles::Draw(DrawList& list) {
    for (const auto& effect : _playing)
        effect->system.Draw(list, effect->order);
}

} // namespace warren
