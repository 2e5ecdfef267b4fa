#pragma once

#include "simulation/entities/LevelEntity.h"

namespace warren {

// A pointer to an entity that becomes null when the entity returns to its pool, and
// stays null when the entity is reused.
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
