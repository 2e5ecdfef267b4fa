/*
 * Places decals on the ground and keeps them in step with it. When a level is set up, solid ground
 * gets a random scatter of still pictures and animated figures, while cues add marks and ripples
 * during play. Cues and newly built ground are only queued by the event handlers; LateUpdate()
 * places them, then advances everything and drops decals that have lost their ground. Scattered
 * pictures are in `_groundDecals`, marks of destruction in `_remover`, animated figures in
 * `_animated`, and the life in the liquid in `_liquidLife`. Watch() must come first, because the
 * other methods use `_levelView`.
 */
#include "presentation/decals/DecalApplicator.h"

#include "core/FloatExtensions.h"
#include "core/ListExtensions.h"
#include "core/Logger.h"
#include "core/SharedRandom.h"
#include "engine/Resources.h"
#include "level/GameState.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SeededRandomScope.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <utility>

namespace warren {

namespace {

constexpr std::string_view RippleName = "ripple";
constexpr float FarthestFromCenter = 0.4f;
constexpr float FarthestWithinFrame = 0.18f; // distance from the centre of moving ground, which has a wooden frame

// The coordinates are independent, so the offsets fill a square: with 0.4, a decal can be up to
// about 0.57 away from the centre, towards a corner.
Vector2 RandomOffset(float farthest) {
    const float x = SharedRandom::Between(-farthest, farthest);
    return {x, SharedRandom::Between(-farthest, farthest)};
}

// Returns the rigs for this theme, such as "decal_forest_butterfly", and those for all themes.
std::vector<std::string> ForTheme(const std::vector<std::string>& rigs, Theme theme) {
    std::vector<std::string> found;
    for (const std::string& rig : rigs) {
        if (rig.starts_with("decal_" + std::string(ThemeExtensions::ToAssetName(theme))) ||
            rig.starts_with("decal_universal"))
            found.push_back(rig);
    }
    return found;
}

// Moving or occupied ground gets a still picture instead. The ground must have a
// `groundComponent`.
bool MayCarryAnimatedDecal(const LevelEntity& ground) {
    return !PositionalMovementComponentExtensions::HasPositionalMovement(&ground) &&
           ground.groundComponent->GroundedEntities().empty();
}

} // namespace

// Appends rig names and subscriptions without clearing earlier ones, so it is meant to be called
// once.
void DecalApplicator::Watch(LevelView& levelView, const ZBCamera& camera, AudioSystem* audioSystem) {
    _levelView = &levelView;
    _liquidLife.Watch(levelView, camera, audioSystem);
    for (const std::string& file : Resources::List("rigs", ".json")) {
        std::string name = std::filesystem::path(file).stem().string();
        if (name.starts_with("decal_"))
            _animatedGroundDecals.push_back(std::move(name));
    }
    _subscriptions.push_back(levelView.Environment().onCue.Add([this](const Cue& cue) { OnCue(cue); }));
    _subscriptions.push_back(levelView.Manager().onSetUpComplete.Add([this] { RefreshGroundDecals(); }));
    // Ground added while building is only noted here. LateUpdate() decorates what is still alive
    // by then.
    _subscriptions.push_back(levelView.Environment().onEntityAdded.Add([this](LevelEntity& entity) {
        if (_levelView->Environment().isBuildMode &&
            GroundComponentExtensions::GetGroundType(&entity) == GroundType::Solid)
            _newGrounds.emplace_back(&entity);
    }));
}

// Queues the decal, because cues arrive in the middle of a tick. The entities nearby are looked up when the tick is
// over.
void DecalApplicator::OnCue(const Cue& cue) {
    if (cue.kind == Cue::Kind::Decal)
        _queuedDecals.push_back({std::string(cue.name), cue.position});
}

// Replaces the decals on land. The animals in the liquid around it are replaced only in a new level, not at each new
// attempt.
void DecalApplicator::RefreshGroundDecals() {
    ClearGround();
    if (_levelView->Environment().gameState->roundResult.attempt == 1)
        _liquidLife.InitializeOffGroundDecals();
    std::vector<LevelEntity*> grounds;
    for (LevelEntity* entity : _levelView->Environment().AllEntities()) {
        if (GroundComponentExtensions::GetGroundType(entity) == GroundType::Solid)
            grounds.push_back(entity);
    }
    // The same level gives the same seed, so each attempt shows the same arrangement. This also
    // depends on the order of the grounds and of the random draws below; an additional draw
    // changes everything after it.
    const SeededRandomScope chances(_levelView->Environment().Definition().GetHashCode());
    AddGroundDecals(grounds);
}

void DecalApplicator::RemovePlacedDecals() {
    ClearGround();
    _liquidLife.Clear();
}

// Leaves `_liquidLife` alone, because RefreshGroundDecals() keeps it between attempts. The queues
// are emptied too, or the next LateUpdate() would place decals from before the reset.
void DecalApplicator::ClearGround() {
    _groundDecals.clear();
    _remover.Clear();
    _queuedDecals.clear();
    _newGrounds.clear();
    _animated.clear();
}

void DecalApplicator::RemovePlacedDecals(std::string_view groundId) {
    const LevelEntity* ground = _levelView->Environment().EntityWithObjectId(groundId);
    if (!ground)
        return;
    // Still pictures, marks and animated figures are kept in separate lists, and each has to
    // forget this ground.
    _remover.RemoveDecalsOn(*ground);
    std::erase_if(_groundDecals, [ground](const Decal& decal) { return decal.ground.Get() == ground; });
    std::erase_if(_animated, [ground](const auto& animated) { return animated->place.Ground() == ground; });
}

void DecalApplicator::AddGroundDecals(LevelEntity& ground) {
    AddGroundDecals(std::vector{&ground});
}

void DecalApplicator::AddGroundDecals(const std::vector<LevelEntity*>& grounds) {
    if (grounds.empty())
        return; // `GetTheme()` needs a level, which may not exist yet
    const Theme theme = _levelView->Environment().GetTheme();
    DecalPictures::OfGround pictures = DecalPictures::FindGroundPictures(_levelView->GetMedia().Sprites(), theme);
    // Scatter() relies on at least one of the two lists having a picture.
    if (pictures.common.empty() && pictures.rare.empty())
        return;

    const std::vector<std::string> animated = ForTheme(_animatedGroundDecals, theme);
    if (!_levelView->Environment().isBuildMode) {
        constexpr size_t Variety = 5;
        // Cuts down the common pictures once for the whole level, so that all grounds share the
        // same small selection. The rare ones are all kept.
        KeepSome(pictures.common, Variety);
        return Scatter(grounds, pictures, animated);
    }
    // Uses the ground's id as seed, because each edit may replace the ground, and it should look the same afterwards.
    for (LevelEntity* ground : grounds) {
        const SeededRandomScope chances(StringHash(ground->Id()));
        Scatter({ground}, pictures, animated);
    }
}

void DecalApplicator::Scatter(const std::vector<LevelEntity*>& grounds, const DecalPictures::OfGround& pictures,
                              const std::vector<std::string>& animated) {
    // The count is for all grounds together. With 1.5 decals per ground and a rare chance of 0.2,
    // ten grounds get 15 decals, and the first 3 are to be rare.
    const int count = FloatExtensions::RoundToInt(decalsPerGround * static_cast<float>(grounds.size()));
    const int rareCount = FloatExtensions::RoundToInt(rareDecalChance * static_cast<float>(count));
    for (int i = 0; i < count; ++i) {
        // Grounds are drawn with repetition, so one may get several decals and another none.
        LevelEntity* ground = ListExtensions::RandomObject(grounds);
        // An animated figure takes the place of a still picture, even of a rare one. The random
        // number is only drawn if there are figures for the theme, so reordering these conditions
        // changes the arrangement for a given seed.
        if (!animated.empty() && SharedRandom::Between(0, 1) <= animatedDecalChance && MayCarryAnimatedDecal(*ground)) {
            PlayOnGround(ListExtensions::RandomObject(animated), *ground);
            continue;
        }
        const bool hasFrame = PositionalMovementComponentExtensions::HasPositionalMovement(ground);
        // Falls back to whichever list has pictures: without common ones all are rare, without
        // rare ones all are common.
        const bool isRare = pictures.common.empty() || (i < rareCount && !pictures.rare.empty());
        _groundDecals.push_back({.ground = ground,
                                 .sprite = ListExtensions::RandomObject(isRare ? pictures.rare : pictures.common),
                                 .offset = RandomOffset(hasFrame ? FarthestWithinFrame : FarthestFromCenter)});
    }
}

void DecalApplicator::PlayOnGround(std::string_view rig, LevelEntity& ground) {
    constexpr float FarthestAnimated = 0.3f;
    const Vector2 position = ground.WorldCenter() + RandomOffset(FarthestAnimated);
    // A start between 0.5 and 1 lies in the first half of "idle", so neighbouring figures don't
    // appear together or move in unison. `idlesForever` must be set after Play(), because
    // PlayAnimationSequence() resets it.
    if (AnimatedDecal* played =
            Play(rig, {position, &ground}, OrderOf(StaticSortingOrder::AnimatedDecal), SharedRandom::Between(0.5f, 1)))
        played->idlesForever = true;
}

// Null if there is no such rig.
AnimatedDecal* DecalApplicator::Play(std::string_view rig, const PlaceOnGround& place, DrawOrder order,
                                     float startProgress) {
    const RigData* data = _levelView->GetMedia().GetRig(rig);
    if (!data)
        return nullptr;
    // Allocated separately, so that the returned pointer stays valid when `_animated` grows. It
    // ends when the figure is erased.
    Animated& played = *_animated.emplace_back(std::make_unique<Animated>());
    played.place = place;
    played.decal.position = played.place.Position(*_levelView);
    played.decal.order = order;
    played.decal.PlayAnimationSequence(*data, DecalPictures::LiquidSkin(_levelView->Environment().GetTheme()),
                                       startProgress);
    return &played.decal;
}

void DecalApplicator::AdvanceAnimatedDecals(float seconds) {
    for (const auto& animated : _animated) {
        animated->decal.Advance(seconds);
        // Replaces the position that Advance() has just computed, so the figure stays at its place
        // even if the ground moves.
        animated->decal.position = animated->place.Position(*_levelView);
        if (const EntityView* view = animated->place.GroundView(*_levelView))
            animated->decal.color = view->color;
    }
    // Comes after advancing, so a figure whose last animation has just run out is removed in the
    // same frame.
    std::erase_if(_animated,
                  [](const auto& animated) { return animated->decal.HasEnded() || animated->place.HasLostGround(); });
}

std::vector<LevelEntity*> DecalApplicator::GroundsBelow(const Sprite& picture, Vector2 position) const {
    std::vector<LevelEntity*> grounds;
    for (LevelEntity* entity : _levelView->Environment().AllEntities()) {
        const Vector2 way = entity->WorldCenter() - position;
        // Two boxes overlap if their centres are closer than half the sum of their sizes. A sprite
        // 2 wide reaches tiles whose centres are less than 1.5 away; those that only meet its edge
        // don't count.
        if (std::abs(way.x) < (1 + picture.bounds.width) / 2 && std::abs(way.y) < (1 + picture.bounds.height) / 2 &&
            GroundComponentExtensions::IsGround(entity))
            grounds.push_back(entity);
    }
    return grounds;
}

// Adds the decal to every ground that the sprite touches.
void DecalApplicator::AddDestroyDecal(std::string_view name, Vector2 position) {
    const Theme theme = _levelView->Environment().GetTheme();
    const auto pictures = DecalPictures::FindDestroyPictures(_levelView->GetMedia().Sprites(), name, theme);
    if (pictures.empty()) {
        LogWarning(*this, "Missing destroy decal " + std::string(name));
        return;
    }
    const Sprite* picture = ListExtensions::RandomObject(pictures);

    const std::vector<LevelEntity*> grounds = GroundsBelow(*picture, position);
    // Varies size and direction, because several explosions in a row would otherwise leave identical marks.
    const float size = SharedRandom::Between(0.78f, 1);
    // A negative width mirrors the picture.
    const Vector2 scale = {SharedRandom::Generator().Next(2) == 0 ? size : -size, size};
    // Counts ground that isn't solid too, although it is skipped below. A mark at the shore is
    // therefore still clipped to the solid tile instead of reaching over the edge.
    const bool isShared = grounds.size() > 1;
    const uint32_t groupId = isShared ? ++_lastGroupId : 0;
    for (LevelEntity* ground : grounds) {
        if (GroundComponentExtensions::GetGroundType(ground) != GroundType::Solid)
            continue;
        // Each part is offset from its own ground, so that the parts join into one picture: a mark
        // at x = 3.5 is at +0.5 on the ground at 3 and at -0.5 on the ground at 4. On a single
        // ground, the mark is centred instead.
        _remover.TrackDecal({
            .ground = ground,
            .sprite = picture,
            .offset = isShared ? position - ground->WorldCenter() : Vector2(),
            .scale = scale,
            .order = name == "crater" ? StaticSortingOrder::DestroyDecalCrater : StaticSortingOrder::DestroyDecal,
            .isClipped = isShared,
            .groupId = groupId,
        });
    }
}

void DecalApplicator::LateUpdate() {
    constexpr float RippleBelowCenter = 0.1f;
    // Ripples need no ground. A name without a rig stands for a still picture, and a figure with a
    // rig is dropped if there is no ground at its position.
    for (const QueuedDecal& queued : _queuedDecals) {
        const Vector2 position = queued.position;
        if (queued.name == RippleName)
            Play(queued.name, {position - Vector2{0, RippleBelowCenter}, nullptr},
                 OrderIn(SortingLayer::WaterSurface, 0));
        else if (!_levelView->GetMedia().GetRig(queued.name))
            AddDestroyDecal(queued.name, position);
        else if (LevelEntity* ground = _levelView->Environment().GroundEntityAtPosition(position))
            Play(queued.name, {position, ground}, OrderOf(StaticSortingOrder::AnimatedDecal));
    }
    _queuedDecals.clear();

    std::vector<LevelEntity*> grounds;
    // Ground may have been removed again since it was queued, so dead entries are skipped.
    for (const LivingEntity& ground : std::exchange(_newGrounds, {})) {
        if (ground)
            grounds.push_back(ground.Get());
    }
    AddGroundDecals(grounds);

    const float seconds = _levelView->FrameSeconds();
    _remover.Advance(seconds);
    // Comes before drawing and keeps the list from growing when ground is destroyed or replaced.
    std::erase_if(_groundDecals, [](const Decal& decal) { return !decal.ground; });
    AdvanceAnimatedDecals(seconds);
    _liquidLife.Advance(seconds, maxOffGroundAnimatedDecals);
}

void DecalApplicator::Draw(DrawList& list) {
    for (const Decal& decal : _groundDecals)
        decal.Draw(list, *_levelView);
    for (const Decal& decal : _remover.Decals())
        decal.Draw(list, *_levelView);
    for (const auto& animated : _animated) {
        // Figures out of sight are only left undrawn. Their animations go on in LateUpdate(). The
        // margin of two tiles keeps figures that reach into the picture from the side.
        if (_levelView->IsSeen(animated->decal.position, 2))
            animated->decal.Draw(list);
    }
    _liquidLife.Draw(list);
}

} // namespace warren
