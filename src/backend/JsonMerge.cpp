#include "backend/JsonMerge.h"

#include <nlohmann/json.hpp>

namespace warren {

Result<std::string> MergeJson(std::string_view json, std::string_view over) {
    Result<nlohmann::ordered_json> merged = ParseJson(json, NoJsonLimits);
    const Result<nlohmann::ordered_json> patch = ParseJson(over);
    if (!merged || !patch)
        return Failure{merged ? patch.Error() : merged.Error()};
    if (!patch->is_object())
        return Failure{"an object is expected"};
    merged->merge_patch(*patch);
    return merged->dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace);
}

} // namespace warren
