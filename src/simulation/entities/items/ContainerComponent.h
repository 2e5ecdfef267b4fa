#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Holds another object, which comes to life when the container is destroyed.
class ContainerComponent final : public EntityComponent {
public:
    // The contents are seen inside before they are released.
    bool preDisplayContainedObject = false;

    // What nobody may put into such a container.
    std::vector<std::string> excludedContainableEntityNames;

    static const Record<ContainerComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.containerComponent, this); }
    void OnCreate() override;

    bool HasContainedObject() const;

    // What one sees inside: the name of an entity, "silver" for gold that was found before. Empty when there is nothing
    // to see. Who builds the level sees all.
    std::string_view SeenContents() const;

private:
    void SpawnContainedEntity();
};

} // namespace warren
