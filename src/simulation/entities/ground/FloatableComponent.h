#pragma once

#include "level/Theme.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/collision/IContactListener.h"

#include <string>
#include <vector>

namespace warren {

// Lets an object float where there is no ground. Once it has come to rest there, others can stand on it. The object
// sinks a little when an entity lands on it.
class FloatableComponent : public EntityComponent, public IContactListener {
public:
    std::vector<Theme> activeThemes; // themes in which it floats; in others it sinks or burns
    std::string floatStartSound;
    std::string depressSound;
    std::string liftSound;

    static const Record<FloatableComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.floatableComponent, this); }
    void OnCreate() override;
    void OnPool() override { _isDepressed = false; }

    bool IsActiveTheme() const;
    bool ShouldBecomeGround() const;
    bool WillBeGround() const;
    void BecomeGround();

    bool IsDepressed() const { return _isDepressed; }
    void Depress();

    // Listens only for entities that stop touching the object. The object rises when no entity is left on it.
    bool WantsContact(CollisionPhase phase, ColliderComponent&) override { return phase == CollisionPhase::Exit; }
    void OnContact(CollisionPhase phase, LevelEntity& other) override;
    // Lets the object rise if no entity stands on it any more. Call this after such an entity was destroyed, because
    // its contact doesn't end then.
    void LiftIfEmpty();

private:
    void AttemptDepress(const LevelEntity& other);
    void Lift();

    bool _isDepressed = false;
};

} // namespace warren
