#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "level/Theme.h"
#include "presentation/ViewComponent.h"
#include "presentation/decals/AnimatedDecal.h"
#include "presentation/decals/DecalRemover.h"

#include <array>
#include <limits>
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

    // Everything anew.
    void RefreshGroundDecals();

    // For ground that has come later, while somebody builds.
    void AddGroundDecals(LevelEntity& ground);

    // What lies on one object, or all there is, in the liquid too.
    void RemovePlacedDecals(std::string_view groundId);
    void RemovePlacedDecals();

    const std::vector<Decal>& GroundDecals() const { return _groundDecals; }
    DecalRemover& Remover() { return _remover; }
    size_t OffGroundDecalCount() const;

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    struct Animated {
        enum class Place { Anywhere, OnGround, OffGround };

        AnimatedDecal decal;
        Place place = Place::Anywhere;
        bool isBubble = false;
        LivingEntity ground; // with which it goes, when it is on some
    };
    struct QueuedDecal {
        std::string name;
        Vector2 position;
    };
    // Tries again and again to show one more.
    struct OffGroundChain {
        float secondsToNext = std::numeric_limits<float>::infinity(); // until there is a level
        float startProgress = 0;
    };

    void OnCue(const Cue& cue);
    void AddGroundDecals(const std::vector<LevelEntity*>& grounds);
    void AddGroundDecals(const std::vector<LevelEntity*>& grounds, const std::vector<const Sprite*>& common,
                         const std::vector<const Sprite*>& rare, const std::vector<std::string>& animated);
    void AdvanceBubble(AnimatedDecal& bubble, float seconds);
    bool IsTouched(Vector2 position);
    void AddDestroyDecal(std::string_view name, Vector2 position);
    void AdvanceOffGroundChains(float seconds);
    void SpawnOffGroundAnimatedDecal(float startProgress);
    void AdvanceAnimatedDecals(float seconds);
    Animated* PlayAnimated(std::string_view rig, Vector2 position, DrawOrder order, float startProgress = 0);

    LevelView* _levelView = nullptr;
    std::vector<Subscription> _subscriptions;
    const ZBCamera* _camera = nullptr;
    AudioSystem* _audioSystem = nullptr;
    std::vector<std::string> _animatedGroundDecals; // names of figures
    std::vector<Decal> _groundDecals;
    DecalRemover _remover;
    std::vector<LivingEntity> _newGrounds; // of this frame, while somebody builds
    std::vector<QueuedDecal> _queuedDecals;
    std::vector<std::unique_ptr<Animated>> _animated;
    std::vector<std::unique_ptr<Animated>> _idleAnimated;
    std::array<OffGroundChain, 6> _offGroundChains;
    uint32_t _lastGroupId = 0;
    std::vector<LevelEntity*> _touching;
};

} // namespace warren
