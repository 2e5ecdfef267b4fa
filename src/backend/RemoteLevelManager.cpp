/*
 * Turns each call about a level into a request, and leaves sending, parsing and the completion to
 * SendRequestAsync(). Reading uses GET, while the updates send a PUT to the level's path with a
 * body limited to chosen members. The methods aren't coroutines themselves: path and body are
 * built before they return, so a caller may change the level afterwards.
 */
#include "backend/RemoteLevelManager.h"

namespace warren {

Task<RequestResult<Level>> RemoteLevelManager::GetLevel(std::string_view levelId, Component* requester,
                                                        GenericCompletion<Level> completion) {
    return SendRequestAsync<Level>(GETRequest(LevelPath(levelId)), requester, std::move(completion));
}

Task<RequestResult<Level>> RemoteLevelManager::BuildLevel(std::string_view levelId, Component* requester,
                                                          GenericCompletion<Level> completion) {
    // Escapes the id itself, because LevelPath() builds only the plain "/levels/" address.
    return SendRequestAsync<Level>(GETRequest("/levels/build/" + Url::Escape(levelId)), requester,
                                   std::move(completion));
}

Task<RequestResult<UpdateLevelResponse>>
RemoteLevelManager::UpdateLevel(const Level& level, const std::vector<std::string_view>& propertyNames,
                                Component* requester, GenericCompletion<UpdateLevelResponse> completion) {
    return SendRequestAsync<UpdateLevelResponse>(PUTRequest(LevelPath(level.id)), ModifyLevelBody(level, propertyNames),
                                                 requester, std::move(completion));
}

Task<RequestResult<UpdateLevelResponse>>
RemoteLevelManager::UpdateLevelName(const Level& level, Component* requester,
                                    GenericCompletion<UpdateLevelResponse> completion, const ContentHashes& replaced) {
    // The hashes travel with the request, not in the body, which contains nothing but the name.
    return SendRequestAsync<UpdateLevelResponse>(InPlaceOf(replaced, PUTRequest(LevelPath(level.id))),
                                                 ModifyLevelBody(level, {"name"}), requester, std::move(completion));
}

Task<RequestResult<UpdateLevelResponse>>
RemoteLevelManager::UpdateLevelContent(const Level& level, Component* requester,
                                       GenericCompletion<UpdateLevelResponse> completion,
                                       const ContentHashes& replaced) {
    return SendRequestAsync<UpdateLevelResponse>(InPlaceOf(replaced, PUTRequest(LevelPath(level.id))),
                                                 ModifyLevelBody(level, LevelContentPropertyNames()), requester,
                                                 std::move(completion));
}

const std::vector<std::string_view>& RemoteLevelManager::LevelContentPropertyNames() {
    // Built at the first call and kept until the program ends, so the returned reference stays
    // valid. The entries select members in ToJson(), so they must match the member names that
    // Level uses there.
    static const std::vector<std::string_view> Names = {"validation", "jsonDefinition", "tags",
                                                        "theme",      "definitionHash", "gridSize"};
    return Names;
}

std::string RemoteLevelManager::ModifyLevelBody(const Level& level,
                                                const std::vector<std::string_view>& propertyNames) {
    // The inner call writes just the named members of the level. The outer one writes the request
    // record that wraps this text.
    return ToJson(ModifyLevelRequest{{ToJson(level, propertyNames)}});
}

} // namespace warren
