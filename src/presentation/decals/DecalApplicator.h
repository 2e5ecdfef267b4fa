#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "presentation/ViewComponent.h"
#include "presentation/decals/AnimatedDecal.h"
#include "presentation/decals/DecalPictures.h"
#include "presentation/decals/DecalRemover.h"
#include "presentation/decals/LiquidLife.h"
#include "presentation/decals/PlaceOnGround.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class AudioSystem;
struct Cue;
class LevelView;
class ZBCamera;

// Dresses a level: flowers and pebbles on the ground, craters and ashes, ripples where something touches the liquid,
// and what swims around the land.
class DecalApplicator final : public Component, public LevelDrawable {
public:
    float decalsPerGround = 2;
    float rareDecalChance = 0.15f;
    float animatedDecalChance = 0.05f;
    size_t maxOffGroundAnimatedDecals = 12;

    // Before the first level is built; it may be silent.
    void Watch(LevelView& levelView, const ZBCamera& camera, AudioSystem* audioSystem = nullptr);

    // Everything anew when a round begins; in a new level also what swims.
    void RefreshGroundDecals();

    // For ground that has come later, while somebody builds.
    void AddGroundDecals(LevelEntity& ground);

    // What lies on one object, or all there is, in the liquid too.
    void RemovePlacedDecals(std::string_view groundId);
    void RemovePlacedDecals();

    const std::vector<Decal>& GroundDecals() const { return _groundDecals; }
    DecalRemover& Remover() { return _remover; }
    size_t OffGroundDecalCount() const { return _liquidLife.Count(); }

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    struct Animated {
        AnimatedDecal decal;
        PlaceOnGround place;
    };
    struct QueuedDecal {
        std::string name;
        Vector2 position;
        LivingEntity ground; // of the entity that left it
    };

    void OnCue(const Cue& cue);
    void ClearGround();
    void AddGroundDecals(const std::vector<LevelEntity*>& grounds);
    void Scatter(const std::vector<LevelEntity*>& grounds, const DecalPictures::OfGround& pictures,
                 const std::vector<std::string>& animated);
    void PlayOnGround(std::string_view rig, LevelEntity& ground);
    AnimatedDecal* Play(std::string_view rig, const PlaceOnGround& place, DrawOrder order, float startProgress = 0);
    std::vector<LevelEntity*> GroundsBelow(const Sprite& picture, Vector2 position) const;
    void AddDestroyDecal(std::string_view name, Vector2 position);
    void AdvanceAnimatedDecals(float seconds);

    LevelView* _levelView = nullptr;
    std::vector<Subscription> _subscriptions;
    std::vector<std::string> _animatedGroundDecals; // names of figures
    std::vector<Decal> _groundDecals;
    DecalRemover _remover;
    std::vector<LivingEntity> _newGrounds; // of this frame, while somebody builds
    std::vector<QueuedDecal> _queuedDecals;
    std::vector<std::unique_ptr<Animated>> _animated;
    LiquidLife _liquidLife;
    uint32_t _lastGroupId = 0;
};

} // namespace warren
