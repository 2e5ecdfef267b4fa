/*
 * Releases the contents of a container just before it is destroyed, and tells what can be seen
 * inside it until then. On release, the contents are taken from the pool, placed, animated and
 * added to the level in this order, and their ContainableComponent, if they have one, gets a call
 * before and after they join the level. SeenContents reads the same contained object but changes
 * nothing: it only picks the name to show.
 */
#include "simulation/entities/items/ContainerComponent.h"

#include "engine/Record.h"
#include "level/GameState.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/items/ContainableComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

namespace {

// How much faster released entities play their spawn animation.
constexpr float SpawnTimeScale = 4;

// Where the contents appear. For a moving container, this is its position just before it was hit.
Vector2 ReleasePosition(const LevelEntity& container) {
    if (MovementComponentExtensions::IsMovementComponentEnabled(&container)) {
        const MoveOperation* operation = MovementComponentExtensions::CurrentMoveOperation(&container);
        if (operation && operation->positionEaser) {
            const Vector3 position = operation->positionEaser->FuturePosition(-1);
            return {position.x, position.y};
        }
    }
    return container.WorldCenter();
}

} // namespace

const Record<ContainerComponent>& ContainerComponent::Settings() {
    static const Record<ContainerComponent> Fields = {
        Component::Settings(),
        {"preDisplayContainedObject", &ContainerComponent::preDisplayContainedObject},
        {"excludedContainableEntityNames", &ContainerComponent::excludedContainableEntityNames},
    };
    return Fields;
}

void ContainerComponent::OnCreate() {
    // Runs before the destruction, while the container still has the position and the move that
    // place its contents.
    entity->destroyComponent->onWillDestroy.AddForever([this](LevelEntity*, LevelEntity&) { SpawnContainedEntity(); });
}

bool ContainerComponent::HasContainedObject() const {
    return entity->tileObject && entity->tileObject->GetContainedObject();
}

// An empty result means either no contents or hidden ones. The view owns no text, so copy it if
// you need it for longer.
std::string_view ContainerComponent::SeenContents() const {
    if (!HasContainedObject())
        return {};
    const ContainedTileObject& contents = *entity->tileObject->GetContainedObject();
    if (!entity->environment)
        return contents.name; // the player is dragging the container in the builder, so it is in no level
    const auto* containable =
        entity->environment->entityPool->GetDefaultEntityComponent<ContainableComponent>(contents.name);
    // Hidden contents show only in build mode. Gold that is hidden returns here, before the check
    // for found gold.
    if (containable && containable->hideInContainer && !entity->environment->isBuildMode)
        return {};
    if (contents.name == "gold" && entity->environment->gameState->HasFoundGoldId(contents.id))
        return "silver";
    return contents.name;
}

void ContainerComponent::SpawnContainedEntity() {
    const TileObjectPtr contents = entity->tileObject->ContainedObjectAsTileObject();
    if (!contents || contents->type == TileObjectType::None)
        return;
    LevelEntity* released = entity->environment->entityPool->UnpoolEntity(contents, entity->environment);
    if (!released)
        return;

    // Must come before WillReleaseFromContainer, which may move the contents to the tile that the
    // container was pushed from.
    released->positionTracker->UpdatePosition(ReleasePosition(*entity));
    if (released->containableComponent)
        released->containableComponent->WillReleaseFromContainer(*entity);
    if (SkeletonAnimationComponent* figure = released->skeletonAnimationComponent) {
        figure->spawnTimeScale = SpawnTimeScale;
        figure->PlaySpawnAnimationThenIdle();
        const auto spawn = EntityAnimationExtensions::CurrentTrackEntry(*released, AnimationTrack::Primary);
        // Contents that were visible in the container skip their spawn animation, by jumping to
        // its end.
        if (preDisplayContainedObject && spawn)
            spawn->SetTime(spawn->Duration());
    }
    entity->environment->AddLevelEntity(*released);
    // Comes last because it may destroy the released entity at once, if the container was crushed.
    if (released->containableComponent)
        released->containableComponent->DidReleaseFromContainer(*entity);
}

} // namespace warren
