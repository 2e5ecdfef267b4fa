#pragma once

#include "core/TypedEvents.h"
#include "engine/Component.h"

namespace warren {

// Ends an object when its particle effect has come to its end.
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
