/*
 * Maps environments to their full and short names and back through one table, in which an entry's
 * index is its enum value, so the table must keep the enum's order.
 */
#include "backend/Env.h"

#include <cstddef>

namespace warren::Env {

namespace {

struct Names {
    std::string_view name;
    std::string_view shortName;
};

constexpr Names All[] = {{"test", "test"}, {"development", "dev"}, {"staging", "stg"}, {"production", "prod"}};

Names NamesOf(Type type) {
    // A negative value turns into a huge index here, so the single bounds check also catches it.
    const auto index = static_cast<size_t>(type);
    return index < std::size(All) ? All[index] : Names();
}

} // namespace

std::string_view EnvironmentName(Type type) {
    return NamesOf(type).name;
}

std::string_view EnvironmentShortName(Type type) {
    return NamesOf(type).shortName;
}

Type FromString(std::string_view name) {
    for (size_t i = 0; i < std::size(All); ++i) {
        if (name == All[i].name || name == All[i].shortName)
            return static_cast<Type>(i);
    }
    return Type::Production;
}

Type FromDefines() {
    return FromString(WARREN_ENVIRONMENT);
}

} // namespace warren::Env
