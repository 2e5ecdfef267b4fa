#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/ReferenceData.h"

#include <vector>

namespace warren {

// Fetches the data that the game needs before it starts (objects, items, market levels), and passes it to the classes
// that use it.
class RemoteReferenceDataManager : public RemoteObjectManagerAsync {
public:
    static constexpr auto ReferenceDataPath = "/referenceData/v2";
    static constexpr auto BuilderItemsTestPath = "/referenceData/builderItemsTest";

    std::optional<Level> encounterLevel; // if empty, there are no encounters
    std::vector<Level> otherEncounterLevels;
    std::string raribleUrlFormat; // "{0}" is replaced by the item's token

    // The game already uses the new data when the completion runs.
    Task<RequestResult<ZBPReferenceData>> GetReferenceData(Component* requester,
                                                           GenericCompletion<ZBPReferenceData> completion = {});

    // Uses the cached data, or the data that ships with the program, if there is no connection. Returns false if there
    // is neither.
    bool UseStoredReferenceData();

    // Loads the builder's objects, including those that aren't published yet. Only for administrators.
    Task<RequestResult<ZBPReferenceData>> GetBuilderItemsTest(Component* requester,
                                                              GenericCompletion<ZBPReferenceData> completion = {});

    // Saves the published data among the program's own files, so that it ships with the next version. Only for
    // administrators.
    Task<RequestResult<ZBPReferenceData>> BundleReferenceData();

protected:
    // An override must call this implementation first.
    virtual void OnReferenceDataSuccessResponse(const ZBPReferenceData& data);

private:
    Task<RequestResult<ZBPReferenceData>> Fetch(std::string_view path, Component* requester);
};

} // namespace warren
