#pragma once

#include "core/TypedEvents.h"
#include "engine/Component.h"

namespace warren {

// Destroys its object when the object's particle effect has ended.
class ParticleSystemAutoDestroy : public Component {
public:
    ParticleSystemEvent onDestroy;

    void OnStart() override;
    void Update() override;

protected:
    virtual void DoDestroy();

private:
    Ref<ParticleSystem> _particleSystem;
};

} // namespace warren
