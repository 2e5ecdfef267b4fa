#pragma once

#include "engine/EnumNames.h"

#include <cstdint>
#include <span>
#include <string_view>

namespace warren {

// The environments that a build can belong to. Each has its own backend and content.
namespace Env {

enum class Type : int32_t { Test, Development, Staging, Production };

// The full name is "development", the short one "dev". Both are empty for an unknown value.
std::string_view EnvironmentName(Type type);
std::string_view EnvironmentShortName(Type type);

// Accepts full and short names. Returns Production for any other text.
Type FromString(std::string_view name);

// The environment that was set in CMakeLists.txt for this build.
Type FromDefines();

} // namespace Env

inline constexpr EnumName EnvTypeNames[] = {{"Test", 0}, {"Development", 1}, {"Staging", 2}, {"Production", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<Env::Type> = EnvTypeNames;

} // namespace warren
