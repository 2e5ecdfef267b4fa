#include "presentation/decals/DecalApplicator.h"

#include "core/FloatExtensions.h"
#include "core/ListExtensions.h"
#include "core/Logger.h"
#include "core/SharedRandom.h"
#include "engine/Resources.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/decals/DecalPictures.h"
#include "presentation/sound/AudioSystem.h"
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
constexpr Vector2 BubbleDrift = {-0.05f, -0.2f}; // tiles a second
constexpr DrawOrder UnderWater = OrderIn(SortingLayer::Sand, 1);

Vector2 RandomOffset(float farthest) {
    const float x = SharedRandom::Between(-farthest, farthest);
    return {x, SharedRandom::Between(-farthest, farthest)};
}

// Those that are named after the theme or after all of them: "decal_forest_butterfly".
std::vector<std::string> ForTheme(const std::vector<std::string>& rigs, Theme theme) {
    std::vector<std::string> found;
    for (const std::string& rig : rigs) {
        if (rig.starts_with("decal_" + std::string(ThemeExtensions::ToAssetName(theme))) ||
            rig.starts_with("decal_universal"))
            found.push_back(rig);
    }
    return found;
}

// Snow lies around the same water as the forest.
std::string_view LiquidSkin(Theme theme) {
    return ThemeExtensions::ToAssetName(theme == Theme::Snow ? Theme::Forest : theme);
}

bool MayCarryAnimatedDecal(const LevelEntity& ground) {
    return !PositionalMovementComponentExtensions::HasPositionalMovement(&ground) &&
           ground.groundComponent->GroundedEntities().empty();
}

} // namespace

void DecalApplicator::Watch(LevelView& levelView, const ZBCamera& camera, AudioSystem* audioSystem) {
    _levelView = &levelView;
    _audioSystem = audioSystem;
    _camera = &camera;
    for (const std::string& file : Resources::List("rigs", ".json")) {
        std::string name = std::filesystem::path(file).stem().string();
        if (name.starts_with("decal_"))
            _animatedGroundDecals.push_back(std::move(name));
    }
    _subscriptions.push_back(levelView.Environment().onCue.Add([this](const Cue& cue) { OnCue(cue); }));
    _subscriptions.push_back(levelView.Manager().onSetUpComplete.Add([this] { RefreshGroundDecals(); }));
    _subscriptions.push_back(levelView.Environment().onEntityAdded.Add([this](LevelEntity& entity) {
        if (_levelView->Environment().isEdited &&
            GroundComponentExtensions::GetGroundType(&entity) == GroundType::Solid)
            _newGrounds.emplace_back(&entity);
    }));
}

// A cue comes in the midst of a tick; who else lies there is only looked up when that is over.
void DecalApplicator::OnCue(const Cue& cue) {
    if (cue.kind == Cue::Kind::Decal)
        _queuedDecals.push_back({std::string(cue.name), cue.position});
}

void DecalApplicator::RefreshGroundDecals() {
    RemovePlacedDecals();
    for (OffGroundChain& chain : _offGroundChains)
        chain = {.secondsToNext = 0, .startProgress = SharedRandom::Between(0, 1)};
    std::vector<LevelEntity*> grounds;
    for (LevelEntity* entity : _levelView->Environment().AllEntities()) {
        if (GroundComponentExtensions::GetGroundType(entity) == GroundType::Solid)
            grounds.push_back(entity);
    }
    AddGroundDecals(grounds);
}

void DecalApplicator::RemovePlacedDecals() {
    _groundDecals.clear();
    _remover.Clear();
    _queuedDecals.clear();
    _newGrounds.clear();
    std::ranges::move(_animated, std::back_inserter(_idleAnimated));
    _animated.clear();
}

void DecalApplicator::RemovePlacedDecals(std::string_view groundId) {
    const LevelEntity* ground = _levelView->Environment().EntityWithObjectId(groundId);
    if (!ground)
        return;
    _remover.RemoveDecalsOn(*ground);
    std::erase_if(_groundDecals, [ground](const Decal& decal) { return decal.ground.Get() == ground; });
    for (const auto& animated : _animated) {
        if (animated->ground.Get() == ground)
            animated->ground = {};
    }
}

void DecalApplicator::AddGroundDecals(LevelEntity& ground) {
    AddGroundDecals(std::vector{&ground});
}

