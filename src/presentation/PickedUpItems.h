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

// A character that picks up an item holds it above its head, where it shrinks away. Not shown for crowns, which are put
// on immediately.
class PickedUpItems final : public Component, public LevelDrawable {
public:
    // Call this before the first level is built.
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
        Vector2 place; // last position of the character that picked up the item
        Vector2 way;   // from `place` to where the item lay
        float time = 0;
    };

    void Show(const ItemComponent& item, const CharacterComponent& owner);

    LevelView* _levelView = nullptr;
    std::vector<Subscription> _subscriptions;
    std::vector<Held> _held;
};

} // namespace warren
