/*
 * Maps each setting to a fixed key in the `Preferences` store and keeps no copy, so a getter reads
 * the store each time. The setters write and then save; the reset removes the keys and saves once
 * at the end. A new key must be added to the reset as well.
 */
#include "backend/accounts/UserPreferences.h"

#include "core/LanguageHelper.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <sstream>

namespace warren {

namespace {

// In the order of `UserPreferences::Seen`, whose values are the indexes: `RateModal` is 3, which
// gives "has_seen_rate_modal".
constexpr std::array SeenKeys = {"has_seen_movement_tutorial", "has_seen_zoom_tutorial", "has_seen_builder_tutorial",
                                 "has_seen_rate_modal", "has_seen_discord_modal"};
constexpr auto DismissalCountKey = "need_a_hint_dismissal_count";
constexpr auto GivenHintsKey = "given_hints"; // text ids of the hints that were shown, each followed by a space
constexpr auto LanguageKey = "local_language";

} // namespace

bool UserPreferences::HasSeen(Seen what) const {
    return _preferences.Has(SeenKeys.at(static_cast<size_t>(what)));
}

void UserPreferences::SetSeen(Seen what) {
    _preferences.SetInt(SeenKeys.at(static_cast<size_t>(what)), 1);
    _preferences.Save();
}

bool UserPreferences::RememberHint(std::string_view term) {
    const std::string given = _preferences.GetString(GivenHintsKey);
    std::istringstream terms(given);
    // Compares whole words: after "zoom move ", the term "zoom" is known, but "zo" is new. A term
    // must not contain whitespace, because it would be split here and not be found again.
    if (std::find(std::istream_iterator<std::string>(terms), {}, term) != std::istream_iterator<std::string>())
        return false;
    _preferences.SetString(GivenHintsKey, given + std::string(term) + " ");
    _preferences.Save();
    return true;
}

int64_t UserPreferences::NeedAHintDismissalCount() const {
    return _preferences.GetInt(DismissalCountKey);
}

void UserPreferences::SetNeedAHintDismissalCount(int64_t count) {
    _preferences.SetInt(DismissalCountKey, count);
    _preferences.Save();
}

std::string UserPreferences::LocalLanguageCode() const {
    // The fallback isn't stored, so it is determined anew by each call until a code is set.
    return _preferences.GetString(LanguageKey, LanguageHelper::GetPreferredLanguageCode());
}

void UserPreferences::SetLocalLanguageCode(std::string_view code) {
    _preferences.SetString(LanguageKey, code);
    _preferences.Save();
}

void UserPreferences::ResetPrefs() {
    for (const char* key : SeenKeys)
        _preferences.Remove(key);
    _preferences.Remove(DismissalCountKey);
    _preferences.Remove(GivenHintsKey);
    _preferences.Remove(LanguageKey);
    _preferences.Save();
}

} // namespace warren
