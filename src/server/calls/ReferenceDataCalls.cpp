#include "backend/records/ReferenceData.h"
#include "server/Campaign.h"
#include "server/Content.h"
#include "server/Encounters.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

#include <utility>

namespace warren {

namespace {

ZBPReferenceData GetReferenceData(Call& call) {
    ZBPReferenceData reference;
    reference.itemById = Content::All<Item>(call.data, ContentKind::Item);
    reference.builderItemByName = Content::All<BuilderItem>(call.data, ContentKind::BuilderItem);
    reference.builderGroupByName = Content::All<BuilderGroup>(call.data, ContentKind::BuilderGroup);
    reference.encounterLevel = Encounters::MarketLevel(call.data);

    Campaign campaign(call.data);
    for (const auto& [packId, pack] : campaign.levelPackById) {
        for (const std::string& levelId : pack.levels) {
            Rows rows = call.data.Select("SELECT published ->> 'name' FROM levels WHERE id = ?", levelId);
            if (rows.Next())
                reference.levelIndexById[levelId] = {levelId, rows.Text(0)};
        }
    }
    reference.kingdomIndex = std::move(campaign.kingdom);
    reference.realmIndexById = std::move(campaign.realmById);
    reference.levelPackIndexById = std::move(campaign.levelPackById);
    return reference;
}

} // namespace

void AddReferenceDataCalls(Router& router) {
    router.Add("GET /referenceData/v2", Access::Public, GetReferenceData, Keep::WhileUnchanged);
}

} // namespace warren
