/*
 * Translates themes to asset and realm names and back, through two tables indexed by the theme's
 * number, so their order must match the enumeration.
 */
#include "level/Theme.h"

namespace warren::ThemeExtensions {

namespace {

constexpr std::string_view AssetNames[] = {"universal", "forest", "hell", "snow"};
constexpr std::string_view RealmNames[] = {"Universal", "Garden", "Graveyard", "Winterland"};

// A negative theme turns into a huge index, so this one comparison rejects values beyond both
// ends.
std::string_view At(std::span<const std::string_view> names, Theme theme) {
    const auto index = static_cast<size_t>(theme);
    return index < names.size() ? names[index] : std::string_view();
}

} // namespace

std::string_view ToAssetName(Theme theme) {
    return At(AssetNames, theme);
}

std::string_view ToRealmName(Theme theme) {
    return At(RealmNames, theme);
}

// AllThemes lacks Universal, so "universal" matches nothing and gets its result from the fallback.
Theme ToTheme(std::string_view assetName) {
    for (const Theme theme : ThemeHelper::AllThemes) {
        if (ToAssetName(theme) == assetName)
            return theme;
    }
    return Theme::Universal;
}

Theme NextTheme(Theme theme) {
    return theme == Theme::Snow ? Theme::Forest : static_cast<Theme>(static_cast<int>(theme) + 1);
}

} // namespace warren::ThemeExtensions
