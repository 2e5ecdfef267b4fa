#pragma once

#include "engine/EnumNames.h"

#include <array>
#include <cstdint>
#include <string_view>

namespace warren {

// The look of a level. A level that is played is never Universal.
enum class Theme : int32_t { Universal, Forest, Hell, Snow };

inline constexpr EnumName ThemeNames[] = {{"Universal", 0}, {"Forest", 1}, {"Hell", 2}, {"Snow", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<Theme> = ThemeNames;

namespace ThemeHelper {

inline constexpr std::array AllThemes = {Theme::Forest, Theme::Hell, Theme::Snow};

} // namespace ThemeHelper

namespace ThemeExtensions {

// "forest"; empty for what is no theme.
std::string_view ToAssetName(Theme theme);

// "Garden"; empty for what is no theme.
std::string_view ToRealmName(Theme theme);

// From the asset name of a theme that can be played; anything else is Universal.
Theme ToTheme(std::string_view assetName);

// Snow is followed by Forest.
Theme NextTheme(Theme theme);

} // namespace ThemeExtensions

} // namespace warren
