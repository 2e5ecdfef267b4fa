/*
 * Maps the advertisement records to their field names. Id, format and product are marked as
 * required but the provider isn't, because a request may leave the choice of network to the
 * backend.
 */
#include "backend/records/AdImpression.h"

#include "engine/Record.h"

namespace warren {

template<> Record<AdImpression> Describe() {
    return {
        {"id", &AdImpression::id, Field::Required},
        {"provider", &AdImpression::provider},
        {"format", &AdImpression::format, Field::Required},
    };
}

template<> Record<CreateAdImpressionRequest> Describe() {
    return {
        {"productId", &CreateAdImpressionRequest::productId, Field::Required},
        {"format", &CreateAdImpressionRequest::format, Field::Required},
        {"provider", &CreateAdImpressionRequest::provider},
    };
}

} // namespace warren
