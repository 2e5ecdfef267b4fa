#pragma once

#include "engine/ComponentTypes.h"

namespace warren {

// Every component class that the templates in content/entities may name.
const ComponentTypes& EntityComponentTypes();

// Each function adds the components of one folder, and is defined in the ComponentTypes.cpp of that folder.
void AddMovementComponents(ComponentTypes& types);
void AddGroundComponents(ComponentTypes& types);
void AddCollisionComponents(ComponentTypes& types);
void AddDestructionComponents(ComponentTypes& types);
void AddEnemyComponents(ComponentTypes& types);
void AddMachineComponents(ComponentTypes& types);
void AddItemComponents(ComponentTypes& types);
void AddAnimationComponents(ComponentTypes& types);

} // namespace warren
