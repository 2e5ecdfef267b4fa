#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/ReferenceData.h"

namespace warren {

// Fetches what everybody has to know before the game begins, and hands it to those who keep it.
class RemoteReferenceDataManager : public RemoteObjectManagerAsync {
public:
    static constexpr auto ReferenceDataPath = "/referenceData/v2";
    static constexpr auto BuilderItemsTestPath = "/referenceData/builderItemsTest";

    std::optional<Level> encounterLevel; // without one there are no encounters
    std::string raribleUrlFormat;        // "{0}" stands for the token of an item

    // The data is in its place before the completion runs.
    Task<RequestResult<ZBPReferenceData>> GetReferenceData(Component* requester,
                                                           GenericCompletion<ZBPReferenceData> completion = {});

    // For administrators: takes over what the builder offers, with what isn't published yet.
    Task<RequestResult<ZBPReferenceData>> GetBuilderItemsTest(Component* requester,
                                                              GenericCompletion<ZBPReferenceData> completion = {});

protected:
    // Whoever overrides it calls it first.
    virtual void OnReferenceDataSuccessResponse(const ZBPReferenceData& data);

private:
    Task<RequestResult<ZBPReferenceData>> Fetch(std::string_view path, Component* requester);
};

} // namespace warren
