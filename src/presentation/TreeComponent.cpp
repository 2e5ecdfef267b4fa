/*
 * Picks a size for the tree when it is shown, and then moves its lean a little in each frame
 * towards the angle that WantedLean() returns.
 */
#include "presentation/TreeComponent.h"

#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "presentation/SeededRandomScope.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"

#include <algorithm>

namespace warren {

namespace {

constexpr float Reach = 1.1f;
constexpr float FarthestLean = 14;
constexpr float DegreesPerSecond = 70;

} // namespace

void TreeComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void TreeComponent::OnShow() {
    _lean = 0;
    // The seed comes from the entity's ID, so a tree gets the same size each time it is shown.
    const SeededRandomScope chances(StringHash(Entity().Id()));
    const float height = SharedRandom::Between(0.82f, 1.02f); // low enough not to hide what stands behind the tree
    _figure->size = {height * SharedRandom::Between(0.92f, 1.08f), height};
}

float TreeComponent::WantedLean() const {
    for (const LevelEntity* other : view->level->Environment().Movers()) {
        // The first burning rabbit within reach decides, not the nearest. One to the east gives
        // -14 degrees, so the tree leans west.
        if (other->GetSpecialType() == SpecialType::Rabbit && BurnableComponentExtensions::IsBurning(other) &&
            Entity().DistanceTo(*other) <= Reach)
            return other->WorldCenter().x > view->Center().x ? -FarthestLean : FarthestLean;
    }
    return 0;
}

void TreeComponent::Animate(float seconds) {
    const float step = DegreesPerSecond * seconds;
    // Limits the change per frame: at 70 degrees per second, a full lean of 14 degrees takes 0.2
    // seconds.
    _lean += std::clamp(WantedLean() - _lean, -step, step);
    Rig* rig = _figure->ActiveRig();
    const int index = rig ? rig->Data().FindBoneIndex("stand") : -1;
    if (index >= 0)
        rig->Turn(index, -_lean);
}

} // namespace warren
