/*
 * Builds a level from a seed in the constructor, by applying builder operations to _level, which
 * works on _definition; Make then stores that definition in a new Level. Grounds come first, then
 * single objects with their options, then links between them, since each step depends on what is
 * already there. _chance and _level use the same _random, so the order of draws decides which
 * level a seed gives, and a changed draw changes the levels of all seeds.
 */
#include "RandomLevel.h"

#include "builder/kinds/KindRule.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MovementOperations.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/operations/PropertyOperations.h"
#include "builder/operations/TileOperations.h"
#include "level/LocalBuilderItemManager.h"

#include <algorithm>

namespace warren {

namespace {

constexpr int Width = 8;
constexpr int Height = 6;

// Lists each name once, in the order in which it first appears, even if several groups offer it.
std::vector<std::string> NamesInToolbox() {
    std::vector<std::string> names;
    for (const auto& group : LocalBuilderItemManager::BuilderGroups()) {
        if (group->name == "lobby")
            continue;
        for (const std::string& name : group->GetBuilderItemNames()) {
            if (std::ranges::find(names, name) == names.end())
                names.push_back(name);
        }
    }
    return names;
}

bool IsDeadly(const std::string& name) {
    static constexpr ObstacleType Deadly[] = {
        ObstacleType::Saw,  ObstacleType::SawRotating, ObstacleType::Spikes, ObstacleType::Turret,
        ObstacleType::Goat, ObstacleType::Snowman,     ObstacleType::Bomb,
    };
    const auto kind = LocalBuilderItemManager::FindKind(name);
    // A name without a known kind counts as not deadly.
    return kind && std::ranges::any_of(Deadly, [&kind](ObstacleType type) { return kind->IsObstacleType(type); });
}

} // namespace

// _level is built from _definition and _random, so both must be declared before it in the class.
RandomLevel::RandomLevel(const EntityPool& templates, int32_t seed)
    : _random(seed), _definition(Coordinate(Width, Height)), _level{_definition, templates, _random},
      _names(NamesInToolbox()) {
    _definition.theme = _chance.Any(std::vector{Theme::Forest, Theme::Hell, Theme::Snow});
    if (_chance.Happens(2))
        std::erase_if(_names, IsDeadly); // leaves out deadly kinds, so that rounds last longer
    AddGrounds();
    for (const char* name : {"rabbit", "portal_ground"})
        Add(name);
    // Use only a few kinds per level, so that they meet: half of the time kinds that throw others back, otherwise
    // random kinds.
    std::vector<std::string> kinds = {"wall_stone", "wall_ice", "crate_wood", "crate_metal", "hole", "hole"};
    // Each of the six entries is replaced on its own, so the same kind can be drawn more than
    // once.
    if (_chance.Happens(2)) {
        for (std::string& kind : kinds)
            kind = _chance.Any(_names);
    }
    // This is the number of calls, not of objects, because Add can give up.
    for (int i = _chance.Between(6, 32); i-- > 0;)
        Add(_chance.Any(kinds));
    // Links are made once all objects exist, so that any of them can be a target. Link gets a
    // copy, which stays unchanged while its operations edit the level.
    for (const auto& found : _definition.TileObjects(false))
        Link(*found.object->Clone());
    // Must come after the links, as holes get their partners only there.
    EraseUnlinkedHolesOperation(LevelDefinition()).Apply(_level);
    // The first Add may have found no place, so a missing rabbit or portal gets another twenty
    // tries.
    for (const char* name : {"rabbit", "portal_ground"}) {
        if (!_definition.ObjectCountByName().Find(name))
            Add(name);
    }
}

// Each call returns a separate Level, so a caller can change one without affecting this object.
std::shared_ptr<Level> RandomLevel::Make() const {
    auto level = std::make_shared<Level>();
    level->theme = _definition.theme;
    level->StoreLevelDefinition(_definition);
    return level;
}

void RandomLevel::AddGrounds() {
    static const std::vector<std::string> Kinds = {"ground", "ground", "ground", "ground_breakable", "ground_ice"};
    // One value serves the whole level: with 3, about 16 of the 48 cells stay empty, with 20 only
    // two or three.
    const int gapsOneIn = _chance.Between(3, 20);
    for (int i = 0; i < Width * Height; ++i) {
        if (_chance.Happens(gapsOneIn))
            continue;
        const TileObjectPtr ground =
            LocalBuilderItemManager::GetTileObject(_chance.Happens(4) ? _chance.Any(Kinds) : "ground");
        // Goes row by row: with a width of 8, i = 19 is cell (3, 2).
        ground->startCoordinate = {i % Width, i / Width};
        PlaceOperation(*ground).Apply(_level);
        if (_chance.Happens(20))
            Move(*_definition.TileAtCoordinate(ground->startCoordinate)->objects.front());
    }
}

// Tries up to twenty random cells and returns without placing anything if the rules refuse them
// all. Each attempt starts with a new object, because the defaults and HoldOver depend on the
// level and cell and may have changed the last one.
void RandomLevel::Add(const std::string& name) {
    for (int attempt = 0; attempt < 20; ++attempt) {
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
        const Coordinate cell(_random.Next(Width), _random.Next(Height));
        KindRules::ApplyTileObjectDefaults(_level, *object);
        KindRules::HoldOver(_level, *object, cell, static_cast<Direction>(_chance.Between(1, 4)));
        if (!KindRules::IsValidPlacement(_level, *object, cell))
            continue;
        object->startCoordinate = cell;
        // The count grows with the level, and the random part makes a repeat unlikely if objects
        // have been removed meanwhile. With 51 objects and a draw of 7, the id is "o51.7".
        object->id =
            "o" + std::to_string(_definition.TileObjects(true).size()) + "." + std::to_string(_random.Next(999));
        PlaceOperation(*object).Apply(_level);
        // Options are set on the object found in the level, and skipped if the id isn't there.
        if (const TileObjectPtr placed = _definition.TileObjectWithId(object->id, false))
            TurnOptions(placed);
        return;
    }
}

// Goes through the options that KindRules offers for this object and decides each by chance.
// Options without a case keep their defaults.
void RandomLevel::TurnOptions(const TileObjectPtr& object) {
    const auto toggle = [&](StartFeature feature) {
        // The exclusive or flips only this feature's bit: a mask of 5 with feature 4 becomes 1,
        // and 1 becomes 5 again.
        if (_chance.Happens(2) && KindRules::MayToggle(_level, *object, feature))
            SetStartFeatureMaskOperation(*object, object->StartFeatureMask() ^ static_cast<uint32_t>(feature))
                .Apply(_level);
    };
    for (const TileObjectOption option : KindRules::Options(_level, *object)) {
        switch (option) {
        case TileObjectOption::Speed:
            SetSpeedOperation(*object, _chance.Between(1, 3)).Apply(_level);
            break;
        case TileObjectOption::RotationSpeed:
            if (_chance.Happens(2))
                SetRotationalMovementOperation(*object, RotationalMovement{{_chance.Between(1, 3)}, _chance.Happens(2)})
                    .Apply(_level);
            break;
        case TileObjectOption::PositionalMovement:
            if (_chance.Happens(2))
                Move(*object->Clone());
            break;
        case TileObjectOption::Toggle:
            toggle(StartFeature::OffState);
            break;
        case TileObjectOption::ToggleEngine:
            toggle(StartFeature::EngineOffState);
            break;
        case TileObjectOption::FreezeToggle:
            // Together with the chance inside toggle, at most one in eight such objects starts
            // frozen. Charming below works the same way.
            if (_chance.Happens(4))
                toggle(StartFeature::Frozen);
            break;
        case TileObjectOption::CharmToggle:
            if (_chance.Happens(4))
                toggle(StartFeature::Charmed);
            break;
        case TileObjectOption::Container:
            if (_chance.Happens(2))
                Fill(*object->Clone());
            break;
        default:
            break;
        }
    }
}

void RandomLevel::Move(const TileObject& object) {
    // The object moves along one axis only. A way of 0 would lead nowhere, so the object then
    // keeps what it has.
    const int way = _chance.Between(-3, 3);
    PositionalMovement movement(_chance.Happens(2) ? Coordinate(way, 0) : Coordinate(0, way));
    movement.speed = _chance.Between(1, 3);
    if (way != 0)
        MovementOperations::SetMovement(object, movement)->Apply(_level);
}

void RandomLevel::Link(const TileObject& object) {
    // Kinds without a link rule give null, which ends the loop before it starts.
    const KindRule* rule = KindRules::LinkRule(_level, object);
    for (int i = 0; rule && i < 10; ++i) {
        const TileObjectPtr other = _chance.Any(_definition.TileObjects(false)).object;
        // Compares ids because object is a copy, so its address would never match the one in the
        // level.
        if (!rule->CanLink(_level, object, *other) || other->id == object.id)
            continue;
        for (const auto& operation : rule->ToggleLink(_level, object, *other))
            operation->Apply(_level);
        // One link in three is followed by a further attempt, so some objects get several links.
        if (!_chance.Happens(3))
            return;
    }
}

void RandomLevel::Fill(const TileObject& container) {
    const std::vector<std::string> names = KindRules::Containables(_level, container);
    // A container that can hold nothing stays empty, and Any is not asked to choose from an empty
    // list.
    if (!names.empty())
        SetContainedObjectOperation(
            container,
            ContainedTileObject{.id = container.id + "-in", .name = _chance.Any(names), .startFeatureMask = {}})
            .Apply(_level);
}

} // namespace warren
