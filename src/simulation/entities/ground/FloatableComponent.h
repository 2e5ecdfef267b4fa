#pragma once

#include "level/Theme.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/collision/IContactListener.h"

#include <string>
#include <vector>

namespace warren {

// Floats, and is ground from the moment it comes to rest off ground. It dips under whoever lands on it.
class FloatableComponent : public EntityComponent, public IContactListener {
public:
    std::vector<Theme> activeThemes; // elsewhere it sinks like anything else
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

    // Rises when the last one has left.
    bool WantsContact(CollisionPhase phase, ColliderComponent&) override { return phase == CollisionPhase::Exit; }
    void OnContact(CollisionPhase phase, LevelEntity& other) override;
    // Who was destroyed here has no more contacts that could end.
    void LiftIfDeserted();

private:
    void AttemptDepress(const LevelEntity& other);
    void Lift();

    bool _isDepressed = false;
};

} // namespace warren
