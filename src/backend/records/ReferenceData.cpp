/*
 * Describes the reference data in two layers. The record of ZBPReferenceData starts with that of
 * ReferenceData and adds the indexes of the kingdom, realms, level packs and levels, so a field
 * added to the base record is included in both.
 */
#include "backend/records/ReferenceData.h"

#include "engine/Record.h"

namespace warren {

template<> Record<ReferenceData> Describe() {
    return {
        {"itemById", &ReferenceData::itemById},
        {"builderItemByName", &ReferenceData::builderItemByName},
        {"builderGroupByName", &ReferenceData::builderGroupByName},
        {"encounterLevel", &ReferenceData::encounterLevel},
        {"otherEncounterLevels", &ReferenceData::otherEncounterLevels},
        {"raribleUrlFormat", &ReferenceData::raribleUrlFormat},
    };
}

template<> Record<ZBPReferenceData> Describe() {
    return {
        RecordOf<ReferenceData>(),
        {"kingdomIndex", &ZBPReferenceData::kingdomIndex},
        {"realmIndexById", &ZBPReferenceData::realmIndexById},
        {"levelPackIndexById", &ZBPReferenceData::levelPackIndexById},
        {"levelIndexById", &ZBPReferenceData::levelIndexById},
    };
}

} // namespace warren
