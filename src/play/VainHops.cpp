/*
 * Notices when the player goes round in circles. Whenever a hop of his without a sequel is about
 * to complete, the situation after it is reduced to a hash and looked up among those seen since
 * the last set-up. A new one sets the count back to 0, a known one raises it.
 */
#include "play/VainHops.h"

#include "play/GameplayManager.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"

#include <functional>
#include <string>

namespace warren {

namespace {

size_t HashOf(const std::string& text) {
    return std::hash<std::string>()(text);
}

// What flies or burns comes and goes by itself.
bool CanBeChanged(const LevelEntity& entity) {
    return entity.groundedComponent || entity.groundComponent;
}

// A place is the ground there, so that nothing has changed by riding on a ferry.
std::string StateOf(const LevelEntity& entity) {
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(&entity, false);
    const bool isOn = entity.switchComponent && entity.switchComponent->isOn;
    // The mark keeps on and off apart: "a" on ground "b" gives "a!b" when switched on, otherwise
    // "a@b".
    return entity.Id() + (isOn ? "!" : "@") + (ground ? ground->Id() : std::string());
}

// The same in whatever order. In mid-hop the player stands nowhere.
size_t SituationAfter(const MoveOperation& hop) {
    const LevelEntity* landing = hop.ProjectedLandingEntity();
    // The landing place starts the sum, since the loop skips the player himself. Overflow just
    // wraps around, as size_t is unsigned.
    size_t sum = HashOf(landing ? landing->Id() : std::string());
    for (const LevelEntity* entity : hop.entity->environment->AllEntities()) {
        if (entity != hop.entity && CanBeChanged(*entity))
            sum += HashOf(StateOf(*entity));
    }
    return sum;
}

} // namespace

void VainHops::Watch(GameplayManager& manager) {
    const LevelEnvironment& environment = manager.Environment();
    _begun = manager.onSetUpComplete.Add([this] { BeginAnew(); });
    // The environment is captured by reference, so it must outlive this subscription.
    _hopped = environment.movementSystem->onMoveOperationWillComplete.Add(
        [this, &environment](const LevelEntity& walker, const MoveOperation& operation) {
            if (&walker == environment.localPlayer && operation.FindSequel() == MoveOperation::Sequel::None)
                OnHop(operation);
        });
    BeginAnew();
}

bool VainHops::AreMany() const {
    constexpr int Many = 8;
    return _count >= Many;
}

void VainHops::BeginAnew() {
    // The starting place isn't entered, so the first return to it still counts as new.
    _known.clear();
    _count = 0;
}

void VainHops::OnHop(const MoveOperation& hop) {
    // The second part of the result tells whether the hash was new. Situations A, B, A, B give the
    // counts 0, 0, 1, 2.
    _count = _known.insert(SituationAfter(hop)).second ? 0 : _count + 1;
}

} // namespace warren
