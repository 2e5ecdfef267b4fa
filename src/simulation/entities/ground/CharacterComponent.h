#pragma once

#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"

namespace warren {

// Part of the rabbit and of every enemy: keeps the status that is displayed, and uses potions automatically.
class CharacterComponent : public EntityComponent {
public:
    enum class Status { None, Frozen, Stunned };

    bool canPickUpItems = true;
    bool allowRotation = false; // if false, the character starts facing south
    Status status = Status::None;

    static const Record<CharacterComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.characterComponent, this); }
    void OnCreate() override;
    void OnPool() override { status = Status::None; }

    void SetStatus(Status newStatus) { status = newStatus; }

    // Whether the character has a land potion and is off the ground, or will be after its step.
    bool CanUseLandPotion() const;
    // Creates ground at the position, and puts the character on it.
    void UseLandPotionAtPosition(Vector2 position);

    bool CanBeCharmedByEntity(const LevelEntity& other) const;

private:
    void AttemptCharmPotion(LevelEntity& other);
};

} // namespace warren
