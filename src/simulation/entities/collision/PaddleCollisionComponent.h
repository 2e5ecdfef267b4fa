#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

class PaddlePushComponent;
class PistonComponent;

// The paddle of a piston crushes or pushes what is in its way. If it can do neither, it retracts.
class PaddleCollisionComponent final : public CollisionComponent {
public:
    void OnCreate() override;

    bool ShouldCrushIfPinned() const override;
    bool ShouldHandleCollisionEvent(const LevelEntity& other) const override;
    bool ShouldRecoilCollidingEntity(LevelEntity& other) const override;
    Direction DirectionForRecoil(const LevelEntity& other) const override;
    void CollisionEnter(LevelEntity& other) override;
    void CollisionStay(LevelEntity& other) override;

private:
    PistonComponent* Piston() const; // null if the paddle is detached
    bool Meets(const LevelEntity& other) const;
    bool ShouldRetractByEntity(const LevelEntity& other) const;
    void RetractIfNeededByEntity(LevelEntity& other);
    void RetractIfNeededByRecoilingEntity(LevelEntity& other);

    const PaddlePushComponent* _push = nullptr;
};

} // namespace warren
