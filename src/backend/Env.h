#pragma once

#include "engine/EnumNames.h"

#include <cstdint>
#include <span>
#include <string_view>

namespace warren {

// Which backend and content a build talks to.
namespace Env {

enum class Type : int32_t { Test, Development, Staging, Production };

// "development"; its short form is "dev". Empty for a value that is none of them.
std::string_view EnvironmentName(Type type);
std::string_view EnvironmentShortName(Type type);

// Either form; production for everything else.
Type FromString(std::string_view name);

// Fixed when the program is built: see CMakeLists.txt.
Type FromDefines();

} // namespace Env

inline constexpr EnumName EnvTypeNames[] = {{"Test", 0}, {"Development", 1}, {"Staging", 2}, {"Production", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<Env::Type> = EnvTypeNames;

} // namespace warren