void DecalApplicator::AddGroundDecals(const std::vector<LevelEntity*>& grounds) {
    if (grounds.empty())
        return; // perhaps there is no level yet
    const Theme theme = _levelView->Environment().GetTheme();
    const auto [common, rare] = DecalPictures::FindGroundPictures(_levelView->GetMedia().Sprites(), theme);
    if (common.empty() && rare.empty())
        return;

    const std::vector<std::string> animated = ForTheme(_animatedGroundDecals, theme);
    if (!_levelView->Environment().isEdited)
        return AddGroundDecals(grounds, common, rare, animated);
    // Each edit may make the same ground anew, and it shall look the same then.
    for (LevelEntity* ground : grounds) {
        const Random others = std::exchange(SharedRandom::Generator(), Random(StringHash(ground->Id())));
        AddGroundDecals({ground}, common, rare, animated);
        SharedRandom::Generator() = others;
    }
}

void DecalApplicator::AddGroundDecals(const std::vector<LevelEntity*>& grounds,
                                      const std::vector<const Sprite*>& common, const std::vector<const Sprite*>& rare,
                                      const std::vector<std::string>& animated) {
    const int count = FloatExtensions::RoundToInt(decalsPerGround * static_cast<float>(grounds.size()));
    const int rareCount = FloatExtensions::RoundToInt(rareDecalChance * static_cast<float>(count));
    for (int i = 0; i < count; ++i) {
        LevelEntity* ground = ListExtensions::RandomObject(grounds);
        if (!animated.empty() && SharedRandom::Between(0, 1) <= animatedDecalChance && MayCarryAnimatedDecal(*ground)) {
            constexpr float FarthestAnimated = 0.3f;
            Animated* decal = PlayAnimated(ListExtensions::RandomObject(animated),
                                           ground->WorldCenter() + RandomOffset(FarthestAnimated),
                                           OrderOf(StaticSortingOrder::AnimatedDecal), SharedRandom::Between(0.5f, 1));
            if (decal) {
                decal->place = Animated::Place::OnGround;
                decal->ground = ground;
                decal->decal.idlesForever = true;
            }
            continue;
        }
        const bool isRare = common.empty() || (i < rareCount && !rare.empty());
        _groundDecals.push_back({.ground = ground,
                                 .sprite = ListExtensions::RandomObject(isRare ? rare : common),
                                 .offset = RandomOffset(FarthestFromCenter)});
    }
}

