#pragma once

#include "Chance.h"

#include "builder/EditedLevel.h"
#include "level/Level.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

// A random level that a player could build: objects are only placed where the builder allows it, and only
// have settings from their menus.
class RandomLevel {
public:
    RandomLevel(const EntityPool& templates, int32_t seed);

    std::shared_ptr<Level> Make() const;

private:
    void AddGrounds();
    void Add(const std::string& name);
    void TurnOptions(const TileObjectPtr& object);
    void Move(const TileObject& object);
    void Link(const TileObject& object);
    void Fill(const TileObject& container);

    Random _random;
    Chance _chance{_random};
    LevelDefinition _definition;
    EditedLevel _level;
    std::vector<std::string> _names;
};

} // namespace warren
