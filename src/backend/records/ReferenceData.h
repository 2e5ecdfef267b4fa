#pragma once

#include "backend/records/Item.h"
#include "backend/records/Kingdom.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/BuilderGroup.h"
#include "level/BuilderItem.h"
#include "level/Level.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

// The data that the game needs before it starts.
struct ReferenceData {
    OrderedMap<Item> itemById;
    OrderedMap<BuilderItem> builderItemByName;
    OrderedMap<BuilderGroup> builderGroupByName;
    std::optional<Level> encounterLevel;
    std::vector<Level> otherEncounterLevels; // further levels with a market, which take turns with `encounterLevel`
    std::string raribleUrlFormat;
};

struct ZBPReferenceData : ReferenceData {
    KingdomIndex kingdomIndex;
    OrderedMap<RealmIndex> realmIndexById;
    OrderedMap<LevelPackIndex> levelPackIndexById;
    OrderedMap<LevelNameIndex> levelIndexById;
};

template<> Record<ReferenceData> Describe();
template<> Record<ZBPReferenceData> Describe();

} // namespace warren
