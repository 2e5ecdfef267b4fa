#pragma once

#include "entities/LevelEntity.h"

namespace warren {

// Points to an entity for as long as the life that it leads now: null once the entity has returned to its pool, also
// when it has begun another life since.
class LivingEntity {
public:
    LivingEntity() = default;
    LivingEntity(LevelEntity* entity) : _entity(entity), _life(entity ? entity->life : 0) {}

    LevelEntity* Get() const { return _entity && _entity->life == _life && _entity->tileObject ? _entity : nullptr; }

private:
    LevelEntity* _entity = nullptr;
    uint32_t _life = 0;
};

} // namespace warren
