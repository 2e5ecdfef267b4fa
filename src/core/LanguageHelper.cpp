/*
 * Matches language codes against the supported list and finds their display names by position in
 * it. An unsupported code falls back to English, but has an empty display name.
 */
#include "core/LanguageHelper.h"

#include <unicode/locid.h>

#include <algorithm>

namespace warren::LanguageHelper {

namespace {

// In the order of LanguageCode::All.
constexpr std::string_view Names[] = {
    "English", "Español",   "한국어", "日本語",           "汉语",   "Deutsch", "Français",   "Italiano",
    "Русский", "Português", "हिन्दी",  "Bahasa Indonesia", "Türkçe", "ภาษาไทย", "Nederlands", "Svenska",
};
// Catches a missing name, but not a wrong order.
static_assert(std::size(Names) == LanguageCode::All.size());

} // namespace

std::string_view LanguageDisplayByCode(std::string_view code) {
    const auto found = std::ranges::find(LanguageCode::All, code);
    return found == LanguageCode::All.end() ? std::string_view{} : Names[found - LanguageCode::All.begin()];
}

std::string_view GetPreferredLanguageCode() {
    // getLanguage() leaves out the region, so "pt_BR" is looked up as "pt".
    return SupportedLanguageCode(icu::Locale::getDefault().getLanguage());
}

std::string_view SupportedLanguageCode(std::string_view code) {
    const auto found = std::ranges::find(LanguageCode::All, code);
    // Returns the list's own constant, not the argument, so the result outlives `code`.
    return found == LanguageCode::All.end() ? LanguageCode::English : *found;
}

} // namespace warren::LanguageHelper