// Burnt into every ground that it touches.
void DecalApplicator::AddDestroyDecal(std::string_view name, Vector2 position) {
    const Theme theme = _levelView->Environment().GetTheme();
    const auto pictures = DecalPictures::FindDestroyPictures(_levelView->GetMedia().Sprites(), name, theme);
    if (pictures.empty()) {
        LogWarning(*this, "Missing destroy decal " + std::string(name));
        return;
    }
    const Sprite* picture = ListExtensions::RandomObject(pictures);

    std::vector<LevelEntity*> grounds;
    for (LevelEntity* entity : _levelView->Environment().AllEntities()) {
        const Vector2 way = entity->WorldCenter() - position;
        if (std::abs(way.x) < (1 + picture->bounds.width) / 2 && std::abs(way.y) < (1 + picture->bounds.height) / 2 &&
            GroundComponentExtensions::IsGround(entity))
            grounds.push_back(entity);
    }
    // Many explosions in a row must not look stamped.
    const float size = SharedRandom::Between(0.78f, 1);
    const Vector2 scale = {SharedRandom::Generator().Next(2) == 0 ? size : -size, size};
    const bool isShared = grounds.size() > 1;
    const uint32_t groupId = isShared ? ++_lastGroupId : 0;
    for (LevelEntity* ground : grounds) {
        if (GroundComponentExtensions::GetGroundType(ground) != GroundType::Solid)
            continue;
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

DecalApplicator::Animated* DecalApplicator::PlayAnimated(std::string_view rig, Vector2 position, DrawOrder order,
                                                         float startProgress) {
    const RigData* data = _levelView->GetMedia().GetRig(rig);
    if (!data)
        return nullptr;
    if (_idleAnimated.empty())
        _idleAnimated.push_back(std::make_unique<Animated>());
    _animated.push_back(std::move(_idleAnimated.back()));
    _idleAnimated.pop_back();
    Animated& begun = *_animated.back();
    begun.place = Animated::Place::Anywhere;
    begun.ground = {};
    begun.isBubble = false;
    begun.decal.position = position;
    begun.decal.order = order;
    begun.decal.PlayAnimationSequence(*data, LiquidSkin(_levelView->Environment().GetTheme()), startProgress);
    return &begun;
}

size_t DecalApplicator::OffGroundDecalCount() const {
    return static_cast<size_t>(std::ranges::count(_animated, Animated::Place::OffGround, &Animated::place));
}

void DecalApplicator::SpawnOffGroundAnimatedDecal(float startProgress) {
    if (OffGroundDecalCount() >= maxOffGroundAnimatedDecals)
        return;
    std::vector<Coordinate> free = _camera->GetOffGroundCoordinates();
    std::erase_if(free, [this](Coordinate coordinate) {
        return std::ranges::any_of(_animated, [coordinate](const auto& animated) {
            return animated->place == Animated::Place::OffGround &&
                   LevelEnvironment::CoordinateAt(animated->decal.position) == coordinate;
        });
    });
    if (free.empty())
        return;
    const bool isBubble = _levelView->Environment().GetTheme() == Theme::Hell;
    if (Animated* decal = PlayAnimated(isBubble ? "bubble" : "fish",
                                       LevelEnvironment::CenterForCoordinate(ListExtensions::RandomObject(free)),
                                       UnderWater, startProgress)) {
        decal->place = Animated::Place::OffGround;
        decal->isBubble = isBubble;
        decal->decal.drift = isBubble ? BubbleDrift : Vector2();
        decal->decal.isMirrored = SharedRandom::Generator().Next(2) == 0;
    }
}

void DecalApplicator::AdvanceOffGroundChains(float seconds) {
    for (OffGroundChain& chain : _offGroundChains) {
        chain.secondsToNext -= seconds;
        if (chain.secondsToNext > 0)
            continue;
        SpawnOffGroundAnimatedDecal(chain.startProgress);
        chain = {.secondsToNext = SharedRandom::Between(1, 3), .startProgress = 0};
    }
}

bool DecalApplicator::IsTouched(Vector2 position) {
    constexpr float Size = 0.2f;
    _levelView->Environment().FindEntitiesWithinRadius(Size, position, _touching);
    return std::ranges::any_of(_touching, [](const LevelEntity* entity) {
        return entity->movementComponent || PositionalMovementComponentExtensions::HasPositionalMovement(entity);
    });
}

// It pops when something drives through it, or else when its time has come.
void DecalApplicator::AdvanceBubble(AnimatedDecal& bubble, float seconds) {
    if (bubble.IsDying() || bubble.HasEnded()) {
        bubble.Advance(seconds);
        return;
    }
    if (IsTouched(bubble.position))
        bubble.PlayDeathAnimation();
    else
        bubble.Advance(seconds);
    if (bubble.IsDying() && _audioSystem)
        _audioSystem->PlayOneOffClip("bubble_pop", bubble.position, true, 0.5f);
}

void DecalApplicator::AdvanceAnimatedDecals(float seconds) {
    for (const auto& animated : _animated) {
        if (animated->isBubble)
            AdvanceBubble(animated->decal, seconds);
        else
            animated->decal.Advance(seconds);
        const LevelEntity* ground = animated->ground.Get();
        if (const EntityView* view = ground ? _levelView->FindView(*ground) : nullptr)
            animated->decal.color = view->color;
    }
    const auto ended = std::ranges::stable_partition(_animated, [](const auto& animated) {
        return !animated->decal.HasEnded() && (animated->place != Animated::Place::OnGround || animated->ground);
    });
    std::ranges::move(ended, std::back_inserter(_idleAnimated));
    _animated.erase(ended.begin(), ended.end());
}

void DecalApplicator::LateUpdate() {
    constexpr float RippleBelowCenter = 0.1f;
    for (const QueuedDecal& queued : _queuedDecals) {
        if (queued.name == RippleName)
            PlayAnimated(queued.name, queued.position - Vector2{0, RippleBelowCenter},
                         OrderIn(SortingLayer::WaterSurface, 0));
        else if (!PlayAnimated(queued.name, queued.position, OrderOf(StaticSortingOrder::AnimatedDecal)))
            AddDestroyDecal(queued.name, queued.position);
    }
    _queuedDecals.clear();

    std::vector<LevelEntity*> grounds;
    for (const LivingEntity& ground : std::exchange(_newGrounds, {})) {
        if (ground)
            grounds.push_back(ground.Get());
    }
    AddGroundDecals(grounds);

    const float seconds = _levelView->FrameSeconds();
    _remover.Advance(seconds);
    std::erase_if(_groundDecals, [](const Decal& decal) { return !decal.ground; });
    AdvanceAnimatedDecals(seconds);
    AdvanceOffGroundChains(seconds);
}

void DecalApplicator::Draw(DrawList& list) {
    for (const Decal& decal : _groundDecals)
        decal.Draw(list, *_levelView);
    for (const Decal& decal : _remover.Decals())
        decal.Draw(list, *_levelView);
    for (const auto& animated : _animated) {
        if (_levelView->IsSeen(animated->decal.position, 2))
            animated->decal.Draw(list);
    }
}

} // namespace warren
