/*
 * Maps the redeeming of a gift code to field names: the entered token goes out, and a description,
 * an optional inventory and unlocked ids come back.
 */
#include "backend/records/GiftCode.h"

#include "engine/Record.h"

namespace warren {

template<> Record<RedeemCodeRequest> Describe() {
    return {
        {"token", &RedeemCodeRequest::token},
    };
}

template<> Record<RedeemCodeResponse> Describe() {
    return {
        {"itemDescription", &RedeemCodeResponse::itemDescription},
        {"inventory", &RedeemCodeResponse::inventory},
        {"builderItemIds", &RedeemCodeResponse::builderItemIds},
    };
}

} // namespace warren
