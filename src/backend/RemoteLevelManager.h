#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/LevelEditing.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Single levels, and what their authors change of them.
class RemoteLevelManager : public RemoteObjectManagerAsync {
public:
    // Of all contents that the sender may replace. If the backend has another, saved elsewhere meanwhile, it refuses,
    // and says in `info` what its "definitionHash" is. Who names none replaces whatever is there.
    using ContentHashes = std::vector<int32_t>;

    static std::string LevelPath(std::string_view levelId) { return "/levels/" + Url::Escape(levelId); }

    Task<RequestResult<Level>> GetLevel(std::string_view levelId, Component* requester,
                                        GenericCompletion<Level> completion = {});
    // As its author edits it.
    Task<RequestResult<Level>> BuildLevel(std::string_view levelId, Component* requester,
                                          GenericCompletion<Level> completion = {});

    // Sends only the named members.
    Task<RequestResult<UpdateLevelResponse>> UpdateLevel(const Level& level,
                                                         const std::vector<std::string_view>& propertyNames,
                                                         Component* requester,
                                                         GenericCompletion<UpdateLevelResponse> completion = {});
    Task<RequestResult<UpdateLevelResponse>> UpdateLevelName(const Level& level, Component* requester,
                                                             GenericCompletion<UpdateLevelResponse> completion = {});
    Task<RequestResult<UpdateLevelResponse>> UpdateLevelContent(const Level& level, Component* requester,
                                                                GenericCompletion<UpdateLevelResponse> completion = {},
                                                                const ContentHashes& replaced = {});

protected:
    static WebRequest InPlaceOf(const ContentHashes& replaced, WebRequest request);
    static const std::vector<std::string_view>& ContentPropertyNames();
    static std::string ModifyLevelBody(const Level& level, const std::vector<std::string_view>& propertyNames);
};

} // namespace warren
