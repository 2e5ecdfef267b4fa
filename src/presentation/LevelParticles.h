#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class LevelEntity;
struct Cue;
class LevelView;

// Plays the particle effects of a level once, in the level's time. If there is a variant for the theme, such as
// NAME_hell, plays that instead of NAME. Particle systems are reused.
class LevelParticles final : public Component, public LevelDrawable {
public:
    // Call this before the first level is built.
    void Watch(LevelView& levelView);

    // Null if there is no such effect. The result is valid until the effect has ended.
    ParticleSystem* Play(std::string_view name, Vector2 position, DrawOrder order);
    // Follows a bone of the entity until the entity is destroyed. Without a bone, follows its centre.
    ParticleSystem* PlayOn(const LevelEntity& entity, std::string_view bone, std::string_view name, DrawOrder order);

    void Clear();
    size_t PlayingCount() const { return _playing.size(); }

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    struct Effect {
        ParticleSystem system;
        DrawOrder order;
        float delay = 0; // in seconds, until it begins

        const LevelEntity* followed = nullptr;
        uint32_t life = 0; // `followed->life` when the effect began; it differs once the entity has been reused
        std::string bone;
    };

    void OnCue(const Cue& cue);
    void MoveToFollowed(Effect& effect) const;
    bool BurstsRing(const Cue& cue) const;
    float DistanceFromBlast(Vector2 position);
    const ParticleTemplate* FindTemplate(std::string_view name) const;

    LevelView* _levelView = nullptr;
    std::vector<Subscription> _subscriptions;
    std::vector<std::unique_ptr<Effect>> _playing; // in the order in which the effects started
    std::vector<std::unique_ptr<Effect>> _idle;
    Vector2 _blast; // position of the first explosion in the tick `_blastTick`
    int _blastTick = -1;
};

} // namespace warren
