#pragma once

#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "backend/records/UserDevice.h"
#include "engine/Json.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>

// Requests and responses for accounts.
namespace warren {

struct EmailPasswordRequest {
    std::string email;
    std::string password;
};

struct CreateAccountRequest : EmailPasswordRequest {
    std::string usernameDisplay;
    int32_t signUpAge = 0;
};

// Guests send only the device.
struct LoginRequest : EmailPasswordRequest {
    UserDevice device;
};

struct ChangePasswordRequest {
    std::string password;
    std::string newPassword;
};

struct DeleteAccountRequest {
    std::string password;
};

struct ZBPLoginResponse {
    User user;
    UserData userData;
    ZBPUserAppData userAppData;
    std::string updatedToken;   // if not empty, replaces the device token
    std::string userAppSession; // id of the new session
};

// The player level, which rises after a certain number of won levels.
struct PlayerLevel {
    int32_t reached = 0;
    int32_t wins = 0; // since the player level last rose; it rises again after `requiredWins`
    int32_t requiredWins = 0;
};

struct GetProfileResponse {
    ZiduzezoUser user;
    UserData userData;
    JsonText userAppData;
    PlayerLevel level;
    int32_t wonLevelsCount = 0;
    int32_t goldFoundCount = 0; // sum over all levels
};

template<> Record<EmailPasswordRequest> Describe();
template<> Record<CreateAccountRequest> Describe();
template<> Record<LoginRequest> Describe();
template<> Record<ChangePasswordRequest> Describe();
template<> Record<DeleteAccountRequest> Describe();
template<> Record<ZBPLoginResponse> Describe();
template<> Record<PlayerLevel> Describe();
template<> Record<GetProfileResponse> Describe();

} // namespace warren
