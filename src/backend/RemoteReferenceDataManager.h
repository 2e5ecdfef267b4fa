#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/ReferenceData.h"

#include <vector>

namespace warren {

// Fetches what everybody has to know before the game begins, and hands it to those who keep it.
class RemoteReferenceDataManager : public RemoteObjectManagerAsync {
public:
    static constexpr auto ReferenceDataPath = "/referenceData/v2";
    static constexpr auto BuilderItemsTestPath = "/referenceData/builderItemsTest";

    std::optional<Level> encounterLevel; // without one there are no encounters
    std::vector<Level> otherEncounterLevels;
    std::string raribleUrlFormat; // "{0}" stands for the token of an item

    // The data is in its place before the completion runs.
    Task<RequestResult<ZBPReferenceData>> GetReferenceData(Component* requester,
                                                           GenericCompletion<ZBPReferenceData> completion = {});

    // As it was told last, or as it ships, for whoever has no connection. False when it isn't kept.
    bool UseStoredReferenceData();

    // For administrators: takes over what the builder offers, with what isn't published yet.
    Task<RequestResult<ZBPReferenceData>> GetBuilderItemsTest(Component* requester,
                                                              GenericCompletion<ZBPReferenceData> completion = {});

    // For administrators, after they have published something: this copy of the program ships with it from now on.
    Task<RequestResult<ZBPReferenceData>> BundleReferenceData();

protected:
    // Whoever overrides it calls it first.
    virtual void OnReferenceDataSuccessResponse(const ZBPReferenceData& data);

private:
    Task<RequestResult<ZBPReferenceData>> Fetch(std::string_view path, Component* requester);
};

} // namespace warren
