/*
 * Maps the requests and responses for accounts to records. Signing up and logging in both extend
 * EmailPasswordRequest and take its two members through RecordOf, so a change there affects both.
 * The login and profile responses nest the records of the user and the user's data.
 */
#include "backend/records/Login.h"

#include "engine/Record.h"

namespace warren {

template<> Record<EmailPasswordRequest> Describe() {
    return {
        {"email", &EmailPasswordRequest::email},
        {"password", &EmailPasswordRequest::password},
    };
}

template<> Record<CreateAccountRequest> Describe() {
    return {
        RecordOf<EmailPasswordRequest>(),
        {"usernameDisplay", &CreateAccountRequest::usernameDisplay},
        {"signUpAge", &CreateAccountRequest::signUpAge},
    };
}

// Email and password aren't flagged as required, which fits guests, who send only the device.
template<> Record<LoginRequest> Describe() {
    return {
        RecordOf<EmailPasswordRequest>(),
        {"device", &LoginRequest::device},
    };
}

template<> Record<ChangePasswordRequest> Describe() {
    return {
        {"password", &ChangePasswordRequest::password},
        {"newPassword", &ChangePasswordRequest::newPassword},
    };
}

template<> Record<DeleteAccountRequest> Describe() {
    return {{"password", &DeleteAccountRequest::password}};
}

template<> Record<ZBPLoginResponse> Describe() {
    return {
        {"user", &ZBPLoginResponse::user},
        {"userData", &ZBPLoginResponse::userData},
        {"userAppData", &ZBPLoginResponse::userAppData},
        {"updatedToken", &ZBPLoginResponse::updatedToken},
        {"userAppSession", &ZBPLoginResponse::userAppSession},
    };
}

// `wins` counts from the last rise, not in total: with 3 wins and 5 required wins, the player
// level rises after 2 more.
template<> Record<PlayerLevel> Describe() {
    return {
        {"reached", &PlayerLevel::reached},
        {"wins", &PlayerLevel::wins},
        {"requiredWins", &PlayerLevel::requiredWins},
    };
}

// "userAppData" is JSON text here but a typed ZBPUserAppData in ZBPLoginResponse. "wonLevelsCount"
// is separate from the wins in `level`, which start again at each rise.
template<> Record<GetProfileResponse> Describe() {
    return {
        {"user", &GetProfileResponse::user},
        {"userData", &GetProfileResponse::userData},
        {"userAppData", &GetProfileResponse::userAppData},
        {"level", &GetProfileResponse::level},
        {"wonLevelsCount", &GetProfileResponse::wonLevelsCount},
        {"goldFoundCount", &GetProfileResponse::goldFoundCount},
    };
}

} // namespace warren
