#pragma once

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/IContactListener.h"

#include <string>
#include <vector>

namespace warren {

// What happens when an entity touches others: which effects it passes on, whether they bounce off it, and in which
// direction. Subclasses change this for special kinds of entities.
class CollisionComponent : public EntityComponent, public IContactListener {
public:
    bool isSolid = true;

    // Whether the entity crushes others by pinning them against something.
    bool isCrushEnabled = false;

    bool ignoreCollisionParticle = false; // if true, shows no particles when another entity bounces off
    bool ignoreMaterialCollisionParticle = false;
    bool ignoreMaterialCollisionSound = false;
    std::string recoilingOtherEntitySound;
    std::string recoiledByOtherEntitySound;

    LevelEntityEvent onCollisionEnter;
    LevelEntityEvent onWillBeReversedByEntity;

    static const Record<CollisionComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.collisionComponent, this); }
    void OnCreate() override;
    void OnPool() override;

    // The radius of a circular body, or a default for other shapes.
    float ColliderRadius() const;

    // The entities that touch this one. See FindEntitiesInContact() below.
    std::vector<LevelEntity*> EntitiesInContact() const;
    std::vector<LevelEntity*> EntitiesInContact(ObstacleType type) const;

    virtual bool ShouldCrushIfPinned() const { return isCrushEnabled; }

    // Whether contacts with the other entity have any effect. Both entities are asked.
    virtual bool ShouldHandleCollisionEvent(const LevelEntity& other) const;
    virtual bool ShouldHandleCollisionStay(const LevelEntity& other) const;

    virtual bool IsCompatibleForRecoil(const LevelEntity& other) const;
    // Whether the other entity, which has run into this one, must bounce back.
    virtual bool ShouldRecoilCollidingEntity(LevelEntity& other) const;
    // The direction in which the other entity bounces back.
    virtual Direction DirectionForRecoil(const LevelEntity& other) const;

    // Called when this entity makes the other one turn back.
    virtual void WillCauseMovementReversal(LevelEntity& other);
    virtual void DisplayCollisionParticles(const LevelEntity&) const {}

    // Whether a collision that makes this entity turn back should be seen and heard. False if the entity has no room to
    // move, and so turns back again and again.
    bool IsNewBump();

    bool WantsContact(CollisionPhase, ColliderComponent&) override { return true; }
    void OnContact(CollisionPhase phase, LevelEntity& other) final;

    virtual void CollisionEnter(LevelEntity& other);
    virtual void CollisionStay(LevelEntity& other);
    // Called when another entity has stopped touching this one. The other entity may no longer exist.
    virtual void CollisionExit();

protected:
    bool ShouldHandleCollisionCheck(const LevelEntity& other) const;

private:
    bool IsBetweenEndsOfMove(const LevelEntity& other) const;
    void LeaveContacts() const;

    static constexpr int LongAgo = -1000;

    bool _isCrushEnabledByDefault = false;
    int _lastBumpTick = LongAgo;
    bool _isNewBump = false;
};

namespace CollisionComponentExtensions {

bool IsSolid(const LevelEntity* entity);

// Whether entities that crush others face this one from opposite sides.
bool IsBetweenTwoCrushingEntities(const LevelEntity& entity);

// Replaces the contents of `found` with the entities that touch the collider. For a body, also finds the ground under
// the entity, and everything that stands on that ground or on the entity itself. Finds nothing if the entity is in no
// level.
void FindEntitiesInContact(const LevelEntity* entity, std::vector<LevelEntity*>& found);
void FindEntitiesInContact(const ColliderComponent* collider, std::vector<LevelEntity*>& found);

} // namespace CollisionComponentExtensions

} // namespace warren
