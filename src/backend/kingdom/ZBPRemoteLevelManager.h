#pragma once

#include "backend/RemoteLevelManager.h"
#include "backend/records/Kingdom.h"
#include "backend/records/PlayLevel.h"
#include "engine/Event.h"
#include "engine/OrderedMap.h"

namespace warren {

// Levels as they are played, built and shared. The object that holds this client also holds that of the level packs.
class ZBPRemoteLevelManager final : public RemoteLevelManager {
public:
    // With the player's new count, which the current record has by then.
    Event<int32_t> onPublishedLevelsCountChanged;
    // For whoever has learned of it in another way than by publishing.
    void SetPublishedLevelsCount(int32_t count) const;

    // Also brings KingdomContext to the level's realm and pack.
    Task<RequestResult<PlayLevelResponse>> PlayKingdomLevel(std::string levelId, Component* requester,
                                                            GenericCompletion<PlayLevelResponse> completion = {});
    // The level where the player was last, otherwise the first.
    Task<RequestResult<PlayLevelResponse>> ResumeKingdomPlay(Component* requester,
                                                             GenericCompletion<PlayLevelResponse> completion = {});

    // Without a filter the backend chooses; the answer says what it went by.
    Task<RequestResult<CommunityPlayLevelResponse>>
    PlayCommunityLevel(std::string_view filter, Component* requester,
                       GenericCompletion<CommunityPlayLevelResponse> completion = {});
    Task<RequestResult<PlayLevelResponse>> PlaySharedLevel(std::string_view sharingToken, Component* requester,
                                                           GenericCompletion<PlayLevelResponse> completion = {});
    Task<RequestResult<GetRecentlyPlayedResponse>>
    GetRecentlyPlayed(Component* requester, GenericCompletion<GetRecentlyPlayedResponse> completion = {});

    // A new record: the given one, with the id and the names that the backend chose.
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

    // For administrators: a level whose hash is that of an older version. A 404 says that none is left.
    Task<RequestResult<Level>> GetLevelToMigrate(Component* requester, GenericCompletion<Level> completion = {});

private:
    Task<RequestResult<PlayLevelResponse>> FetchKingdomLevel(std::string packId, std::string levelId,
                                                             Component* requester);
    Task<RequestResult<UpdateLevelResponse>> ChangePublished(WebRequest request, std::string body, Component* requester,
                                                             GenericCompletion<UpdateLevelResponse> completion);
};

} // namespace warren
