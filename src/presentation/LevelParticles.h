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

// The particle effects that a level tells: they play once where they began, in the level's time. Their systems are used
// again and again. Where there is one, a level plays the variant for its theme: NAME_hell instead of NAME.
class LevelParticles final : public Component, public LevelDrawable {
public:
    // Before the first level is built.
    void Watch(LevelView& levelView);

    // Null when there is no such effect; otherwise valid until it has played.
    ParticleSystem* Play(std::string_view name, Vector2 position, DrawOrder order);
    // Follows a bone of the entity until the entity is destroyed. Without a name it follows the centre.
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
        uint32_t life = 0; // of the followed entity
        std::string bone;
    };

    void OnCue(const Cue& cue);
    void MoveToFollowed(Effect& effect) const;
    bool BurstsRing(const Cue& cue) const;
    float DistanceFromBlast(Vector2 position);
    const ParticleTemplate* FindTemplate(std::string_view name) const;

    LevelView* _levelView = nullptr;
    std::vector<Subscription> _subscriptions;
    std::vector<std::unique_ptr<Effect>> _playing; // in the order in which they began
    std::vector<std::unique_ptr<Effect>> _idle;
    Vector2 _blast; // the middle of the last one
    int _blastTick = -1;
};

} // namespace warren
