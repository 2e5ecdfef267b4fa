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

// Decorates a level: flowers and pebbles on the ground, craters and ashes, ripples in the liquid, and the
// animals that live there.
class DecalApplicator final : public Component, public LevelDrawable {
public:
    float decalsPerGround = 2;
    float rareDecalChance = 0.15f;
    float animatedDecalChance = 0.05f;
    size_t maxOffGroundAnimatedDecals = 12;

    // Call this before the first level is built. Without an audio system, animals make no sounds.
    void Watch(LevelView& levelView, const ZBCamera& camera, AudioSystem* audioSystem = nullptr);

    // Call this when a round begins: replaces all decals on the ground. In a new level, also replaces the animals in
    // the liquid.
    void RefreshGroundDecals();

    // Call this for ground that the player has added in the builder.
    void AddGroundDecals(LevelEntity& ground);

    // Removes the decals on one ground, or all decals, including those in the liquid.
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
    std::vector<std::string> _animatedGroundDecals; // names of rigs
    std::vector<Decal> _groundDecals;
    DecalRemover _remover;
    std::vector<LivingEntity> _newGrounds; // grounds that were added in this frame; only used in the builder
    std::vector<QueuedDecal> _queuedDecals;
    std::vector<std::unique_ptr<Animated>> _animated;
    LiquidLife _liquidLife;
    uint32_t _lastGroupId = 0;
};

} // namespace warren
