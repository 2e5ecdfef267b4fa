#pragma once

#include "backend/RemoteLevelManager.h"
#include "backend/records/Kingdom.h"
#include "backend/records/PlayLevel.h"
#include "engine/Event.h"
#include "engine/OrderedMap.h"

namespace warren {

// Fetches, creates and publishes levels. Its object must also have the component RemoteLevelPackManager.
class ZBPRemoteLevelManager final : public RemoteLevelManager {
public:
    // Raised with the player's new number of published levels. `ZBPUserAppData::Current()` already contains this
    // number.
    Event<int32_t> onPublishedLevelsCountChanged;
    // Stores the number of the player's published levels, and raises onPublishedLevelsCountChanged.
    void SetPublishedLevelsCount(int32_t count) const;

    // Opens the level, and makes its realm and pack the current ones in KingdomContext.
    Task<RequestResult<PlayLevelResponse>> PlayKingdomLevel(std::string levelId, Component* requester,
                                                            GenericCompletion<PlayLevelResponse> completion = {});
    // The level where the player was last, or the first one.
    Task<RequestResult<PlayLevelResponse>> ResumeKingdomPlay(Component* requester,
                                                             GenericCompletion<PlayLevelResponse> completion = {});

    // If the filter is empty, the backend chooses one, and returns it as `filterUsed`.
    Task<RequestResult<CommunityPlayLevelResponse>>
    PlayCommunityLevel(std::string_view filter, Component* requester,
                       GenericCompletion<CommunityPlayLevelResponse> completion = {});
    Task<RequestResult<PlayLevelResponse>> PlaySharedLevel(std::string_view sharingToken, Component* requester,
                                                           GenericCompletion<PlayLevelResponse> completion = {});
    Task<RequestResult<GetRecentlyPlayedResponse>>
    GetRecentlyPlayed(Component* requester, GenericCompletion<GetRecentlyPlayedResponse> completion = {});

    // Returns a copy of the given level, with the id and names that the backend has chosen.
    Task<RequestResult<Level>> CreateLevel(const Level& level, Component* requester,
                                           GenericCompletion<Level> completion = {});
    Task<RequestResult<Level>> ResumeBuildLevel(Component* requester, GenericCompletion<Level> completion = {});
    Task<RequestResult<bool>> DeleteLevel(std::string_view levelId, Component* requester,
                                          GenericCompletion<bool> completion = {});
    Task<RequestResult<UpdateLevelResponse>> PublishLevel(const Level& level, Component* requester,
                                                          GenericCompletion<UpdateLevelResponse> completion = {},
                                                          const ContentHashes& replaced = {});
    Task<RequestResult<UpdateLevelResponse>> UnpublishLevel(const Level& level, Component* requester,
                                                            GenericCompletion<UpdateLevelResponse> completion = {});

    Task<RequestResult<GetWorkshopPageContentResponse>>
    GetWorkshopPageContent(Component* requester, GenericCompletion<GetWorkshopPageContentResponse> completion = {});
    Task<RequestResult<OrderedMap<BuilderLevelIndex>>>
    GetPublishedBuilderLevelIndex(std::string_view ownerId, Component* requester,
                                  GenericCompletion<OrderedMap<BuilderLevelIndex>> completion = {});
    Task<RequestResult<LevelStats>> GetLevelStats(std::string_view levelId, Component* requester,
                                                  GenericCompletion<LevelStats> completion = {});

    // Returns a level whose hash was calculated by an older version. Fails with 404 if none is left. Only for
    // administrators.
    Task<RequestResult<Level>> GetLevelToMigrate(Component* requester, GenericCompletion<Level> completion = {});

private:
    Task<RequestResult<PlayLevelResponse>> FetchKingdomLevel(std::string packId, std::string levelId,
                                                             Component* requester);
    Task<RequestResult<UpdateLevelResponse>> ChangePublished(WebRequest request, std::string body, Component* requester,
                                                             GenericCompletion<UpdateLevelResponse> completion);
};

} // namespace warren
