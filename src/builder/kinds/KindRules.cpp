/*
 * Answers the builder's questions about an object by asking the rules of the components in its
 * template. `RulesOf` collects these rules in table order, and the functions combine them in three
 * ways: placement and toggling need the consent of all rules, turning and links go to the first
 * rule that handles them, and defaults, options and excluded names are gathered from each. An
 * object of unknown kind has no rules, so it gets no options and can't turn, but no rule forbids
 * anything either.
 */
#include "builder/EntityPlacer.h"
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/destruction/BombFreezableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/EnemyFreezableComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/HoleComponent.h"
#include "simulation/entities/ground/PortalWallComponent.h"
#include "simulation/entities/ground/RiverComponent.h"
#include "simulation/entities/ground/SkeletonComponent.h"
#include "simulation/entities/items/ContainerComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/EngineComponent.h"
#include "simulation/entities/machines/PistonComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "simulation/entities/machines/SpikesToggleComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"

#include <algorithm>

namespace warren::KindRules {

namespace {

template<class T> bool Has(const SceneObject& entity) {
    return entity.GetComponent<T>() != nullptr;
}

struct ComponentWithRule {
    bool (*isPartOf)(const SceneObject& entity);
    const KindRule& rule;
};

// Returns the rules for all components of the object. If several rules can turn the object, the first one decides.
std::vector<const KindRule*> RulesOf(const EditedLevel& level, const TileObject& object) {
    // The order matters: if both an engine's rule and that of a rotational movement can turn an
    // object, the engine's decides, because it comes first. Defaults are applied in the same
    // order, so a later rule can overwrite an earlier one. The table is built once, on the first
    // call.
    static const ComponentWithRule All[] = {
        {Has<LevelEntity>, ComponentRules::Entity()},
        {Has<EnemyComponent>, ComponentRules::Enemy()},
        {Has<SkeletonComponent>, ComponentRules::Skeleton()},
        {Has<EngineComponent>, ComponentRules::Engine()},
        {Has<RiverComponent>, ComponentRules::River()},
        {Has<PistonComponent>, ComponentRules::Piston()},
        {Has<RotatingSawComponent>, ComponentRules::RotatingSaw()},
        {Has<RotationalMovementComponent>, ComponentRules::RotationalMovement()},
        {Has<PositionalMovementComponent>, ComponentRules::PositionalMovement()},
        {Has<ToggleComponent>, ComponentRules::Toggle()},
        {Has<SpikesToggleComponent>, ComponentRules::SpikesToggle()},
        {Has<ToggleEngineComponent>, ComponentRules::ToggleEngine()},
        {Has<EnemyFreezableComponent>, ComponentRules::Freezable()},
        {Has<BombFreezableComponent>, ComponentRules::Freezable()},
        {Has<EnemyCharmableComponent>, ComponentRules::Charmable()},
        {Has<GroundComponent>, ComponentRules::Ground()},
        {Has<GroundLinkableComponent>, ComponentRules::GroundLinkable()},
        {Has<HoleComponent>, ComponentRules::Hole()},
        {Has<PortalComponent>, ComponentRules::Portal()},
        {Has<PortalWallComponent>, ComponentRules::PortalWall()},
        {Has<SwitchComponent>, ComponentRules::Switch()},
        {Has<ContainerComponent>, ComponentRules::Container()},
        {Has<ExplosionComponent>, ComponentRules::Explosion()},
        {Has<CharacterComponent>, ComponentRules::Character()},
    };
    std::vector<const KindRule*> rules;
    const SceneObject* entity = level.templates.GetDefaultEntity(object.name);
    for (const ComponentWithRule& component : All) {
        // Points at the shared rule itself, so the list holds no copies.
        if (entity && component.isPartOf(*entity))
            rules.push_back(&component.rule);
    }
    return rules;
}

const KindRule* First(const std::vector<const KindRule*>& rules, bool (KindRule::*test)() const) {
    const auto found = std::ranges::find_if(rules, [test](const KindRule* rule) { return (rule->*test)(); });
    return found == rules.end() ? nullptr : *found;
}

void Remove(std::vector<std::string>& names, const std::vector<std::string>& removed) {
    // Keeps the order of the remaining names, which is the display order. Removing a name that
    // isn't in the list has no effect.
    std::erase_if(names,
                  [&removed](const std::string& name) { return std::ranges::find(removed, name) != removed.end(); });
}

} // namespace

void ApplyTileObjectDefaults(const EditedLevel& level, TileObject& object) {
    for (const KindRule* rule : RulesOf(level, object))
        rule->ApplyTileObjectDefaults(object);
}

void HoldOver(const EditedLevel& level, TileObject& object, Coordinate cell, Direction start) {
    const KindRule* rule = First(RulesOf(level, object), &KindRule::Turns);
    if (!rule)
        return;
    const auto turnTo = [&object](Direction direction) {
        if (direction != object.StartDirection())
            object.SetStartDirection(direction);
    };
    // Goes back to the wanted direction first, so that a turn made for an earlier cell doesn't
    // stick and `DirectionOn` begins from `start`.
    turnTo(start);
    // On its own cell the object keeps `start`, without looking for a free side.
    if (cell != object.startCoordinate)
        turnTo(rule->DirectionOn(level, object, cell));
}

bool IsValidPlacement(const EditedLevel& level, const TileObject& object, Coordinate cell) {
    // The grid is tested first, because the rules expect a cell within it. Without rules, `all_of`
    // is true.
    return level.definition.IsCoordinateWithinGrid(cell) && !EntityPlacer::BlocksGate(level, object, cell) &&
           std::ranges::all_of(RulesOf(level, object),
                               [&](const KindRule* rule) { return rule->IsValidPlacement(level, object, cell); });
}

std::vector<TileObjectOption> Options(const EditedLevel& level, const TileObject& object) {
    std::vector<TileObjectOption> options;
    const std::vector<const KindRule*> rules = RulesOf(level, object);
    for (const KindRule* rule : rules)
        rule->AddOptions(level, object, options);
    if (First(rules, &KindRule::Turns))
        options.push_back(TileObjectOption::Rotate);
    // Sorts by the values of the enum, so these must follow the display order; a rule's place in
    // the table has no effect on it.
    std::ranges::sort(options);
    return options;
}

bool Turns(const EditedLevel& level, const TileObject& object) {
    return First(RulesOf(level, object), &KindRule::Turns) != nullptr;
}

std::optional<Direction> NextPossibleRotationDirection(const EditedLevel& level, const TileObject& object) {
    const KindRule* rule = First(RulesOf(level, object), &KindRule::Turns);
    // Empty both when no rule turns the object and when its rule finds no possible direction.
    return rule ? rule->NextPossibleRotationDirection(level, object) : std::nullopt;
}

bool MayToggle(const EditedLevel& level, const TileObject& object, StartFeature feature) {
    // A single rule that refuses is enough; without rules, the answer is true.
    return std::ranges::all_of(RulesOf(level, object),
                               [&](const KindRule* rule) { return rule->MayToggle(level, object, feature); });
}

std::vector<std::string> Containables(const EditedLevel& level, const TileObject& container) {
    const auto namesOf = [](const LocalBuilderItemManager::Group& group) {
        // A group that doesn't exist counts as empty, so there is nothing to offer or remove.
        return group ? group->GetBuilderItemNames() : std::vector<std::string>();
    };
    // Starts from all containables and then only takes names away, so the order of the steps below
    // doesn't matter. From bomb, goat and snowman, an exploding container keeps goat and snowman,
    // and a character keeps only bomb.
    std::vector<std::string> names = namesOf(LocalBuilderItemManager::GetBuilderGroup("containables"));
    for (const KindRule* rule : RulesOf(level, container))
        Remove(names, rule->ContainableEntityNamesToRemove());
    if (const auto* component = level.templates.GetDefaultEntityComponent<ContainerComponent>(container.name))
        Remove(names, component->excludedContainableEntityNames);
    // The container's own name is removed separately, because a kind without a family has no group
    // that would remove it.
    Remove(names, {container.name});
    Remove(names, namesOf(LocalBuilderItemManager::GetFamilyBuilderGroup(container.name)));
    // Kinds from this group can be contained only in kingdom levels.
    if (!level.isKingdomLevel)
        Remove(names, namesOf(LocalBuilderItemManager::GetBuilderGroup("kingdom_level")));
    return names;
}

const KindRule* LinkRule(const EditedLevel& level, const TileObject& object) {
    return First(RulesOf(level, object), &KindRule::Links);
}

bool MissesLink(const EditedLevel& level, const TileObject& object) {
    // An object whose links are optional misses nothing, even if it has none.
    return First(RulesOf(level, object), &KindRule::NeedsLink) && !level.definition.HasLinkedObjects(object);
}

} // namespace warren::KindRules
