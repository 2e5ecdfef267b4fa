#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <vector>

namespace warren {

class EntityView;
class LevelEntity;
class LevelView;
class ZBCamera;

// Whoever loses sees by what: the camera leans in, and what destroyed the rabbit blinks until the level begins again.
class Culprit final : public Component {
public:
    // Before the first level is built.
    void Watch(LevelView& levelView, ZBCamera& camera);

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }

private:
    void Accuse(const LevelEntity* destroyer);
    void Forget();
    EntityView* View() const; // of the entity; null when there is none

    std::vector<Subscription> _subscriptions;
    LevelView* _levelView = nullptr;
    ZBCamera* _camera = nullptr;
    const LevelEntity* _entity = nullptr; // while it is in the level
    float _time = 0;                      // in seconds, since the blow
    bool _isShown = false;
};

} // namespace warren
