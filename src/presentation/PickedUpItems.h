#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/rig/Rig.h"
#include "presentation/ViewComponent.h"
#include "simulation/entities/LivingEntity.h"

#include <vector>

namespace warren {

class CharacterComponent;
class ItemComponent;
class LevelView;

// Who picks something up holds it above his head, where it shrinks away. A crown goes onto the head at once.
class PickedUpItems final : public Component, public LevelDrawable {
public:
    // Before the first level is built.
    void Watch(LevelView& levelView);

    size_t ShownCount() const { return _held.size(); }

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    struct Held {
        Rig item;
        const RigAnimation* animation;
        LivingEntity owner;
        Vector2 place; // where the owner was last seen
        Vector2 way;   // from there to where the item lay
        float time = 0;
    };

    void Show(const ItemComponent& item, const CharacterComponent& owner);

    LevelView* _levelView = nullptr;
    std::vector<Subscription> _subscriptions;
    std::vector<Held> _held;
};

} // namespace warren
