/*
 * Turns changes of the player's records into PUT requests, and fetches profiles with a GET
 * request. Where a call names members, their values are taken from the current record when the
 * request is built, so the record must be changed before the call. The overloads with values by
 * key don't read the record at all. The result reaches the caller through the returned task, and
 * the completion is handed on to the shared request code. The session is the exception: its update
 * fills and empties the caller's object.
 */
#include "backend/accounts/UserRecordManagers.h"

#include "backend/records/Login.h"
#include "backend/records/UserData.h"
#include "backend/records/UserDevice.h"
#include "core/Logger.h"
#include "engine/Record.h"

#include <utility>

namespace warren {

Task<RequestResult<GetProfileResponse>>
RemoteUserDataManager::GetProfile(std::string_view userId, Component* requester,
                                  GenericCompletion<GetProfileResponse> completion) {
    // The id is escaped because it becomes part of the path.
    return SendRequestAsync<GetProfileResponse>(GETRequest("/userData/v2/profile/" + Url::Escape(userId)), requester,
                                                std::move(completion));
}

Task<RequestResult<bool>> RemoteUserDataManager::UpdateUserData(const std::vector<std::string_view>& properties,
                                                                Component* requester,
                                                                GenericCompletion<bool> completion) {
    return SendRequestAsync<bool>(PUTRequest("/userData"), ToJson(UserData::Current(), properties), requester,
                                  std::move(completion));
}

Task<RequestResult<bool>> RemoteUserDataManager::UpdateUserData(const OrderedMap<JsonText>& valueByKey,
                                                                Component* requester,
                                                                GenericCompletion<bool> completion) {
    // Sends to the same address as the overload above, but the values needn't be in
    // `UserData::Current()`.
    return SendRequestAsync<bool>(PUTRequest("/userData"), ToJson(valueByKey), requester, std::move(completion));
}

Task<RequestResult<bool>> RemoteUserAppDataManager::UpdateUserAppData(const std::vector<std::string_view>& properties,
                                                                      Component* requester,
                                                                      GenericCompletion<bool> completion) {
    return SendRequestAsync<bool>(PUTRequest("/userAppData"), ToJson(ZBPUserAppData::Current(), properties), requester,
                                  std::move(completion));
}

Task<RequestResult<bool>> RemoteUserAppDataManager::UpdateUserAppData(const OrderedMap<JsonText>& valueByKey,
                                                                      Component* requester,
                                                                      GenericCompletion<bool> completion) {
    return SendRequestAsync<bool>(PUTRequest("/userAppData"), ToJson(valueByKey), requester, std::move(completion));
}

Task<RequestResult<bool>> RemoteUserDeviceManager::UpdateUserDevice(const std::vector<std::string_view>& properties,
                                                                    Component* requester,
                                                                    GenericCompletion<bool> completion) {
    return SendRequestAsync<bool>(PUTRequest("/userDevices"), ToJson(UserDevice::Current(), properties), requester,
                                  std::move(completion));
}

Task<RequestResult<bool>> RemoteUserAppSessionManager::UpdateUserAppSession(UserAppSession& session) {
    // Replaces the entries of the session, so that they are the logger's at the time of this call.
    session.logEntries = Logger::GetPopulatedLogEntries();
    // Must come before the clearing below: the text is the only copy of the events that is sent.
    // Only the members that the record type lists as remotely updatable are included.
    const std::string changes = ToJson(session, RecordOf<UserAppSession>().RemoteUpdatableProperties());
    // Cleared before the request starts, so events that are added while it runs stay in the
    // session for the next update.
    session.events.clear();
    session.logEntries.clear();
    return SendRequestAsync<bool>(PUTRequest("/userAppSessions/" + Url::Escape(session.id)), changes, nullptr);
}

} // namespace warren
