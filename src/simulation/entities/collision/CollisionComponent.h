#pragma once

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/IContactListener.h"

#include <string>
#include <vector>

namespace warren {

// How an entity meets others: what it hands on to them, whether they bounce off it, and where to. Kinds with manners of
// their own derive from it.
class CollisionComponent : public EntityComponent, public IContactListener {
public:
    bool isSolid = true;

    // Crushes what it pins against something else.
    bool isCrushEnabled = false;

    bool ignoreCollisionParticle = false; // its own, when it turns another entity around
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

    // Of a round body; a usual one for any other.
    float ColliderRadius() const;

    // See FindEntitiesInContact.
    std::vector<LevelEntity*> EntitiesInContact() const;
    std::vector<LevelEntity*> EntitiesInContact(ObstacleType type) const;

    virtual bool ShouldCrushIfPinned() const { return isCrushEnabled; }

    // Whether contacts with the other mean anything. Both sides are asked.
    virtual bool ShouldHandleCollisionEvent(const LevelEntity& other) const;
    virtual bool ShouldHandleCollisionStay(const LevelEntity& other) const;

    virtual bool IsCompatibleForRecoil(const LevelEntity& other) const;
    // Whether the other, which ran into this entity, must bounce back.
    virtual bool ShouldRecoilCollidingEntity(LevelEntity& other) const;
    // Where the other bounces to.
    virtual Direction DirectionForRecoil(const LevelEntity& other) const;

    // This entity turns the other around.
    virtual void WillCauseMovementReversal(LevelEntity& other);
    virtual void DisplayCollisionParticles(const LevelEntity&) const {}

    // Asked when something turns this entity around: not where it has no room to move and is turned again and again.
    bool BumpsAnew();

    bool WantsContact(CollisionPhase, ColliderComponent&) override { return true; }
    void OnContact(CollisionPhase phase, LevelEntity& other) final;

    virtual void CollisionEnter(LevelEntity& other);
    virtual void CollisionStay(LevelEntity& other);
    // Something no longer touches this entity, and may be gone.
    virtual void CollisionExit();

protected:
    bool ShouldHandleCollisionCheck(const LevelEntity& other) const;

private:
    bool IsBetweenEndsOfMove(const LevelEntity& other) const;
    void LeaveContacts() const;

    static constexpr int LongAgo = -1000;

    bool _isCrushEnabledByDefault = false;
    int _lastBumpTick = LongAgo;
    bool _bumpsAnew = false;
};

namespace CollisionComponentExtensions {

bool IsSolid(const LevelEntity* entity);

// Whether those that crush what they pin face the entity from opposite sides.
bool IsBetweenTwoCrushingEntities(const LevelEntity& entity);

// Replaces what is in `found`: what touches the collider and, for a body, also those that share its ground or stand on
// it, which are never in contact. Nothing for an entity that is in no level.
void FindEntitiesInContact(const LevelEntity* entity, std::vector<LevelEntity*>& found);
void FindEntitiesInContact(const ColliderComponent* collider, std::vector<LevelEntity*>& found);

} // namespace CollisionComponentExtensions

} // namespace warren
