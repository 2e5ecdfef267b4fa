#pragma once

#include "engine/EnumNames.h"

#include <array>
#include <cstdint>
#include <string_view>

namespace warren {

// The look of a level. Levels that are played always have one of the last three.
enum class Theme : int32_t { Universal, Forest, Hell, Snow };

inline constexpr EnumName ThemeNames[] = {{"Universal", 0}, {"Forest", 1}, {"Hell", 2}, {"Snow", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<Theme> = ThemeNames;

namespace ThemeHelper {

inline constexpr std::array AllThemes = {Theme::Forest, Theme::Hell, Theme::Snow};

} // namespace ThemeHelper

namespace ThemeExtensions {

// Such as "forest"; empty for an invalid theme.
std::string_view ToAssetName(Theme theme);

// Such as "Garden"; empty for an invalid theme.
std::string_view ToRealmName(Theme theme);

// Returns the theme with this asset name; Universal if there is none.
Theme ToTheme(std::string_view assetName);

// After Snow comes Forest again.
Theme NextTheme(Theme theme);

} // namespace ThemeExtensions

} // namespace warren
