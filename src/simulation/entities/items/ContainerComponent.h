#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Holds another object, which is released when the container is destroyed.
class ContainerComponent final : public EntityComponent {
public:
    // Whether the contents are visible inside the container.
    bool preDisplayContainedObject = false;

    // Kinds of entities that can't be put into this container.
    std::vector<std::string> excludedContainableEntityNames;

    static const Record<ContainerComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.containerComponent, this); }
    void OnCreate() override;

    bool HasContainedObject() const;

    // What is visible inside: the name of an entity, or "silver" for gold that the player has already found. Empty if
    // nothing is visible. In the builder all contents are visible.
    std::string_view SeenContents() const;

private:
    void SpawnContainedEntity();
};

} // namespace warren
