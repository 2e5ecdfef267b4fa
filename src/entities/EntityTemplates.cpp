/*
 * Builds the one set of templates that all callers share. The first call creates it with the
 * entity component types and reads the files into it one by one; later calls return the same
 * object.
 */
#include "entities/EntityTemplates.h"

#include "core/Logger.h"
#include "engine/Resources.h"
#include "entities/EntityComponentTypes.h"

#include <cstdlib>

namespace warren {

namespace {

void ReadAll(ObjectTemplates& templates) {
    for (const std::string& name : Resources::List("entities", ".json")) {
        std::string json;
        const std::error_code error = Resources::Read(name, json);
        // A file that couldn't be read isn't parsed. Both kinds of failure end up here as one
        // message.
        const auto failure = error ? Failure{error.message()} : templates.Read(json);
        if (failure) {
            Logger::Error("EntityTemplates", name + ": " + failure->message);
            std::abort();
        }
    }
}

} // namespace

const ObjectTemplates& EntityTemplates() {
    // The set is allocated once and never deleted, so references to it stay valid even while
    // static objects are destroyed at exit.
    static const ObjectTemplates& all = [] -> const ObjectTemplates& {
        auto* templates = new ObjectTemplates(EntityComponentTypes());
        ReadAll(*templates);
        return *templates;
    }();
    return all;
}

} // namespace warren
