#pragma once

#include "simulation/entities/EntityComponent.h"

#include <vector>

namespace warren {

// Links its entity to others: a switch to what it controls, a hole to its other end.
class LinkableComponent : public EntityComponent {
public:
    void TakeSlots(ComponentSlots& slots) override { Take(slots.linkableComponent, this); }
    void OnPool() override;

    void LinkEntity(LevelEntity& other);
    void UnlinkEntity(const LevelEntity& other);

    // Removes the links in both directions.
    void UnlinkAll();

    // In the order in which they were linked. Copy the list before links change.
    virtual const std::vector<LevelEntity*>& LinkedEntities() const { return _linkedEntities; }

    virtual bool IsLinked(const LevelEntity& other) const;
    bool HasLinkedEntity() const { return !LinkedEntities().empty(); }

    // The first linked entity, or null.
    LevelEntity* NextLinkedEntity() const;

private:
    std::vector<LevelEntity*> _linkedEntities;
};

// Links each piece of ground to the other pieces of its group that are in the level.
class GroundLinkableComponent final : public LinkableComponent {
public:
    // The returned list only stays valid until the next call for the same ground.
    const std::vector<LevelEntity*>& LinkedEntities() const override;
    bool IsLinked(const LevelEntity& other) const override;

private:
    mutable std::vector<LevelEntity*> _groupMembers;
};

namespace LinkableComponentExtensions {

bool IsLinkedTo(const LevelEntity* entity, const LevelEntity* other);
bool HasLinkedEntity(const LevelEntity* entity);

} // namespace LinkableComponentExtensions

} // namespace warren
