/*
 * Offers the backend calls for one level at a time, on top of the request handling of its base
 * class. Each call returns a task and also accepts a completion, so callers can await the result
 * or be called back. The three updates differ in which members they send, and all address the
 * level by its own id.
 */
#pragma once

#include "backend/ContentHash.h"
#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/LevelEditing.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Fetches single levels, and saves the changes of their authors.
class RemoteLevelManager : public RemoteObjectManagerAsync {
public:
    // Escapes the id, so callers must pass it unescaped. The id "abc" gives "/levels/abc".
    static std::string LevelPath(std::string_view levelId) { return "/levels/" + Url::Escape(levelId); }

    Task<RequestResult<Level>> GetLevel(std::string_view levelId, Component* requester,
                                        GenericCompletion<Level> completion = {});
    // Fetches the level for editing. Only its author may do so.
    Task<RequestResult<Level>> BuildLevel(std::string_view levelId, Component* requester,
                                          GenericCompletion<Level> completion = {});

    // Sends only the named members.
    Task<RequestResult<UpdateLevelResponse>> UpdateLevel(const Level& level,
                                                         const std::vector<std::string_view>& propertyNames,
                                                         Component* requester,
                                                         GenericCompletion<UpdateLevelResponse> completion = {});
    // Sends the name alone. `replaced` is attached to the request, and is empty unless the caller
    // passes hashes.
    Task<RequestResult<UpdateLevelResponse>> UpdateLevelName(const Level& level, Component* requester,
                                                             GenericCompletion<UpdateLevelResponse> completion = {},
                                                             const ContentHashes& replaced = {});
    // Sends the members in LevelContentPropertyNames(). The name isn't among them, so a renamed
    // level also needs UpdateLevelName().
    Task<RequestResult<UpdateLevelResponse>> UpdateLevelContent(const Level& level, Component* requester,
                                                                GenericCompletion<UpdateLevelResponse> completion = {},
                                                                const ContentHashes& replaced = {});

protected:
    static const std::vector<std::string_view>& LevelContentPropertyNames();
    static std::string ModifyLevelBody(const Level& level, const std::vector<std::string_view>& propertyNames);
};

} // namespace warren
