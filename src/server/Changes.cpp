#include "server/Changes.h"

#include "engine/RecordJson.h"
#include "server/Refusal.h"

#include <nlohmann/json.hpp>

namespace warren {

void ReadChanges(const JsonText& changes, const RecordFields& fields, void* record) {
    constexpr size_t MostValues = 50'000;
    const Result<nlohmann::ordered_json> json = ParseJson(changes.text, {.values = MostValues});
    if (!json || RecordJson::ReadOver(*json, fields, record, UnknownKeys::Ignore))
        throw Refusal{400, "Errors/BAD_REQUEST"};
}

} // namespace warren
