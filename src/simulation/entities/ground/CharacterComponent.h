#pragma once

#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"

namespace warren {

// What the living share: a status to be seen, and the potions that they use by themselves.
class CharacterComponent : public EntityComponent {
public:
    enum class Status { None, Frozen, Stunned };

    bool canPickUpItems = true;
    bool allowRotation = false; // otherwise it starts facing south
    Status status = Status::None;

    static const Record<CharacterComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.characterComponent, this); }
    void OnCreate() override;
    void OnPool() override { status = Status::None; }

    void SetStatus(Status newStatus) { status = newStatus; }

    // It has one and is off land, or will be after its move.
    bool CanUseLandPotion() const;
    // Makes ground at the place and stands, or lands, on it.
    void UseLandPotionAtPosition(Vector2 position);

    bool CanBeCharmedByEntity(const LevelEntity& other) const;

private:
    void AttemptCharmPotion(LevelEntity& other);
};

} // namespace warren
