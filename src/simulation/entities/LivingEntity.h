#pragma once

#include "simulation/entities/LevelEntity.h"

namespace warren {

// An entity for as long as it lives its present life, and none from then on.
class LivingEntity {
public:
    LivingEntity() = default;
    LivingEntity(LevelEntity* entity) : _entity(entity), _life(entity ? entity->life : 0) {}

    LevelEntity* Get() const { return _entity && _entity->life == _life && _entity->tileObject ? _entity : nullptr; }
    explicit operator bool() const { return Get(); }

private:
    LevelEntity* _entity = nullptr;
    uint32_t _life = 0;
};

} // namespace warren
