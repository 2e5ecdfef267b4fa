#include "backend/records/ReferenceData.h"
#include "server/Content.h"
#include "server/Encounters.h"
#include "server/Items.h"
#include "server/Published.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

#include <memory>
#include <utility>

namespace warren {

namespace {

template<class T> OrderedMap<T> ByName(OrderedMap<T> records) {
    for (auto& [key, record] : records)
        key = record.name;
    return records;
}

ZBPReferenceData GetReferenceData(Call& call) {
    ZBPReferenceData reference;
    reference.itemById = Items::Catalogue(call.data);
    reference.builderItemByName = ByName(Content::All<BuilderItem>(call.data, ContentKind::BuilderItem));
    reference.builderGroupByName = ByName(Content::All<BuilderGroup>(call.data, ContentKind::BuilderGroup));
    reference.encounterLevel = Encounters::MarketLevel(call.data);
    reference.otherEncounterLevels = Encounters::OtherMarketLevels(call.data);

    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    for (const auto& [packId, pack] : campaign->levelPackById) {
        for (const std::string& levelId : pack.levels) {
            Rows rows = call.data.Select("SELECT published ->> 'name' FROM levels WHERE id = ?", levelId);
            if (rows.Next())
                reference.levelIndexById[levelId] = {levelId, rows.Text(0)};
        }
    }
    reference.kingdomIndex = campaign->kingdom;
    reference.realmIndexById = campaign->realmById;
    reference.levelPackIndexById = campaign->levelPackById;
    return reference;
}

template<class T> OrderedMap<T> DraftsByName(const Call& call, std::string_view kind) {
    OrderedMap<T> records;
    for (const Content::Draft& draft : Content::Drafts(call.data, kind)) {
        auto record = FromStored<T>(draft.json);
        records[record.name] = record;
    }
    return records;
}

// Returns the reference data with the drafts of all builder objects, for administrators who test them.
ZBPReferenceData GetBuilderItemsTest(Call& call) {
    ZBPReferenceData reference = GetReferenceData(call);
    reference.builderItemByName = DraftsByName<BuilderItem>(call, ContentKind::BuilderItem);
    reference.builderGroupByName = DraftsByName<BuilderGroup>(call, ContentKind::BuilderGroup);
    return reference;
}

} // namespace

void AddReferenceDataCalls(Router& router) {
    router.Add("GET /referenceData/v2", Access::Public, GetReferenceData, Keep::WhileUnchanged);
    router.Add("GET /referenceData/builderItemsTest", Access::Admin, GetBuilderItemsTest);
}

} // namespace warren
